#include "context/GlobalContext.h"

#include "base/Text.h"
#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ProgressInfo.h"
#include "core/ResourceDefine.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Time.h"
#include "engine/widgets/EventSystem.h"
#include "flow/Services.h"
#include "net/SpCache.h"
#include "platform/ReportMgr.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    // An object at the root of all scenes, found or made.
    SceneObject* KeptRoot(const char* name) {
        SceneObject* root = SceneObject::Find(name);
        if (!root) KeepAcrossScenes(root = SceneObject::Create(name));
        return root;
    }

    template <class... T> void CleanAll(Service<T>&... services) { ((services ? services->DoClean() : void()), ...); }

    void DestroyAll(std::initializer_list<Ref<SceneObject>*> objects) {
        for (auto* object : objects) {
            Destroy(*object);
            *object = {};
        }
    }
}

void GlobalContext::Init(ContextType type) {
    currContextType = type;
    switch (type) {
        case ContextType::Start: return InitByStart();
        case ContextType::Update: return InitByUpdateFinish();
        case ContextType::Game: return InitByGame();
        case ContextType::Relogin: return InitLogicMgr();
        case ContextType::Reconnect:
            InitLogicMgr();
            currContextType = ContextType::Game;
            return;
        case ContextType::None: return;
    }
}

// A service may use those above it in its Init. That of a FrameSingleton runs on the first frame, when all are there.
void GlobalContext::InitByStart() {
    ResourceDefine::Init();
    logManager = LogManager::Instance();
    httpManager = HttpManager::Instance();
    coroutineEngine = VxCoroutine::Instance();
    eventDispatcher = EventDispatcher::Instance();
    timerManager = TimerManager::Instance();
    performManager = PerformManager::Instance();
    tweenManager = TweenManager::Instance();
    appMgr = AppMgr::Instance();
    verMgr = VersionMgr::Instance();
    resMgr = ResLoaderMgr::Instance();
    downloadMgr = HttpDownloadMgr::Instance();
    chainNodeMgr = ChainNodeManager::Instance();
    assetBundleManager = AssetBundleManager::Instance();
    dynamicAtlasMgr = DynamicAtlasMgr::Instance();
    langManager = LangManager::Instance();
    platformManager = PlatformManager::Instance();
    toolManager = ToolManager::Instance();
    flowManager = FlowManager::Instance();
    skinManager = SkinManager::Instance();
    hudTitleRender = HUDTitleRender::Instance();
    hudTalkRender = HUDTalkRender::Instance();
    hudNumberRender = HUDNumberRender::Instance();
    hudSetting = HudSetting::Instance();
    atlasMng = CAtlasMng::Instance();

    audioBgm = KeptRoot("AudioBgm");
    if (!SceneObject::Find("EventSystem")) KeptRoot("EventSystem")->AddComponent<EventSystem>();
    ReportMgr::InitBugReport();
}

void GlobalContext::InitByUpdateFinish() {
    networkManager = NetworkManager::Instance();
    protoManager = ProtoManager::Instance();
    protoManager->InitData();    // again: a relogin may have interrupted the first call
    loginManager = LoginManager::Instance();
    loadingCanvas = LoadingCanvas::Instance();    // null: it is still loading, and sets this itself then
    InitLogicMgr();
}

void GlobalContext::InitLogicMgr() {
    if (!luaManager) luaManager = LuaManager::Instance();
    if (!sceneManager) sceneManager = SceneManager::Instance();
    if (!caseManager) caseManager = CaseManager::Instance();
    if (!chunkSystem) chunkSystem = ChunkSystem::Instance();
}

void GlobalContext::InitByGame() {
    modelParent = KeptRoot("Models");
    poolParent = KeptRoot("Pools");
    effectParent = KeptRoot("EffectContainer");
    gameParent = KeptRoot("GamePools");
    for (IVxFlow* flow : std::initializer_list<IVxFlow*>{tweenManager.get(), luaManager.get(), sceneManager.get(),
                                                         caseManager.get(), performManager.get()})
        if (flow) flowManager->AddFlowMgr(flow);
    sceneManager->DoLoad();
    luaManager->TellGame();
}

void GlobalContext::CleanFlowMgrs() {
    auto remove = [](auto& service) {
        if (!service) return;
        service->DoClean();
        service->Delete();
        service = nullptr;
    };
    if (hudTitleRender) hudTitleRender->Clear();
    remove(caseManager);
    if (chunkSystem) chunkSystem->Clear();
    chunkSystem = nullptr;    // its object stays for the next InitLogicMgr
    remove(luaManager);
    remove(sceneManager);
    if (atlasMng) atlasMng->ReleaseMaterial();
}

