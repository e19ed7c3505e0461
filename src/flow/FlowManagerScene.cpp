// How a scene is entered that the engine has loaded.
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/Setting.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Settings.h"
#include "engine/system/Waits.h"
#include "flow/ChangeController.h"
#include "flow/FlowManager.h"
#include "net/LoginManager.h"
#include "resources/ConfigHelper.h"
#include "resources/Notices.h"
#include "resources/ResourceHelper.h"
#include "scene/ChunkSystem.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    void RaisePlace(int32_t event) {
        PlayerInfo& player = PlayerInfo::player();
        GlobalContext::eventDispatcher->Execute(event, player.mapX, player.mapY, player.mapZ);
    }
}

void FlowManager::OnSceneLoaded(Ref<Scene> scene) {
    if (!scene) return;
    bool isKnown = sceneLightmapManager.IsLightmapLoaded(*scene);
    int32_t oldStart = sceneLightmapManager.HandleSceneLoaded(*scene);

    // Persistent scenes are hidden instead of unloaded, and so is the world that was active when a persistent scene is
    // entered.
    bool isPersistent = SceneHelper::IsPersistentScene(scene->name);
    Scene* active = Scenes::active();
    for (size_t i = Scenes::count(); i-- > 0;) {
        Scene& other = *Scenes::At(i);
        bool isNew = &other == scene.get();
        if (!isNew && !other.isLoaded) continue;    // still loading: this function is called for it later
        bool isWorld = Contains(other.path, "Worlds") || Contains(other.path, "Levels");
        bool isWorldBelow = isPersistent && isWorld && &other == active;
        if (isNew || isWorldBelow || SceneHelper::IsPersistentScene(other.name)) {
            SetSceneRootObjectsActive(other, isNew);
        } else {
            sceneLightmapManager.UnloadSceneLightmap(other);
            ResourceHelper::ReleaseScene(&other);
        }
    }
    if (!isKnown) UpdateSceneRenderersLightmapIndex(*scene, oldStart);
    Bundle::UnloadUnused();
    SetActiveScene(scene->name);
}

void FlowManager::LoadScene(const std::string& path) { mSceneLoad = AwaitScene(path).routine(); }

Task<> FlowManager::AwaitScene(std::string path) {
    int32_t session = mSession;
    auto scene = co_await ResourceHelper::resLoader->LoadSceneAsync(path, SceneMode::Additive);
    if (scene || session != mSession) co_return;
    LogHelper::Error("the scene can't be loaded: Assets/Scene/" + path);
    TellNoWay(Notices::Get("sceneRefused"));
}

void FlowManager::OnSceneUnloaded(Ref<Scene> scene) { sceneLightmapManager.UnloadSceneLightmap(*scene); }

void FlowManager::SetSceneRootObjectsActive(const Scene& scene, bool value) {
    auto roots = scene.roots();    // a copy: objects that wake up may add further roots
    for (Transform* root : roots) root->object().SetActive(value);
}

void FlowManager::UpdateSceneRenderersLightmapIndex(const Scene& scene, int32_t oldLightmapStartIndex) {
    int32_t start = sceneLightmapManager.GetSceneLightmapStartIndex(scene);
    if (start < 0) return;
    for (Transform* root : scene.roots())
        for (auto* renderer : root->object().GetComponentsInChildren<Renderer>())
            if (renderer->lightmapIndex >= 0) renderer->lightmapIndex += start - oldLightmapStartIndex;
}

// Goes on in the same session only.
template <class Wait> Task<> FlowManager::Pause(Wait wait, int32_t session) {
    co_await wait;
    if (session != mSession) throw TaskStopped();
}

