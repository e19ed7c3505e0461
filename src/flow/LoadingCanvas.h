#pragma once
#include <memory>

#include "base/Task.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

class LoadingWindow;

// The loading screen of the game: a canvas with its window, which stays across scenes.
class LoadingCanvas : public Behaviour {
public:
    static LoadingCanvas* Instance();    // null until it has loaded, which the first call begins
    static Task<> LoadCanvasAsync();

    void ShowOrHideLoadingWindow(bool isShow);
    void InitLoadingWindow(SceneObject* go);

    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void MoveMessages();    // over the window, or to the scene when it goes: each waits for an answer

    std::shared_ptr<LoadingWindow> mLoadingWindow;
};

}
