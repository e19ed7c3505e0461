#include "scene/SceneManager.h"

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/RandomHelper.h"
#include "flow/FlowManager.h"
#include "resources/ConfigHelper.h"
#include "resources/StreamManager.h"
#include "scene/ChunkSystem.h"
#include "scene/DataMgr.h"
#include "scene/SceneObjectEx.h"

namespace Orvane::inline Game {

void SceneManager::DoLoad() { mDataMgr = std::make_shared<DataMgr>(*this); }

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

// There are no models yet that could come into sight, so the loading window has nothing to wait for.
void SceneManager::CreateHero() { GlobalContext::flowManager->set_isHeroShow(true); }

void SceneManager::SendEvent(MgrEvent id, int64_t value) {
    mEvent.Exec(int(id), value);
    if (int(id) < GlobalConstant::START_EVENT_CODE) GlobalContext::eventDispatcher->Execute(int(id), value);
}

}