void GlobalContext::Relogin(bool bReset) {
    CleanAll(flowManager, loginManager);
    PlayerInfo::player() = PlayerInfo();    // its Clear would keep the guild, pet, VIP level and payments
    streamcfgManager()->DoClean();
    CleanAll(networkManager, protoManager, httpManager, platformManager);
    if (downloadMgr) downloadMgr->StopAllDownload();
    if (bReset) {
        CleanFlowMgrs();
        CleanAll(resMgr);
    }
    DestroyAll({&poolParent, &modelParent, &effectParent, &gameParent});
    CleanAll(assetBundleManager);
    Time::scale = 1;    // a script may have let the game stand still
}

void GlobalContext::Reconnect() {
    CleanAll(loginManager);
    if (flowManager) flowManager->LogoutFlow();
    CleanAll(networkManager, protoManager, httpManager);
}

void GlobalContext::Clean() {
    CleanAll(flowManager, loginManager, networkManager, protoManager);
    SpCache::Instance()->DoClean();
    CleanFlowMgrs();
    CleanAll(resMgr);
    DestroyAll({&poolParent, &modelParent, &effectParent, &audioBgm});
    if (logManager) logManager->Destroy();
    DestroyNow(SceneObject::Find(GlobalConstant::MANAGERS_GAMEOBJECT_NAME));
}

void GlobalContext::DoLoad(bool bFirst) {
    auto takeLimit = [](const char* name, int32_t& limit) {
        int32_t value = ParamConfigHelper::GetInt(name, 0);
        if (value > 0) limit = value;
        return value > 0;
    };
    GlobalConstant::NEWBIE_SCENE_ID = ParamConfigHelper::GetInt("newBiewMapId", 0);
    std::string language = ParamConfigHelper::GetString("langId");
    GlobalConstant::LANG_ID = language.empty() ? std::nullopt : std::optional(language);    // nil for scripts
    GlobalConstant::IS_CLEAN_LUACACHE = ParamConfigHelper::GetBool("isCleanLuaCache");
    GlobalConstant::NEW_DOWNLOAD = ParamConfigHelper::GetBool("isNewDownLoad");
    GlobalConstant::NEW_SCENE_CHUNK = ParamConfigHelper::GetBool("isNewSceneChunk");
    if (takeLimit("loadMaxCount", AssetBundleManager::MAX_REQUEST) && assetBundleManager)
        assetBundleManager->InitMaxRequestCount();
    takeLimit("unloadMaxCount", AssetBundleManager::MAX_UNLOAD);
    takeLimit("syncLoadBundle", AssetBundleManager::SYNC_LOAD_BUNDLE);
    if (!bFirst) return;
    GlobalConstant::IS_DEBUG_MODE =
        ParamConfigHelper::GetInt("isDebugMode", GlobalConstant::isMobilePlatform ? 0 : 1) == 1;
    if (performManager) performManager->DoLoad();
}

void GlobalContext::AssignModelRoot(Transform* transform) {
    if (transform && modelParent) transform->SetParent(&modelParent->transform);
}

void GlobalContext::AssignPoolRoot(Transform* transform) {
    if (transform && poolParent) transform->SetParent(&poolParent->transform);
}

int32_t GlobalContext::GetGamePoolCount() {
    SceneObject* pools = gameParent ? gameParent.get() : SceneObject::Find("GamePools");
    return pools ? int32_t(pools->transform.childCount()) : 0;
}

int32_t GlobalContext::GetModelRTCount() {
    SceneObject* models = SceneObject::Find("ModelRT");
    return models ? int32_t(models->transform.childCount()) : 0;
}

void GlobalContext::VxCompreStr(const std::string& onestr) {
    LogHelper::Info(onestr);
    LogHelper::Info(Replace(onestr, "_", "UNDERLINE"));
}

Camera* GlobalContext::mainCamera() { return appMgr ? appMgr->mainCamera() : Camera::main(); }

Camera* GlobalContext::viewCamera() {
    Camera* camera = sceneManager && sceneManager->isStoryMode() ? sceneManager->GetChunkLoadCamera() : mainCamera();
    return camera && camera->enabled() ? camera : nullptr;
}

ProgressInfo& GlobalContext::progressInfo() {
    static auto& info = *new ProgressInfo;
    return info;
}

StreamManager* GlobalContext::streamcfgManager() {
    if (!streamManager) streamManager = StreamManager::Instance();
    return streamManager.get();
}

}
