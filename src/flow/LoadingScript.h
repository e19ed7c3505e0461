#pragma once
#include <memory>
#include <vector>

#include "core/ScriptBehaviour.h"

namespace Orvane {

class BaseLodingWindow;

// Starts the client. It stands in the first scene, which comes back with every relogin.
class LoadingScript : public ScriptBehaviour {
public:
    bool bShowRes = false;    // the window of the updates, not that of scene changes
    std::shared_ptr<BaseLodingWindow> loading;
    static inline bool hasPlayedLoadingVideo = false;

    void OnAwake() override;
    void OnStart() override;
    void Loop() override;
    void OnDestroy() override;

    void InitApp();    // once, before there are services
    void SetPresetValues();
    void SetBgSizeFitScreen();
    void SetLanuchBG();    // the package may have a picture of its own
    void LoadingVideo();
    void ShowWindow(int64_t nouse);

private:
    std::vector<std::shared_ptr<BaseLodingWindow>> mWindows;    // earlier ones stay to be seen
};

}
