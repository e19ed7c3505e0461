#include "core/CommonHelper.h"
#include "engine/Waits.h"

namespace Orvane {

SceneObject* CommonHelper::ShowMsgPanel(std::string, Delegate<void()>, Delegate<void()>, bool, std::string, std::string) { return nullptr; }

Task<> CommonHelper::WaitForConfirm(std::string tips, Delegate<void()> suerFunc) {
    (void)tips, (void)suerFunc;
    for (;;) co_await Seconds(1);            // nothing to show the question on yet
}

}
