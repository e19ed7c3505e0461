#include "core/CommonHelper.h"
#include "engine/Waits.h"

namespace Orvane {

Task<> CommonHelper::WaitForConfirm(std::string tips, Delegate<void()> suerFunc) {
    (void)tips, (void)suerFunc;
    for (;;) co_await Seconds(1);            // nothing to show the question on yet
}

}
