#include "scene/SceneManager.h"

#include "base/Text.h"
#include "components/BaseEffect.h"
#include "components/SkinManager.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ProfileHelper.h"
#include "core/RandomHelper.h"
#include "engine/drawing/Camera.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudMgr.h"
#include "resources/ConfigHelper.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "scene/AoiMgr.h"
#include "scene/AudioMgr.h"
#include "scene/CacheMgr.h"
#include "scene/ChunkSystem.h"
#include "scene/DataMgr.h"
#include "scene/EffectMgr.h"
#include "scene/EntityMgr.h"
#include "scene/HeroMgr.h"
#include "scene/LightMgr.h"
#include "scene/NewVoiceMgr.h"
#include "scene/NotifyMgr.h"
#include "scene/PushMgr.h"
#include "scene/ResourceMgr.h"
#include "scene/SceneMgr.h"
#include "scene/SceneObjectEx.h"
#include "scene/TouchMgr.h"

namespace Orvane::inline Game {

namespace {
    using Hook = void (BaseMgr::*)();

    // Managers are kept alive while they are called: they may empty the list.
    void CallForward(const std::vector<std::shared_ptr<BaseMgr>>& managers, Hook hook) {
        for (size_t i = 0; i < managers.size(); ++i) {
            auto manager = managers[i];
            (*manager.*hook)();
        }
    }
    void CallBackward(const std::vector<std::shared_ptr<BaseMgr>>& managers, Hook hook) {
        for (size_t i = managers.size(); i-- > 0;) {
            if (i >= managers.size()) continue;
            auto manager = managers[i];
            (*manager.*hook)();
        }
    }
    void CallInLoop(const std::vector<std::shared_ptr<BaseMgr>>& managers, Hook hook) {
        for (size_t i = 0; i < managers.size(); ++i) {
            auto manager = managers[i];
            ProfileHelper::BeginSample(manager->name(), ProfileHelper::profileSceneManager);
            try {
                (*manager.*hook)();
            } catch (...) { LogHelper::Exception(std::current_exception()); }
            ProfileHelper::EndSample();
        }
    }
}

void SceneManager::Init() {
    FrameSingleton::Init();
    Add(mBeforeMgr, mAudioMgr);
    Add(mBeforeMgr, mEffectMgr);
    CallForward(mBeforeMgr, &BaseMgr::OnInit);
}

void SceneManager::DoLoad() {
    Add(mManagers, mSceneMgr);
    Add(mManagers, mLightMgr);
    Add(mManagers, mHudMgr);
    Add(mManagers, mEntityMgr);
    Add(mManagers, mDataMgr);
    Add(mManagers, mNotifyMgr);
    Add(mManagers, mTouchMgr);
    Add(mManagers, mResourceMgr);
    Add(mBeforeMgr, mCacheMgr);
    mManagers.push_back(Make<HeroMgr>(*this));
    if (GlobalConstant::IS_NETWORK) {
        Add(mManagers, mVoiceMgr);
        Add(mManagers, mAoiMgr);
        Add(mManagers, mPushMgr);
    }
    CallForward(mManagers, &BaseMgr::OnInit);
}

void SceneManager::Loop() {
    if (GlobalContext::appMgr->isPauseLoop()) return;
    FrameSingleton::Loop();
    ProfileHelper::BeginSample("SceneManager.Loop", ProfileHelper::profileSceneManager);
    CallInLoop(mManagers, &BaseMgr::OnLoop);
    CallInLoop(mBeforeMgr, &BaseMgr::OnLoop);
    ProfileHelper::EndSample();
    if (!GlobalContext::skinManager) return;
    GlobalContext::skinManager->DrawMonster(GlobalContext::mainCamera());
    GlobalContext::skinManager->DrawMonsterRT();
}

void SceneManager::LateLoop() {
    if (GlobalContext::appMgr->isPauseLoop()) return;
    FrameSingleton::LateLoop();
    ProfileHelper::BeginSample("SceneManager.LateLoop", ProfileHelper::profileSceneManager);
    CallInLoop(mManagers, &BaseMgr::OnLateLoop);
    CallInLoop(mBeforeMgr, &BaseMgr::OnLateLoop);
    ProfileHelper::EndSample();
    if (GlobalContext::hudTitleRender) GlobalContext::hudTitleRender->UpdateLogic();
    if (GlobalContext::hudNumberRender) GlobalContext::hudNumberRender->UpdateLogic();
}

void SceneManager::DoChangeBefore() {
    CallBackward(mManagers, &BaseMgr::OnBefore);
    CallBackward(mBeforeMgr, &BaseMgr::OnBefore);
}

void SceneManager::DoChangeAfter() {
    SceneObject* camera = SceneObject::Find("UICamera");
    GlobalContext::mUiCamera = camera ? camera->GetComponent<Camera>() : nullptr;
    GlobalContext::nameParent = SceneObject::Find("UICamera/ModelLayer/ScreenSpriteWindow/TitleSprite");
    CallForward(mManagers, &BaseMgr::OnAfter);
    CallForward(mBeforeMgr, &BaseMgr::OnAfter);
}

void SceneManager::Clean() {
    CallBackward(mManagers, &BaseMgr::OnUninit);
    mManagers.clear();
    CallBackward(mBeforeMgr, &BaseMgr::OnUninit);
    mBeforeMgr.clear();
}

void SceneManager::Uninit() {
    Clean();
    FrameSingleton::Uninit();
}

void SceneManager::ReconnectClearData() {
    CallBackward(mManagers, &BaseMgr::OnUninit);
    CallBackward(mBeforeMgr, &BaseMgr::OnUninit);
}

void SceneManager::ReconnectInitData() {
    CallBackward(mManagers, &BaseMgr::OnInit);
    CallBackward(mBeforeMgr, &BaseMgr::OnInit);
}

void SceneManager::SendEvent(MgrEvent id, float a, float b) {
    mEvent.Exec(int(id), a, b, 0.0f);
    if (int(id) < GlobalConstant::START_EVENT_CODE) GlobalContext::eventDispatcher->Execute(int(id), a, b);
}

void SceneManager::SendEvent(MgrEvent id, int64_t a, int64_t b, int32_t c, int32_t d, bool e) {
    mEvent.Exec(int(id), a, b, c, d, e);
    if (int(id) < GlobalConstant::START_EVENT_CODE)
        GlobalContext::eventDispatcher->Execute(int(id), ValueList{a, b, c, d, e});
}

SceneObject* SceneManager::GetGO(const std::string& path, int64_t id) {
    return mCacheMgr ? mCacheMgr->GetGO(path, id) : nullptr;
}
void SceneManager::CacheGO(const std::string& path, SceneObject* go) {
    if (mCacheMgr) mCacheMgr->CacheGO(path, go);
    else ResourceHelper::ReleaseGameObject(go);
}
int32_t SceneManager::GetGOCacheCount() const { return mCacheMgr ? mCacheMgr->GetCacheCount() : 0; }

Camera* SceneManager::GetChunkLoadCamera() const {
    return GlobalContext::chunkSystem ? GlobalContext::chunkSystem->GetChunkLoadCamera() : nullptr;
}

int64_t SceneManager::PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId,
                                      bool useCache, bool isLoadWait, const Quaternion& rotation) {
    BaseEffect* effect =
        mEffectMgr ? mEffectMgr->PlaySceneEffect(effectId, position, sceneEffectTagId, useCache, isLoadWait, rotation)
                   : nullptr;
    return effect ? effect->id() : 0;
}
BaseEffect* SceneManager::PlaySceneEffect2(int32_t effectId, const Vector3& position, int32_t sceneEffectTagId,
                                           bool useCache) {
    return mEffectMgr ? mEffectMgr->PlaySceneEffect(effectId, position, sceneEffectTagId, useCache, false, {})
                      : nullptr;
}
void SceneManager::RemoveSceneEffect(int32_t effectConfigId, int32_t tagId) {
    if (mEffectMgr) mEffectMgr->RemoveSceneEffect(effectConfigId, tagId);
}
void SceneManager::RemoveSceneEffect(int64_t effectObjId) {
    if (mEffectMgr) mEffectMgr->RemoveSceneEffect(effectObjId);
}
void SceneManager::SetAllSceneEffectHide(bool hide) {
    if (mEffectMgr) mEffectMgr->SetAllSceneEffectHide(hide);
}
Asset<RenderTexture> SceneManager::GetSceneRenderTexture() const {
    return mEffectMgr ? mEffectMgr->GetRenderTexture() : Asset<RenderTexture>();
}
void SceneManager::SetCustomScreenEffect(bool enable, bool hideMainCamera) {
    if (mEffectMgr) mEffectMgr->SetCustomScreenEffect(enable, hideMainCamera);
}
void SceneManager::ScreenEffectFadeIn(float time) {
    if (mEffectMgr) mEffectMgr->ScreenEffectFadeIn(time);
}
void SceneManager::PlaySceneMaskEffect(float fadeIn, float persist, float fadeOut) {
    if (mEffectMgr) mEffectMgr->PlaySceneMaskEffect(fadeIn, persist, fadeOut);
}
void SceneManager::StopSceneMaskEffect() {
    if (mEffectMgr) mEffectMgr->StopSceneMaskEffect();
}
float SceneManager::GetResolutionRatio() const { return mEffectMgr ? mEffectMgr->GetResolutionRatio() : 1; }

