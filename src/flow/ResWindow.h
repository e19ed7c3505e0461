#pragma once
#include "core/ProgressInfo.h"
#include "flow/BaseLodingWindow.h"

namespace Orvane {

// Shown while the client starts and updates itself: progress, sizes and speed, and the versions.
class ResWindow : public BaseLodingWindow {
public:
    void Init() override;
    void Loop() override;
    Task<Asset<Sprite>> GetBgSprite() override;    // of the package

    void UpdateVersionText();
    // For steps that fill no ProgressInfo: moves towards the progress; the texts go by the time that has passed.
    void SetProgress(const std::string& tips, ProgressType ptype, float progress);
    void UpdateBg();                                 // the next picture of the package
    float GetProgressSpeed(float progress) const;    // per second, of a progress in uneven parts
    void RandomProgressParts();
    void GetLoadingSpritesPath();

private:
    static constexpr float PROGRESS_TIME = 2.4f;
    void OnCreated(SceneObject* window);
    Task<> InitImgBg();
    void ReadTipsDuration();
    void ShowStageTip();

    Ref<Text> txtTop, txtProVer, txtProName, txtResVer, txtResName;
    bool tipsDurationLoaded = false;
    std::vector<int32_t> progressParts{3, 7, 14};
    int32_t progressPartsCount = 0;    // their sum
    float progressTimePerPart = 0;
    std::vector<std::string> loadingSpritePath;
    size_t loadingSpriteIndex = 0;

    float tipsSwitchTime = 0, tipsArraySwitchTime = 0;    // since the last dot, and since the last stage began
    int32_t tipsSwitchCount = 0, tipsArraySwitch = 0;
    std::vector<float> tipsSwitchStep{10, 10, 5, 5};    // seconds of each stage
};

}