Task<> FlowManager::SetActiveScene(std::string sceneName) {
    int32_t session = mSession;
    Scenes::SetActive(Scenes::Find(sceneName));
    bool isInGame = sceneName != GlobalConstant::SCENE_LOADING &&
                    GlobalContext::currContextType == GlobalContext::ContextType::Game;
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneActived, ValueList{sceneName, isInGame});
    if (sceneName == GlobalConstant::SCENE_LEVEL_CREATE) mRoleLoad = PreloadCreatePlayer().routine();
    if (!isInGame) {
        CommonHelper::SetEventSystemInputEnabled(true);
        co_return;
    }
    const SceneData& data = GlobalContext::sceneManager->GetSceneData();
    if (data.sceneName == sceneName) Whereabouts::player().shown = data.levelId;
    // After a lost connection the chain "ReConnect" enters the scene, once the server has given the hero a new id.
    if (Whereabouts::player().isAway() && PlayerInfo::player().entityId == 0) co_return;
    OnEnterGame();
    co_await Pause(EndOfFrame(), session);
    UpdatePlayerInfo();
    GlobalContext::sceneManager->CreateHero();
    co_await ChangeAfter();
}

// Preloads the model that the window for a new role shows first. The window opens also when that can't be had.
Task<> FlowManager::PreloadCreatePlayer() {
    int32_t session = mSession;
    FlxMap player = ConfigHelper::GetFlxConfig("player", GlobalContext::loginManager->GetCreatePlayerProf());
    FlxMap model = ConfigHelper::GetFlxConfig("model", player["loginModel"].AsInt());
    if (player.length() == 0 || model.length() == 0) co_return;
    co_await Pause(ResourceHelper::PreLoadCacheAsync(ConfigHelper::GetModelPath(model), {}, false), session);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnRoleWindow, ValueList{});
}

void FlowManager::UpdatePlayerInfo() {
    if (!GlobalConstant::IS_NETWORK) TakeSinglePlayer();
    if (SceneHelper::IsBanInScene(VxBanType::NoMount)) PlayerInfo::player().UpdateProp("rideId", 0);
    RaisePlace(VxEventType::OnSceneWillLoad);
}

// Without a server the device remembers where the player was.
void FlowManager::TakeSinglePlayer() {
    PlayerInfo& player = PlayerInfo::player();
    player.dungeonId = 0;
    player.mapId = sceneId();
    Settings::SetInt(Setting::SCENE_ID, player.mapId);
    bool isPlaced = changeController && changeController->type() != 0;
    Vector3 pos = isPlaced ? changeController->scenePos : GlobalContext::sceneManager->GetSpawnPos();
    auto last = Split(Settings::GetText(Setting::LAST_SCENE_POS), "|");
    if (last.size() >= 3) {
        for (int axis = 0; axis < 3; ++axis) pos[axis] = ParseNumber<float>(last[size_t(axis)]).value_or(pos[axis]);
        Settings::SetText(Setting::LAST_SCENE_POS, "");
    }
    player.mapX = pos.x;
    player.mapY = pos.y;
    player.mapZ = pos.z;
    player.prof = ConnectParams::current().prof;
}

Task<> FlowManager::ChangeAfter() {
    int32_t session = mSession;
    auto isLinkLost = [] { return Whereabouts::player().link() == Whereabouts::Link::Lost; };
    const bool wasLost = isLinkLost();
    for (size_t i = 0; i < mFlowObjs.size(); ++i) {
        TellOne(i, [](IVxFlow& flow) { flow.DoChangeAfter(); });
        co_await Pause(NextFrame(), session);
    }
    GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeAfterEnd, ValueList{});
    co_await Pause(NextFrame(), session);
    GlobalContext::chunkSystem->set_Enabled(true);
    Resume();
    RaisePlace(VxEventType::OnSceneLoaded);
    co_await Pause(NextFrame(), session);

    ChangeComplete();
    if (!GlobalConstant::IS_NETWORK) ChangeEnd();
    else if (changeController) changeController->isPaused = false;    // the next step tells the server
    CommonHelper::SetEventSystemInputEnabled(true);
    // While the link is lost no hero comes.
    if (isHeroShow() || isLinkLost()) ShowLoadingWindow(false);
    else Whereabouts::player().onHeroShown = {[] { ShowLoadingWindow(false); }, life()};
    if (wasLost && isLinkLost()) GlobalContext::appMgr->TellLossAgain();
}

}
