#pragma once
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/ScriptBehaviour.h"

namespace Orvane {

// Stands in the scene of the roles, and tells the scripts that it is up.
class RoleScript : public ScriptBehaviour {
public:
    void OnStart() override { GlobalContext::eventDispatcher->Execute(VxEventType::OnRoleWindow, ValueList{}); }
};

}