void SceneManager::SetChunkLoadParams(Transform* camera, float viewDist, int32_t loadRange) {
    if (GlobalConstant::NEW_SCENE_CHUNK && GlobalContext::chunkSystem)
        GlobalContext::chunkSystem->SetChunkLoadParams(camera, viewDist, loadRange);
}

void SceneManager::RegisterCamera(Camera* camera) { GlobalContext::skinManager->RegisterCamera(camera); }
void SceneManager::PlayGpuMotion(int64_t entityId, const std::string& motion) {
    GlobalContext::skinManager->PlayAnimation(entityId, motion, 0);
}

SceneData SceneManager::GetSceneData() const { return mDataMgr ? mDataMgr->sceneData() : SceneData(); }
int32_t SceneManager::CheckSceneData(int32_t levelId) const { return mDataMgr ? mDataMgr->CheckSceneData(levelId) : 0; }
bool SceneManager::UpdateLevelData(int32_t levelId, int64_t dungeonId) {
    return mDataMgr && mDataMgr->UpdateLevelData(levelId, dungeonId);
}

Task<bool> SceneManager::LoadLevelConfig() {
    GlobalContext::streamcfgManager()->ClearDynamicConfigs();
    co_await LoadDistConfig();
    co_return true;
}

Task<> SceneManager::LoadDistConfig() {
    co_await GlobalContext::streamcfgManager()->LoadDistributeConfig(GetDistConfigFileName());
}

Task<> SceneManager::LoadSceneConfig() {
    if (GlobalConstant::NEW_SCENE_CHUNK && GlobalContext::chunkSystem)
        co_await GlobalContext::chunkSystem->LoadSceneConfig(GetSceneData().sceneName);
}

Vector3 SceneManager::GetSpawnPos() const {
    FlxVector places = GetSceneData().mapConfig["spawnPos"].AsVector();
    return places[RandomHelper::RandomInt(places.length(), 0)].AsVector().ToVector3();
}

const std::vector<std::string>& SceneManager::GetPersistentSceneList() {
    if (!mPersistentSceneList.empty()) return mPersistentSceneList;
    FlxMap scenes = ConfigHelper::GetFlxConfigValue("scene").AsMap();
    for (int32_t i = 0; i < scenes.length(); ++i) {
        FlxMap row = scenes.ValueAt(i).AsMap();
        if (row["isLoading"].AsInt() == 1)
            mPersistentSceneList.push_back(Replace(row["scenePath"].AsString(), "Assets/Scene/", ""));
    }
    return mPersistentSceneList;
}

}
