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

    // Runs a game scene: makes its managers, calls them in each frame and around each change of scene, and carries the
    // scene's events. What a manager throws in a loop is logged, and the next one runs.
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
        Task<bool> LoadLevelConfig();    // drops the last level's first
        Task<> LoadDistConfig();         // what stands where
        Task<> LoadSceneConfig();        // the static objects
        Vector3 GetSpawnPos() const;     // one of the level's
        const std::vector<std::string>&
        GetPersistentSceneList();    // below "Assets/Scene/"; they stay once they are loaded
        std::vector<std::shared_ptr<SceneObjectEx>> preloadChunkGoPathSet;    // must be there when the scene is entered

        void ChangeScene(int32_t sceneId, const Vector3& position, int32_t type, int64_t dungeonId);
        Task<bool> LoadStoryConfig() { co_return true; }    // there is nothing to load for it
        std::string GetDistConfigFileName() const;
        static std::string GetStoryConfigFileName(int32_t storyId);
        static Vector3 GetRevivePos() { return {}; }

        void CreateHero();
        HeroData* GetHeroData() const;    // null before he is there
        int64_t GetHeroID() const;        // -1 before he is there
        void JoystickControl(const Vector3& dir);
        void UpdateFightProps(const ValueMap& values, int64_t entityId);    // what the server says; 0: of the hero
        void UpdateHeroExtraProp(const ValueMap& values);
        // Off: what the server tells about entities outlives the next change of scene. Then it is on again.
        void SetIsNeedClearMsg(bool isNeeded);

        // Entities. Whoever hears OnRegEntity makes their views.
        int64_t CreateEntity(const std::shared_ptr<BaseCoreData>& core);    // its id; 0: there is no such kind
        EntityData* CreateEntityAndData(const std::shared_ptr<BaseCoreData>& core);    // null: there is no such kind
        void RemoveEntity(int64_t id) { SendEvent(MgrEvent::OnUnregEntity, id); }
        // The motion of a skill (a row of "expression_skill"): another one on a mount that fights.
        std::string GetSkillOnMountNameById(int64_t id, const FlxMap& skill) const;
        static const char* GetDistFileSubKey(int32_t etype);      // of a kind that levels place; null: another
        static const char* GetDistCfgClassName(int32_t etype);    // the record of such an entry
        static bool IsAtOnce(int32_t etype);    // outlooks: views of how somebody looks, which belong to no scene

        // Data and views: see DataMgr and EntityMgr. Null: there is none, or the view is no T.
        EntityData* GetEntityData(int64_t id) const;
        void RegEntityData(int64_t id);
        void UnregEntityData(int64_t id, bool needKeepData);
        void CalcAroundList(PosData* pos, float radius);
        BaseEntity* GetEntity(int64_t id) const;
        template <class T> T* GetObjectById(int64_t id) const { return dynamic_cast<T*>(GetEntity(id)); }
        bool IsEntityExist(int64_t id) const;    // its view is in the scene
        bool IsHero(int64_t id) const;
        bool IsEntityVisible(int64_t id, bool checkHide) const;

        // What is shown. While the hero plays a phase or story of his own, he sees nobody whom the server simulates.
        void SetPhaseMode(bool isOn);
        void SetStoryMode(bool isOn, bool isUpdateEntity);
        void UpdateEntityMode();
        bool GetPhaseMode() const { return mIsPhaseMode || mIsStoryMode; }
        bool isStoryMode() const { return mIsStoryMode; }
        void UpdateFollowEntityVisible(bool visible);    // pets and followers
        void UpdateShadowVisible(bool visible);
        bool isShowFollow() const { return mIsShowFollow; }
        bool isShowShadow() const { return mIsShowShadow; }

        // Touches, sounds and voice messages: see TouchMgr, AudioMgr, NewVoiceMgr. Without the manager nothing happens.
        void TouchScene(const Vector3& screenPoint);
        void TouchLock(bool isLocked);
        bool GetGyroVector() const;
        bool GetAudioOpenState() const;
        bool StartRecord();    // false: it can't
        void StopRecord(bool isCancelled);
        void PlayVoice(const std::string& shareId, bool playNow);
        void StopVoice();
        void SpeechToText(const std::string& fileId);
        void ChangeVoiceMode(int32_t) {}    // there is one

        // See ResourceMgr.
        void PutLoadEntityGameObjectTask(std::string path, bool isSync, Delegate<void(SceneObject*, bool)> callback,
                                         int64_t notifyData, bool isNeedCache);

        // Effects: see EffectMgr. The first gives the id of the effect, or 0.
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
        float GetResolutionRatio() const;    // the width of the picture of the scene, by that of the screen

        int32_t serverLevel() const { return mServerLevel; }
        void set_serverLevel(int32_t level) { mServerLevel = level; }
        bool oldAsynMode() const { return mIsOldAsynMode; }
        void set_oldAsynMode(bool isOld) { mIsOldAsynMode = isOld; }
        Camera* GetChunkLoadCamera() const;    // that the world is loaded for; null when there is none
        void SetChunkLoadParams(Transform* camera, float viewDist, int32_t loadRange);    // see ChunkSystem

        // See SkinManager.
        static void RegisterCamera(Camera* camera);
        static void PlayGpuMotion(int64_t entityId, const std::string& motion);

        void RecvLuaData(int32_t, const std::shared_ptr<VxKeyValue>&) {}    // from the scripts: nothing needs it yet

        VxEvent mEvent{"scene"};

        // For the display of the frame rate; what has no manager counts 0.
        int32_t GetAOICacheCount() const;
        int32_t GetPushCacheCount() const;
        int32_t GetInViewPlayerCount() const;
        int32_t GetInViewCount() const;
        int32_t GetEntityCount() const;
        int32_t GetEntityCacheCount() const;
        int32_t GetGOCacheCount() const;

        std::shared_ptr<AudioMgr> mAudioMgr;    // from Init on; the others are null until DoLoad
        std::shared_ptr<SceneMgr> mSceneMgr;
        std::shared_ptr<LightMgr> mLightMgr;
        std::shared_ptr<HudMgr> mHudMgr;
        std::shared_ptr<EntityMgr> mEntityMgr;
        std::shared_ptr<DataMgr> mDataMgr;
        std::shared_ptr<NotifyMgr> mNotifyMgr;
        std::shared_ptr<TouchMgr> mTouchMgr;
        std::shared_ptr<ResourceMgr> mResourceMgr;
        std::shared_ptr<CacheMgr> mCacheMgr;
        std::shared_ptr<NewVoiceMgr> mVoiceMgr;    // these three are null without a network
        std::shared_ptr<AoiMgr> mAoiMgr;
        std::shared_ptr<PushMgr> mPushMgr;
        std::shared_ptr<EffectMgr> mEffectMgr;    // from Init on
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
        bool mIsShowFollow = true, mIsShowShadow = true;
        bool mIsPhaseMode = false;      // the hero plays a phase of his own
        bool mIsStoryMode = false;      // a story is playing
        bool mIsOldAsynMode = false;    // the server leaves more of a fight to the client
        std::vector<std::string> mPersistentSceneList;
    };

}

}
