#pragma once
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Task.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/MgrEvent.h"
#include "core/FrameSingleton.h"
#include "core/GlobalConstant.h"
#include "core/VxEvent.h"
#include "scene/SceneData.h"

namespace Orvane {

class AoiMgr;
class AudioMgr;
class BaseCoreData;
class BaseEntity;
class BaseMgr;
class CacheMgr;
class Camera;
class DataMgr;
class BaseEffect;
class EntityData;
class EntityMgr;
class HeroData;
class HudMgr;
class LightMgr;
class NewVoiceMgr;
class NotifyMgr;
class PosData;
class PushMgr;
class RenderTexture;
class ResourceMgr;
class SceneMgr;
struct SceneObjectEx;
class TouchMgr;
struct VxKeyValue;

inline namespace Game {
    class EffectMgr;

    // Runs the game scene: creates its managers, calls them in each frame and before and after each change of scene,
    // and sends the scene's events. What a manager throws in a loop is logged, and the next one is called.
    class SceneManager : public FrameSingleton<SceneManager> {
    public:
        void Init() override;
        void DoLoad();    // called when the game is entered: creates all other managers
        void Loop() override;
        void LateLoop() override;
        void DoChangeBefore() override;
        void DoChangeAfter() override;
        void DoClean() override { Clean(); }
        void Uninit() override;
        void ReconnectClearData();    // called after a reconnect: the managers end ...
        void ReconnectInitData();     // ... and are initialised again

        // Events: the scene's listeners are called first, then, for ids below 500, the global ones and the scripts.
        // Only listeners with exactly these argument types are called.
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
        void SendEvent(MgrEvent id, float a, float b);    // the scene's listeners get (a, b, 0.0f)
        // Global listeners get a list.
        void SendEvent(MgrEvent id, int64_t a, int64_t b, int32_t c, int32_t d, bool e);

        // Unused instances of models: see CacheMgr.
        SceneObject* GetGO(const std::string& path, int64_t id);    // null: none is there
        SceneObject* GetOrLoadGO(const std::string& path, int64_t id) { return GetGO(path, id); }
        void CacheGO(const std::string& path, SceneObject* go);

        // The level.
        SceneData GetSceneData() const;
        int32_t CheckSceneData(int32_t levelId) const;    // see DataMgr
        bool UpdateLevelData(int32_t levelId, int64_t dungeonId);
        Task<bool> LoadLevelConfig();    // also releases that of the last level
        Task<> LoadDistConfig();         // where entities stand: see DistributeConfig.h
        Task<> LoadSceneConfig();        // the scenery: see ChunkSystem
        Vector3 GetSpawnPos() const;     // a random one of the level's spawn points
        // Paths below "Assets/Scene/" of scenes that stay loaded.
        const std::vector<std::string>& GetPersistentSceneList();
        // Objects that must exist when the scene is entered.
        std::vector<std::shared_ptr<SceneObjectEx>> preloadChunkGoPathSet;

        void ChangeScene(int32_t sceneId, const Vector3& position, int32_t type, int64_t dungeonId);
        Task<bool> LoadStoryConfig() { co_return true; }    // nothing has to be loaded for stories
        std::string GetDistConfigFileName() const;
        static std::string GetStoryConfigFileName(int32_t storyId);
        static Vector3 GetRevivePos() { return {}; }

        void CreateHero();
        HeroData* GetHeroData() const;    // null before the hero is created
        int64_t GetHeroID() const;        // -1 before the hero is created
        void JoystickControl(const Vector3& dir);
        // Values from the server; entityId 0: for the hero.
        void UpdateFightProps(const ValueMap& values, int64_t entityId);
        void UpdateHeroExtraProp(const ValueMap& values);
        // False: messages about entities that have come already outlive the next change of scene. It then is true
        // again.
        void SetIsNeedClearMsg(bool isNeeded);

        // Entities. EntityMgr creates their views when it receives OnRegEntity.
        int64_t CreateEntity(const std::shared_ptr<BaseCoreData>& core);    // returns the id; 0: unknown kind
        EntityData* CreateEntityAndData(const std::shared_ptr<BaseCoreData>& core);    // null: unknown kind
        void RemoveEntity(int64_t id) { SendEvent(MgrEvent::OnUnregEntity, id); }
        // See EntityTables.
        std::string GetSkillOnMountNameById(int64_t id, const FlxMap& skill) const;
        // Name of the list for this EntityType in the level's configuration; null: it has none.
        static const char* GetDistFileSubKey(int32_t etype);
        static const char* GetDistCfgClassName(int32_t etype);    // name of the record class of that list
        static bool IsAtOnce(int32_t etype);    // true for outlooks, which are shown in windows and belong to no scene

        // Data and views: see DataMgr and EntityMgr. Null: no such entity, or the view is no T.
        EntityData* GetEntityData(int64_t id) const;
        void RegEntityData(int64_t id);
        void UnregEntityData(int64_t id, bool needKeepData);
        void CalcAroundList(PosData* pos, float radius);
        BaseEntity* GetEntity(int64_t id) const;
        template <class T> T* GetObjectById(int64_t id) const { return dynamic_cast<T*>(GetEntity(id)); }
        bool IsEntityExist(int64_t id) const;    // true if its view is in the scene
        bool IsHero(int64_t id) const;
        bool IsEntityVisible(int64_t id, bool checkHide) const;

        // What is shown. While the hero is in a phase or story of its own, entities in MULT mode are hidden.
        void SetPhaseMode(bool isOn);
        void SetStoryMode(bool isOn, bool isUpdateEntity);
        void UpdateEntityMode();
        bool GetPhaseMode() const { return mIsPhaseMode || mIsStoryMode; }
        bool isStoryMode() const { return mIsStoryMode; }
        void UpdateFollowEntityVisible(bool visible);    // pets and followers
        void UpdateShadowVisible(bool visible);
        bool isShowFollow() const { return mIsShowFollow; }
        bool isShowShadow() const { return mIsShowShadow; }

        // Touches, sounds and voice messages: see TouchMgr, AudioMgr, NewVoiceMgr. Without that manager these do
        // nothing.
        void TouchScene(const Vector3& screenPoint);
        void TouchLock(bool isLocked);
        bool GetGyroVector() const;
        bool GetAudioOpenState() const;
        bool StartRecord();    // false: it can't record
        void StopRecord(bool isCancelled);
        void PlayVoice(const std::string& shareId, bool playNow);
        void StopVoice();
        void SpeechToText(const std::string& fileId);
        void ChangeVoiceMode(int32_t) {}    // there is only one mode

        // See ResourceMgr.
        void PutLoadEntityGameObjectTask(std::string path, bool isSync, Delegate<void(SceneObject*, bool)> callback,
                                         int64_t notifyData, bool isNeedCache);

        // Effects: see EffectMgr. The first returns the effect's id, or 0.
        int64_t PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId, bool useCache,
                                bool isLoadWait, const Quaternion& rotation);
        BaseEffect* PlaySceneEffect2(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId,
                                     bool useCache);
        void RemoveSceneEffect(int32_t effectConfigId, int32_t tagId);
        void RemoveSceneEffect(int64_t effectObjId);
        void SetAllSceneEffectHide(bool hide);
        Asset<RenderTexture> GetSceneRenderTexture() const;
        void SetCustomScreenEffect(bool enable, bool hideMainCamera);
        void ScreenEffectFadeIn(float time);
        void PlaySceneMaskEffect(float fadeIn, float persist, float fadeOut);
        void StopSceneMaskEffect();
        // Width of the picture into which the scene is drawn, divided by that of the screen.
        float GetResolutionRatio() const;

        int32_t serverLevel() const { return mServerLevel; }
        void set_serverLevel(int32_t level) { mServerLevel = level; }
        bool oldAsynMode() const { return mIsOldAsynMode; }
        void set_oldAsynMode(bool isOld) { mIsOldAsynMode = isOld; }
        Camera* GetChunkLoadCamera() const;    // the camera around which the scenery is loaded; null: none
        void SetChunkLoadParams(Transform* camera, float viewDist, int32_t loadRange);    // see ChunkSystem

        // See SkinManager.
        static void RegisterCamera(Camera* camera);
        static void PlayGpuMotion(int64_t entityId, const std::string& motion);

        void RecvLuaData(int32_t, const std::shared_ptr<VxKeyValue>&) {}    // called by scripts; has no effect

        VxEvent mEvent{"scene"};

        // Numbers for the display of the frame rate; 0 without the manager.
        int32_t GetAOICacheCount() const;
        int32_t GetPushCacheCount() const;
        int32_t GetInViewPlayerCount() const;
        int32_t GetInViewCount() const;
        int32_t GetEntityCount() const;
        int32_t GetEntityCacheCount() const;
        int32_t GetGOCacheCount() const;

        std::shared_ptr<AudioMgr> mAudioMgr;    // created in Init; the others are null until DoLoad
        std::shared_ptr<SceneMgr> mSceneMgr;
        std::shared_ptr<LightMgr> mLightMgr;
        std::shared_ptr<HudMgr> mHudMgr;
        std::shared_ptr<EntityMgr> mEntityMgr;
        std::shared_ptr<DataMgr> mDataMgr;
        std::shared_ptr<NotifyMgr> mNotifyMgr;
        std::shared_ptr<TouchMgr> mTouchMgr;
        std::shared_ptr<ResourceMgr> mResourceMgr;
        std::shared_ptr<CacheMgr> mCacheMgr;
        std::shared_ptr<NewVoiceMgr> mVoiceMgr;    // these three are null in a game without a server
        std::shared_ptr<AoiMgr> mAoiMgr;
        std::shared_ptr<PushMgr> mPushMgr;
        std::shared_ptr<EffectMgr> mEffectMgr;    // created in Init
        HudMgr* hudMgr() const { return mHudMgr.get(); }
        // Managers of the scene, in the order in which they are called.
        std::vector<std::shared_ptr<BaseMgr>> mManagers;
        std::vector<std::shared_ptr<BaseMgr>> mBeforeMgr;    // called after mManagers; kept when the scene changes

    private:
        using Managers = std::vector<std::shared_ptr<BaseMgr>>;
        template <class T> void Add(Managers& managers, std::shared_ptr<T>& field) {
            managers.push_back(field = Make<T>(*this));
        }
        void Clean();
        int32_t mServerLevel = 39;    // until the scripts set it
        bool mIsShowFollow = true, mIsShowShadow = true;
        bool mIsPhaseMode = false;      // the hero is in a phase of its own
        bool mIsStoryMode = false;      // a story is playing
        bool mIsOldAsynMode = false;    // the client calculates damage itself although the server is connected
        std::vector<std::string> mPersistentSceneList;
    };

}

}
