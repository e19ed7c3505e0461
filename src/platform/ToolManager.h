#pragma once
#include <atomic>

#include "core/VxSingleton.h"
#include "engine/objects/JavaBridge.h"

namespace Orvane {

// Calls to an iOS device.
class SystemAgent {
public:
    static float GetBatteryLevel() { return 1; }    // 0 to 1
    static std::string GetIDFA() { return "0"; }
};

// Reads the battery level at intervals.
class ToolManager : public VxSingleton<ToolManager> {
public:
    void Init() override;
    int32_t batteryLevel() const { return mBatteryLevel; }    // percent

private:
    void UpdateBattery();
    JavaObject mAndroidJO;    // the activity, on Android
    std::atomic<int32_t> mBatteryLevel = 100;
};

}
