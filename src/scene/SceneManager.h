#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Task.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/FrameSingleton.h"
#include "core/GlobalConstant.h"
#include "core/VxEvent.h"
#include "scene/MgrEvent.h"
#include "scene/SceneData.h"

namespace Orvane {

class BaseCoreData;
class BaseMgr;
class CacheMgr;
class Camera;
class DataMgr;
class EntityData;
class HeroData;
class HudMgr;
struct SceneObjectEx;
struct VxKeyValue;

inline namespace Game {

    // Runs a game scene: makes its managers, calls them in each frame and around each change of scene, and carries the
    // scene's events. Whoever fails in a loop is logged, and the next one runs.
    class SceneManager : public FrameSingleton<SceneManager> {
    public:
        void Init() override;
        void DoLoad();    // the game is entered: the managers of a session are made
        void Loop() override;
        void LateLoop() override;
        void DoChangeBefore() override;
        void DoChangeAfter() override;
        void DoClean() override { Clean(); }
        void Uninit() override;
        void ReconnectClearData();    // the link is back: the managers end ...
        void ReconnectInitData();     // ... and begin anew

        // Events: first the scene's listeners hear them, then, for ids below 500, the client's and the scripts. The exact
        // argument types pick the listeners.
        template <class Listener> void AddEvent(MgrEvent id, const Listener& listener) {
            mEvent.Reg(int(id), listener);
        }
        template <class Listener> void RemoveEvent(MgrEvent id, const Listener& listener) {
            mEvent.Unreg(int(id), listener);
        }
        template <class... Args> void SendEvent(MgrEvent id, const Args&... args) {
            mEvent.Exec(int(id), args...);
            if (int(id) < GlobalConstant::START_EVENT_CODE) GlobalContext::eventDispatcher->Execute(int(id), args...);
        }
        void SendEvent(MgrEvent id, float a, float b);    // the scene's listeners hear (a, b, 0)
        void SendEvent(MgrEvent id, int64_t a, int64_t b, int32_t c, int32_t d, bool e);    // globally as a list

        // Parked instances of models: see CacheMgr.
        SceneObject* GetGO(const std::string& path, int64_t id);    // null when there is none
        SceneObject* GetOrLoadGO(const std::string& path, int64_t id) { return GetGO(path, id); }
        void CacheGO(const std::string& path, SceneObject* go);

        // The level.
        SceneData GetSceneData() const;
        int32_t CheckSceneData(int32_t levelId) const;    // see DataMgr
        bool UpdateLevelData(int32_t levelId, int64_t dungeonId);
        Task<bool> LoadLevelConfig();    // what stands where
        Task<> LoadSceneConfig();        // the static objects
        Vector3 GetSpawnPos() const;     // one of the level's
        const std::vector<std::string>&
        GetPersistentSceneList();    // below "Assets/Scene/"; they stay once they are loaded
        std::vector<std::shared_ptr<SceneObjectEx>> preloadChunkGoPathSet;    // must be there when the scene is entered

        void CreateHero();
        HeroData* GetHeroData() const;    // null before he is there
        void SetIsNeedClearMsg(bool) {
        }    // off: what the server told meanwhile outlives the next start of the managers

        // Entities. Whoever hears OnRegEntity makes their views.
        int64_t CreateEntity(const std::shared_ptr<BaseCoreData>& core);    // its id; 0: there is no such kind
        EntityData* CreateEntityAndData(const std::shared_ptr<BaseCoreData>& core);    // null: there is no such kind
        void RemoveEntity(int64_t id) { SendEvent(MgrEvent::OnUnregEntity, id); }
        // The motion of a skill (a row of "expression_skill"): another one on a mount that fights.
        std::string GetSkillOnMountNameById(int64_t id, const FlxMap& skill) const;
        static const char* GetDistFileSubKey(int32_t etype);    // of a kind that levels place; null: another
        int64_t PlaySceneEffect(int32_t, const Vector3&, int32_t, bool, bool, const Quaternion&) { return 0; }
        bool GetAudioOpenState() const { return false; }
        int32_t serverLevel() const { return mServerLevel; }
        void set_serverLevel(int32_t level) { mServerLevel = level; }
        bool isShowFollow() const { return mIsShowFollow; }    // pets and followers are shown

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

        VxEvent mEvent{"scene"};

        // For the display of the frame rate; what has no manager counts 0.
        int32_t GetAOICacheCount() const { return 0; }
        int32_t GetPushCacheCount() const { return 0; }
        int32_t GetInViewPlayerCount() const { return 0; }
        int32_t GetInViewCount() const { return 0; }
        int32_t GetEntityCount() const { return 0; }
        int32_t GetEntityCacheCount() const { return 0; }
        int32_t GetGOCacheCount() const;

        std::shared_ptr<DataMgr> mDataMgr;    // these are null until DoLoad
        std::shared_ptr<CacheMgr> mCacheMgr;
        std::shared_ptr<HudMgr> mHudMgr;
        HudMgr* hudMgr() const { return mHudMgr.get(); }
        std::vector<std::shared_ptr<BaseMgr>> mManagers;     // called in this order
        std::vector<std::shared_ptr<BaseMgr>> mBeforeMgr;    // called after those; they outlive a change of scene

    private:
        using Managers = std::vector<std::shared_ptr<BaseMgr>>;
        template <class T> void Add(Managers& managers, std::shared_ptr<T>& field) {
            managers.push_back(field = Make<T>(*this));
        }
        void Clean();
        int32_t mServerLevel = 39;    // until the scripts know it
        bool mIsShowFollow = true;
        bool mIsStoryMode = false;      // a story is playing
        bool mIsOldAsynMode = false;    // the server leaves more of a fight to the client
        std::vector<std::string> mPersistentSceneList;
    };

}

}
