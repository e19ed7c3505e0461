#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

class Camera;

// Streams the static objects of a scene.
class ChunkSystem : public VxSingleton<ChunkSystem> {
public:
    void Clear() {}
    Camera* GetChunkLoadCamera() const { return mChunkLoadCamera.get(); }

private:
    Ref<Camera> mChunkLoadCamera;            // whose view decides what is loaded
};

}
