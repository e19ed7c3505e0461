#pragma once
#include "core/FrameSingleton.h"

namespace Orvane {

class Camera;

inline namespace Game {

// The managers of a game scene.
class SceneManager : public FrameSingleton<SceneManager> {
public:
    void DoLoad() {}
    template <class T> T* GetObjectById(int64_t id) const { (void)id; return nullptr; }       // there are no entities yet
    bool isStoryMode() const { return mIsStoryMode; }
    Camera* GetChunkLoadCamera() const;      // that the world is loaded for; null when there is none

private:
    bool mIsStoryMode = false;               // a story is playing
};

}

}
