#include "scene/SceneManager.h"

#include "base/Text.h"
#include "components/SkinManager.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ProfileHelper.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "engine/Camera.h"
#include "flow/AppMgr.h"
#include "flow/FlowManager.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudMgr.h"
#include "resources/ConfigHelper.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "scene/CacheMgr.h"
#include "scene/ChunkSystem.h"
#include "scene/DataMgr.h"
#include "scene/SceneObjectEx.h"

namespace Orvane::inline Game {

namespace {
    using Hook = void (BaseMgr::*)();

    // Views of how somebody looks are made at once.
    bool IsAtOnce(int32_t etype) { return etype == EntityType::LOOK || etype == EntityType::OUTLOOK_FIGHT; }

    // Managers are held while they run: what they call may empty the list.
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

void SceneManager::Init() { FrameSingleton::Init(); }

void SceneManager::DoLoad() {
    Add(mManagers, mHudMgr);
    Add(mManagers, mDataMgr);
    Add(mBeforeMgr, mCacheMgr);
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

SceneData SceneManager::GetSceneData() const { return mDataMgr ? mDataMgr->sceneData() : SceneData(); }
int32_t SceneManager::CheckSceneData(int32_t levelId) const { return mDataMgr ? mDataMgr->CheckSceneData(levelId) : 0; }
bool SceneManager::UpdateLevelData(int32_t levelId, int64_t dungeonId) {
    return mDataMgr && mDataMgr->UpdateLevelData(levelId, dungeonId);
}
HeroData* SceneManager::GetHeroData() const { return mDataMgr ? mDataMgr->heroData() : nullptr; }

Task<bool> SceneManager::LoadLevelConfig() {
    GlobalContext::streamcfgManager()->ClearDynamicConfigs();
    co_await GlobalContext::streamcfgManager()->LoadDistributeConfig(
        Format("distributestream/{0}", GetSceneData().levelId));
    co_return true;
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

int64_t SceneManager::CreateEntity(const std::shared_ptr<BaseCoreData>& core) {
    EntityData* data = mDataMgr ? mDataMgr->CreateEntityData(core) : nullptr;
    if (!data) return 0;
    int64_t id = data->id();
    SendEvent(MgrEvent::OnRegEntity, id, IsAtOnce(core->etype));
    return id;
}

EntityData* SceneManager::CreateEntityAndData(const std::shared_ptr<BaseCoreData>& core) {
    Ref<EntityData> data = mDataMgr ? mDataMgr->CreateEntityData(core) : nullptr;
    if (!data) return nullptr;
    if (mIsStoryMode) data->coreProp->SetProp("isStory", 1);
    SendEvent(MgrEvent::OnRegEntity, data->id(), IsAtOnce(core->etype));
    return data.get();
}

std::string SceneManager::GetSkillOnMountNameById(int64_t id, const FlxMap& skill) const {
    EntityData* data = mDataMgr ? mDataMgr->GetEntityData(id) : nullptr;
    PlayerData* player = data ? data->AsPlayer() : nullptr;
    std::string name =
        player && player->isRide && player->isMagicFightMount ? skill["actionNameOnMount"].AsString() : FlxText("", 0);
    if (name.empty()) name = skill["actionName"].AsString();
    return name;
}

const char* SceneManager::GetDistFileSubKey(int32_t etype) {
    switch (etype) {
        case EntityType::MONSTER: return "monster";
        case EntityType::DOODAD: return "doodad";
        case EntityType::NPC: return "npc";
        case EntityType::PLANT: return "plant";
        default: return nullptr;
    }
}

// There are no models yet that could come into sight, so the loading window has nothing to wait for.
void SceneManager::CreateHero() { GlobalContext::flowManager->set_isHeroShow(true); }

}
