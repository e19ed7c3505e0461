#include "flow/AppProxy.h"

#include "core/EventDispatcher.h"
#include "core/GlobalContext.h"

namespace Orvane {

void AppProxy::OnExit(const std::string&) {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnQuitWindow, ValueList{});
}

}
