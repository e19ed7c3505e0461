#pragma once
#include <array>
#include <string>

#include "core/FrameSingleton.h"
#include "core/Setting.h"
#include "engine/system/Settings.h"

namespace Orvane {

// Measures the frame rate. While it stays low, this reduces the load in steps: quality and number of players, then
// effects, pets and titles. It also holds the player's settings for what is shown.
class PerformManager : public FrameSingleton<PerformManager> {
public:
    enum SettingType {    // scripts pass these numbers to UpdateSetting
        IsNetwork = 1,
        IsShowFps = 2,
        IsOpenVoice = 3,
        IsOpenSound = 4,
        Quality = 5,
        PlayerCount = 6,
        IsDebugFight = 7,
        IsShowLog = 8,
        IsOpenVAsyn = 9,
        IsShowEffect = 10,
        IsSkillLosck = 11,
        IsLogLoadingAB = 12,
        IsShowPet = 13,
        IsShowTittle = 14,
        IsCameraShake = 15,
        IsShowMonster = 16
    };
    enum QualityType { LOW, MID, HIGH };
    static constexpr int32_t STAND_FPS = 30, AVG_LOW_FPS = 15, DEFAULT_QUALITY = MID;
    static inline int32_t MAX_EFFECT = 0, LOW_FPS = 20;

    void DoLoad();    // called when the config tables are loaded
    void DoChangeAfter() override;
    void DoEnterGame() override;
    void Loop() override;

    int32_t GetQuality() const { return mQuality; }
    int32_t GetQualityInSetting() const { return GetSetting(Setting::QUALITY_TYPE, DEFAULT_QUALITY); }
    void SetQuality(int32_t quality);
    int32_t GetFPS() const { return curFps; }
    bool IsLowFps() const { return mLowState; }
    bool GetShowMonster() const { return mIsShowMonster; }
    bool CanShowPlayerEffect() const { return mIsShowEffect; }
    bool CanShowPet() const { return mIsShowPet; }
    bool CanShowEffect() const { return mEffectCount <= MAX_EFFECT; }
    void EffectChange(bool value) { mEffectCount += value ? 1 : -1; }    // an effect is shown (true) or has ended

    void UpdateSetting(int32_t type, int32_t value);    // applies a changed setting; the caller stores it
    void SetShowFpsInfo(bool show) { mIsShowFps = show; }
    void SetSyncCount(int32_t value);    // 1: frames wait for the display
    void SetMsaa();                      // switches antialiasing and anisotropic filtering off
    void UpdateShaderLOD(int32_t quality);

    int32_t GetSetting(const std::string& key, int32_t defaultValue) const {
        return Settings::GetInt(key, defaultValue);
    }
    std::string GetSetting(const std::string& key, const std::string& defaultValue) const {
        return Settings::GetText(key, defaultValue);
    }
    void SetSetting(const std::string& key, int32_t value) { Settings::SetInt(key, value); }
    void SetSetting(const std::string& key, const std::string& value) { Settings::SetText(key, value); }

    int32_t curFps = 0;
    bool mLowState = false;                                                   // the last step has been taken
    bool mIsShowEffect = false, mIsShowPet = false, mIsShowTittle = false;    // of players
    bool mIsCameraShake = false, mIsShowMonster = true;
    int32_t mQuality = DEFAULT_QUALITY;
    int32_t mMaxPlayer = -1;    // players shown at most; -1 before the first scene

private:
    bool IsOn(const char* setting) const { return GetSetting(setting, 1) == 1; }
    int32_t GetAvtFps() const;    // of the last SAMPLES frames; 0 before the first
    void UpdateLowState();
    void TakeStep();
    void UpdateScene();
    void UpdateFps();

    static constexpr int32_t SAMPLES = 60;
    std::array<int32_t, SAMPLES> mFpsSamples{};    // a ring, with the number and the sum of what is in it
    size_t mFpsNext = 0;
    int32_t mFpsCount = 0, mFpsSum = 0;
    int32_t lowFpsCount = 0, mMaxLowFpsCount = 150;

    Ref<SceneObject> highScene, midScene;    // shown from medium and high quality on
    int32_t mEffectCount = 0;
    bool mIsShowFps = false;
    int32_t fpsRefreshCount = 0;
};

}
