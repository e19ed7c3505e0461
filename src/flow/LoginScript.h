#pragma once
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/ScriptBehaviour.h"

namespace Orvane {

// Stands in the scene of the login, and tells the scripts that it is up.
class LoginScript : public ScriptBehaviour {
public:
    void OnStart() override { GlobalContext::eventDispatcher->Execute(VxEventType::OnLoginWindow, ValueList{}); }
};

}
