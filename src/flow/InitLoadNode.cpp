#include "flow/InitLoadNode.h"

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Time.h"
#include "platform/PlatformManager.h"
#include "resources/LangManager.h"
#include "resources/ResourceHelper.h"
#include "resources/VersionMgr.h"

namespace Orvane::inline Node {

InitLoadNode::InitLoadNode() : SNode("InitLoad") {
    AddNode("FirstPreload");
    AddNode("GetServerList");
    AddNode("GetLocalVersion");
    AddNode("LoadVersionDepend");
    AddNode("LoadMsgConfig");
    AddNode("ShowLoadingWindow");
    AddNode("CommonTNode", {"LoadingScene", "LoadLoadingTexture"});
    AddNode("VersionUpdate");
}

GetServerListNode::GetServerListNode() : SNode("GetServerList") {
    AddNode("InitSdk");
    AddNode("GetServerMD5");
    AddNode("DownloadServerList");
}

void FirstPreloadNode::OnEvent(int64_t id) {
    if (id != 0) return;
    GlobalContext::platformManager->PreLoad();
    Done();
}

void InitSdkNode::Enter() {
    mCountTime = 0;
    mIsTimeOut = false;
    auto& platform = GlobalContext::platformManager;
    if (platform->IsDefaultChannel() || PlatformManager::mSDKInited) Done();
    else platform->InitSdk();
}

void InitSdkNode::Excute() {
    if (PlatformManager::mSDKInited) return Done();
    mCountTime += Time::delta();
    if (mIsTimeOut || mCountTime < TIME_OUT) return;
    mIsTimeOut = true;
    mPanel = CommonHelper::ShowMsgPanel("SDK ERROR:请更改网络后重试，或截图后与客服联系", {});
}

void InitSdkNode::Done() {
    PNode::Done();
    Destroy(mPanel);
    mPanel = {};
}

void GetLocalVersionNode::Excute() {
    if (!Lock()) return;
    auto& versions = GlobalContext::verMgr;
    versions->LoadPublishInSD();
    Log(Format("LoadPublishInSD resVer = {0}", versions->GetResVersion()));
    versions->WaitInit(Bind<&GetLocalVersionNode::OnLoaded>(this));
}

void GetLocalVersionNode::OnLoaded() {
    Log("LoadCurVersionFile done");
    Done();
}

void LoadVersionDependNode::Excute() {
    if (Lock()) ResourceHelper::resLoader->InitResLoader(false, Bind<&LoadVersionDependNode::OnLoaded>(this));
}

void LoadVersionDependNode::OnLoaded() {
    GlobalContext::verMgr->GenarateFileUpdatedDict(false);
    Done();
}

void LoadMsgConfigNode::Excute() {
    if (Lock()) GlobalContext::langManager->DoLoad();
}

void ShowLoadingWinNode::Excute() {
    if (Lock()) GlobalContext::eventDispatcher->Execute(VxEventType::OnShowLoadingWindow, int64_t(0));
}

void LoadingSceneNode::Excute() {
    if (!Lock()) return;
    if (Scenes::active()->name != GlobalConstant::SCENE_LOADING) Scenes::Load(GlobalConstant::SCENE_LOADING);
    AdjustLoadingUICameraDepth();
    Done();
}

void LoadingSceneNode::AdjustLoadingUICameraDepth() {
    auto* object = CommonHelper::GetLoadingUICameraGO();
    auto* camera = object ? object->GetComponent<Camera>() : nullptr;
    if (!camera) return;
    if (mIsInit) camera->depth = 10;
    mIsInit = true;
}

}
