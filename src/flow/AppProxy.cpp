#include "flow/AppProxy.h"

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"

namespace Orvane {

void AppProxy::OnExit(const std::string&) {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnQuitWindow, ValueList{});
}

}
