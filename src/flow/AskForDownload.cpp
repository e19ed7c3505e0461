#include "flow/AskForDownload.h"

#include <memory>
#include <optional>

#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/MessageCode.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Waits.h"
#include "engine/widgets/Text.h"
#include "platform/PlatformManager.h"
#include "resources/LangManager.h"

namespace Orvane {

std::string AskForDownload::GetNetworkTips(Reach reachability) {
    int32_t code = reachability == Reach::LocalNetwork ? MessageCode::COMMON_UPDATE_WIFI_PROMPT
                   : reachability == Reach::Carrier    ? MessageCode::COMMON_UPDATE_NO_WIFI_PROMPT
                                                       : MessageCode::COMMON_UPDATE_NONETWORK_PROMPT;
    return GlobalContext::langManager->GetText(code);
}

Task<> AskForDownload::Show(std::string tips, std::string btnText) {
    if (GlobalContext::platformManager->IsWindowsDefaultChannel() && App::Reachability() != Reach::None) co_return;
    auto isConfirmed = std::make_shared<bool>(false);
    std::optional<Reach> shown;
    for (Ref<SceneObject> panel; !*isConfirmed;) {
        if (!panel) {    // the first time, and when its scene has gone
            panel = CommonHelper::ShowMsgPanel(
                tips, [=] { *isConfirmed = true; }, {}, false, btnText);
            shown = std::nullopt;
        }
        if (Reach reach = App::Reachability(); panel && shown != reach) {
            shown = reach;
            panel->transform.Find("btnPanel/sureBtn")->object().SetActive(reach != Reach::None);
            panel->transform.Find("msgText")->object().GetComponent<Text>()->set_text(tips + "\n" +
                                                                                      GetNetworkTips(reach));
        }
        co_await (panel ? NextFrame() : RealSeconds(1));
    }
}

}
