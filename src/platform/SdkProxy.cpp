/*
 * Passes each callback of the SDK, known by its method name, on to the platform manager. Only the
 * two answers to the start and the login hand over their text.
 */
#include "platform/SdkProxy.h"

#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "platform/PlatformManager.h"

namespace Orvane {

void SdkProxy::OnJavaMessage(const std::string& method, const std::string& text) {
    if (method != "OnPayFinish") LogHelper::Info("Callback->" + method);
    auto& platform = GlobalContext::platformManager;
    if (method == "OnInitSuc") platform->OnInitSuc(text);
    else if (method == "OnInitFail") platform->OnInitFail(text);
    else if (method == "OnLoginSuc") platform->OnLoginSuc(text);
    else if (method == "OnSwitchLogin") platform->OnSwitchLogin();
    else if (method == "OnLogout") platform->OnLogout();
    else if (method == "OnPayFinish") platform->OnPayFinish();
    else if (method == "OnForceRelogin") platform->OnForceRelogin();
    else if (method != "OnPaySuc") LogHelper::Warning("The SDK has called an unknown method: " + method);
}

}
