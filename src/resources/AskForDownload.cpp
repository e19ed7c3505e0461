#include "resources/AskForDownload.h"

#include <memory>

#include "core/CommonHelper.h"
#include "core/GlobalContext.h"
#include "core/LangManager.h"
#include "core/MessageCode.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Waits.h"
#include "platform/PlatformManager.h"

namespace Orvane {

std::string AskForDownload::GetNetworkTips(Reach reachability) {
    int32_t code = reachability == Reach::LocalNetwork ? MessageCode::COMMON_UPDATE_WIFI_PROMPT
                 : reachability == Reach::Carrier      ? MessageCode::COMMON_UPDATE_NO_WIFI_PROMPT
                                                       : MessageCode::COMMON_UPDATE_NONETWORK_PROMPT;
    return GlobalContext::langManager->GetText(code);
}

Task<> AskForDownload::Show(std::string tips, std::string btnText) {
    auto message = [&](Reach reach) { return tips + "\n" + GetNetworkTips(reach); };
    Reach reach = App::Reachability();
    if (GlobalContext::platformManager->IsWindowsDefaultChannel() && reach != Reach::None) co_return;

    auto isConfirmed = std::make_shared<bool>(false);
    Ref<SceneObject> panel = CommonHelper::ShowMsgPanel(message(reach), [=] { *isConfirmed = true; }, {}, false, btnText);
    while (!*isConfirmed) {
        if (Reach now = App::Reachability(); now != reach && panel) {
            reach = now;
            panel->transform.Find("btnPanel/sureBtn")->object().SetActive(reach != Reach::None);
            panel->transform.Find("msgText")->object().GetComponent<Text>()->set_text(message(reach));
        }
        co_await NextFrame();
    }
}

}
