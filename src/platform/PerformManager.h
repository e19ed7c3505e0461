#pragma once
#include "core/FrameSingleton.h"
#include "engine/Settings.h"

namespace Orvane {

// Measures the frame rate and keeps the quality settings.
class PerformManager : public FrameSingleton<PerformManager> {
public:
    bool mLowState = false;                  // the frame rate is low
    void DoLoad();                           // the config tables are there
    bool CanShowPlayerEffect() const { return mIsShowEffect; }
    bool CanShowPet() const { return mIsShowPet; }
    int32_t GetSetting(const std::string& key, int32_t otherwise) const { return Settings::GetInt(key, otherwise); }

    bool mIsShowEffect = false, mIsShowPet = false;          // of players; from DoLoad on as the settings say
};

}
