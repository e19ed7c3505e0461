#include "flow/StartChangeSceneFlowNode.h"

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "core/VxCoroutine.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Waits.h"
#include "flow/FlowManager.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/LangManager.h"
#include "resources/ResourceHelper.h"
#include "resources/VersionMgr.h"
#include "scene/ChunkSystem.h"
#include "scene/SceneManager.h"
#include "scene/SceneObjectEx.h"

namespace Orvane::inline Node {

namespace {
    std::string SceneName() { return GlobalContext::sceneManager->GetSceneData().sceneName; }
}

void WorkNode::Start(Task<bool> work) { mRun = Wait(std::move(work)).routine(); }

Task<> WorkNode::Wait(Task<bool> work) {
    bool isDone = true;
    try {
        isDone = co_await work;
    } catch (const std::exception&) { LogHelper::Exception(std::current_exception()); }
    if (isDone) Done();
}

StartChangeSceneFlowNode::StartChangeSceneFlowNode() : SNode("StartChangeSceneFlow") {
    AddNode("LoadLevelConfig");
    AddNode("ChangeGameScene");
}

void StartChangeSceneFlowNode::Enter() {
    SNode::Enter();
    auto& flow = GlobalContext::flowManager;
    if (!flow->PrepareChangeScene(false) && GlobalContext::sceneManager->GetSceneData().levelId != flow->sceneId()) {
        mLocked = true;    // there is nothing to load, and the player has been told
        return;
    }
    Scene* scene = Scenes::Find(SceneName());
    if (!scene || !scene->isLoaded) FlowManager::ShowLoadingWindow(true);
}

Task<bool> LoadLevelConfigNode::Work() {
    co_await GlobalContext::sceneManager->LoadLevelConfig();
    co_await GlobalContext::sceneManager->LoadSceneConfig();
    co_return true;
}

Task<bool> LoadSceneConfigNode::Work() {
    co_await GlobalContext::sceneManager->LoadSceneConfig();
    co_return true;
}

Task<bool> LoadLoadinTextureNode::Work() {
    if (!GlobalContext::sceneManager || GlobalContext::sceneManager->GetSceneData().levelId <= 0) co_await NextFrame();
    co_return true;
}

ChangeGameSceneNode::ChangeGameSceneNode() : SNode("ChangeGameScene") {
    if (GlobalContext::verMgr->GetMissingABsCount() > 0) AddNode("DownLoadScene");
    AddNode("EnterScene");
}

void DownLoadSceneNode::Enter() {
    downlist.clear();
    auto& events = GlobalContext::eventDispatcher;
    events->Register(VxEventType::OnSceneDownloadComplete, Bind<&DownLoadSceneNode::OnSceneDownloadComplete>(this));
    events->Register(VxEventType::OnChangeSceneDownloadError,
                     Bind<&DownLoadSceneNode::OnChangeSceneDownloadError>(this));
}

void DownLoadSceneNode::Exit() {
    WorkNode::Exit();
    downlist.clear();
    if (mDownloadloadABCoroutine) mDownloadloadABCoroutine->Stop();
    mDownloadloadABCoroutine = {};
    auto& events = GlobalContext::eventDispatcher;
    events->UnRegister(VxEventType::OnSceneDownloadComplete, Bind<&DownLoadSceneNode::OnSceneDownloadComplete>(this));
    events->UnRegister(VxEventType::OnChangeSceneDownloadError,
                       Bind<&DownLoadSceneNode::OnChangeSceneDownloadError>(this));
}

Task<bool> DownLoadSceneNode::Work() {
    allDeps.clear();
    mSeen.clear();
    auto& downloads = GlobalContext::downloadMgr;
    int64_t id = downloads->GetDownloadId(0);
    Collect(ResourceHelper::ScenePath(SceneName()));
    for (auto& object : GlobalContext::sceneManager->preloadChunkGoPathSet) Collect(object->objects->prefab);
    auto& manifest = GlobalContext::assetBundleManager->depInfoReader();
    for (int32_t dependency : allDeps) AddMissing(manifest->GetAssetBundleDataByBundleId(dependency, ""));
    if (downlist.empty()) co_return co_await Preload();

    downloads->StopAllDownload();    // the background download pauses until these files are here
    std::string text = GlobalContext::langManager->GetText(MessageCode::UPDATE_DOWNLOAD_MISSING_RESOURCES);
    GlobalContext::progressInfo().Set(text, 0, ProgressType::DownloadRes, 1);
    mDownloadloadABCoroutine = VxCoroutine::Execute(
        [id, files = downlist] { return GlobalContext::downloadMgr->DownloadFiles(id, files, true); });
    co_return false;
}

Task<bool> DownLoadSceneNode::Preload() {
    if (GlobalContext::chunkSystem) co_await GlobalContext::chunkSystem->PreloadChunk();
    co_return true;
}

void DownLoadSceneNode::Collect(const std::string& assetPath) {
    auto& manifest = GlobalContext::assetBundleManager->depInfoReader();
    BundleRecord record = GlobalContext::assetBundleManager->FindRecord(assetPath);
    if (!record) return LogHelper::Error("no bundle has " + assetPath);
    std::vector<int32_t> open = record->dependencies();
    while (!open.empty()) {
        int32_t id = open.back();
        open.pop_back();
        if (!allDeps.insert(id).second) continue;
        if (BundleRecord next = manifest->GetAssetBundleDataByBundleId(id, record->name()))
            for (int32_t dependency : next->dependencies()) open.push_back(dependency);
    }
    AddMissing(record);
}

void DownLoadSceneNode::AddMissing(const BundleRecord& record) {
    if (!record || !mSeen.insert(record).second) return;
    bool isOnItsWay = GlobalContext::downloadMgr->GetFileIsDowning(record->name());
    if (!isOnItsWay && GlobalContext::verMgr->IsMissingBundleFile(record->name())) downlist.push_back(record);
}

Task<bool> DownLoadSceneNode::GoOn() {
    co_await Preload();
    GlobalContext::downloadMgr->DownloadAfterABs();
    co_return true;
}

void DownLoadSceneNode::OnSceneDownloadComplete(int64_t) { Start(GoOn()); }

void DownLoadSceneNode::OnChangeSceneDownloadError(int64_t) { CommonHelper::SetEventSystemInputEnabled(true); }

void EnterSceneNode::Enter() { GlobalContext::flowManager->BeforeChangeScene(); }

void EnterSceneNode::Excute() {
    if (!Lock()) return;
    std::string name = SceneName();
    if (Ref<Scene> scene = Scenes::Find(name)) {
        GlobalContext::flowManager->HandleSceneLoaded(scene);
        if (scene->isLoaded) return Done();
    }
    GlobalContext::flowManager->LoadScene(ResourceHelper::ScenePath(name));
    Done();
}

LoadEnterGameConfigNode::LoadEnterGameConfigNode() : TNode("LoadEnterGameConfig") {
    AddNode("LoadLevelConfig");
    AddNode("LoadSceneConfig");
}

void PrepareChangeScenceNode::Excute() {
    if (Lock() && GlobalContext::flowManager->PrepareChangeScene(false)) Done();
}

}
