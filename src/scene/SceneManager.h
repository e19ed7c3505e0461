#pragma once
#include <memory>

#include "core/FrameSingleton.h"
#include "core/VxEvent.h"
#include "scene/MgrEvent.h"

namespace Orvane {

class Camera;
class DataMgr;
struct VxKeyValue;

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
    float GetResolutionRatio() const { return 1; }       // the width of the picture of the scene, by that of the screen

    void RecvLuaData(int32_t, const std::shared_ptr<VxKeyValue>&) {}       // from the scripts: nothing needs it yet

    void SendEvent(MgrEvent id, int64_t value);
    VxEvent mEvent{"scene"};

    // For the display of the frame rate; what has no manager counts 0.
    int32_t GetAOICacheCount() const { return 0; }
    int32_t GetPushCacheCount() const { return 0; }
    int32_t GetInViewPlayerCount() const { return 0; }
    int32_t GetInViewCount() const { return 0; }
    int32_t GetEntityCount() const { return 0; }
    int32_t GetEntityCacheCount() const { return 0; }
    int32_t GetGOCacheCount() const { return 0; }

    std::shared_ptr<DataMgr> mDataMgr;       // null until DoLoad

private:
    bool mIsStoryMode = false;               // a story is playing
    bool mIsOldAsynMode = false;             // the server leaves more of a fight to the client
};

}

}
