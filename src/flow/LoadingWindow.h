#pragma once
#include "flow/BaseLodingWindow.h"

namespace Orvane {

// Shown while the player logs in, enters the game or changes scenes: progress, and a tip and a picture for the role's
// level.
class LoadingWindow : public BaseLodingWindow {
public:
    void Init() override;
    void Loop() override;
    void ReleasePicture() override;
    Task<> UpdateBg();    // another picture
    void ResetLoading();

    Ref<SceneObject> parentCans;    // the canvas that it stands in; none: that of the loading scene

private:
    void OnCreated(SceneObject* window);

    Ref<SceneObject> root;
    Ref<Text> txtLoading;
    Ref<SceneObject> circle;
    Asset<Sprite> defaultSprite;    // when there is no picture for the role
};

}
