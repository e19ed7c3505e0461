#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Task.h"
#include "core/FrameSingleton.h"
#include "core/VxEvent.h"
#include "scene/MgrEvent.h"
#include "scene/SceneData.h"

namespace Orvane {

class Camera;
class DataMgr;
class HeroData;
class SceneObjectEx;
struct VxKeyValue;

inline namespace Game {

    // The managers of a game scene.
    class SceneManager : public FrameSingleton<SceneManager> {
    public:
        void DoLoad();
        void ReconnectClearData() {}    // after a lost connection the managers begin anew
        void ReconnectInitData() {}

        // The level.
        SceneData GetSceneData() const;
        int32_t CheckSceneData(int32_t levelId) const;    // see DataMgr
        bool UpdateLevelData(int32_t levelId, int64_t dungeonId);
        Task<bool> LoadLevelConfig();    // what stands where
        Task<> LoadSceneConfig();        // the static objects
        Vector3 GetSpawnPos() const;     // one of the level's
        const std::vector<std::string>&
        GetPersistentSceneList();    // below "Assets/Scene/"; they stay once they are loaded
        std::set<std::shared_ptr<SceneObjectEx>> preloadChunkGoPathSet;    // must be there when the scene is entered

        void CreateHero();
        HeroData* GetHeroData() const;    // null before he is there
        void SetIsNeedClearMsg(bool) {
        }    // off: what the server told meanwhile outlives the next start of the managers

        template <class T> T* GetObjectById(int64_t id) const {
            (void)id;
            return nullptr;
        }    // there are no entities yet
        bool isStoryMode() const { return mIsStoryMode; }
        bool oldAsynMode() const { return mIsOldAsynMode; }
        void set_oldAsynMode(bool isOld) { mIsOldAsynMode = isOld; }
        Camera* GetChunkLoadCamera() const;    // that the world is loaded for; null when there is none
        float GetResolutionRatio() const {
            return 1;
        }    // the width of the picture of the scene, by that of the screen

        void RecvLuaData(int32_t, const std::shared_ptr<VxKeyValue>&) {}    // from the scripts: nothing needs it yet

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

        std::shared_ptr<DataMgr> mDataMgr;    // null until DoLoad

    private:
        bool mIsStoryMode = false;      // a story is playing
        bool mIsOldAsynMode = false;    // the server leaves more of a fight to the client
        std::vector<std::string> mPersistentSceneList;
    };

}

}
