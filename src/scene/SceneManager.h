#pragma once
#include <memory>

#include "core/FrameSingleton.h"

namespace Orvane {

class Camera;
class DataMgr;

inline namespace Game {

// The managers of a game scene.
class SceneManager : public FrameSingleton<SceneManager> {
public:
    void DoLoad();
    template <class T> T* GetObjectById(int64_t id) const { (void)id; return nullptr; }       // there are no entities yet
    bool isStoryMode() const { return mIsStoryMode; }
    bool oldAsynMode() const { return mIsOldAsynMode; }
    void set_oldAsynMode(bool isOld) { mIsOldAsynMode = isOld; }
    Camera* GetChunkLoadCamera() const;      // that the world is loaded for; null when there is none

    std::shared_ptr<DataMgr> mDataMgr;       // null until DoLoad

private:
    bool mIsStoryMode = false;               // a story is playing
    bool mIsOldAsynMode = false;             // the server leaves more of a fight to the client
};

}

}
