/*
 * Refreshes the battery percentage on a repeating timer, from the activity on Android and from
 * SystemAgent on iOS; other platforms keep the initial 100.
 */
#include "platform/ToolManager.h"

#include "base/Numbers.h"
#include "engine/system/App.h"

namespace Orvane {

void ToolManager::Init() {
    if (App::platform == Platform::Android) mAndroidJO = JavaObject::CurrentActivity();
    Repeat(Bind<&ToolManager::UpdateBattery>(this), 5, 180);
}

void ToolManager::UpdateBattery() {
    // Turns a fraction into percent: 1 becomes 100.
    if (App::platform == Platform::Ios) mBatteryLevel = Round<int32_t>(SystemAgent::GetBatteryLevel() * 100);
    if (App::platform == Platform::Android)
        mBatteryLevel = mAndroidJO ? mAndroidJO.Call<int32_t>("getBattleLevel") : 100;
}

}
