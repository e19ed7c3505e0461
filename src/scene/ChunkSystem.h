#pragma once
#include <string>

#include "base/Task.h"
#include "core/VxSingleton.h"

namespace Orvane {

class Camera;

// Streams the static objects of a scene.
class ChunkSystem : public VxSingleton<ChunkSystem> {
public:
    void Clear() {}
    void ClearScene() {}                                           // back to the login: nothing of the scene stays
    void set_Enabled(bool isEnabled) { mEnabled = isEnabled; }     // streaming runs while it is set
    Task<bool> LoadSceneConfig(std::string) { co_return true; }    // prepares the objects of the next scene
    Task<bool> PreloadChunk() { co_return true; }                  // makes those that must be there when it is entered
    void ChangeScene() {}                                          // they are the current ones now
    Camera* GetChunkLoadCamera() const { return mChunkLoadCamera.get(); }

private:
    bool mEnabled = false;
    Ref<Camera> mChunkLoadCamera;    // whose view decides what is loaded
};

}
