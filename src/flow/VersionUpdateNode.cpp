#include "flow/VersionUpdateNode.h"

#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleManager.h"
#include "resources/LangManager.h"
#include "resources/Notices.h"
#include "resources/ParamConfigHelper.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"

namespace Orvane::inline Node {

VersionUpdateNode::VersionUpdateNode() : SNode("VersionUpdate") {
    AddNode("DownLoadApp");
    AddNode("DownLoadUpdateFiles");
    AddNode("LoadCSharpConfig");
    AddNode("LoadFullVersionDepend");
    AddNode("CommonTNode", {"WarmUpShaderNode", "LoginPreload"});
    AddNode("InitLua");
}

void DownLoadAppNode::Excute() {
    if (!Lock()) return;
    if (!GlobalConstant::isMobilePlatform && !GlobalConstant::isTestUpdate) return Done();
    if (ParamConfigHelper::GetInt("skipUpdate", 0) == 1) {
        LogHelper::Info("Skip update app.");
        return Done();
    }
    int32_t version = GlobalContext::verMgr->GetCodeVersion();
    if (version != 0 && version >= GlobalContext::verMgr->GetServerAppVersion()) return Done();
    GlobalContext::progressInfo().SetError(GlobalContext::langManager->GetText(MessageCode::UPDATE_NEWVERSION));
    GlobalContext::progressInfo().SetAutoIncrement(false);
    GlobalContext::appMgr->OpenAppUpdatedUrl();
}

void LoadCSharpConfigNode::Excute() {
    auto* tables = GlobalContext::streamcfgManager();
    if (Lock()) return tables->ReLoad();
    if (!mQuestion && !tables->isLoading() && !tables->firstLoaded()) mQuestion = TellAndTryAgain().routine();
}

Task<> LoadCSharpConfigNode::TellAndTryAgain() {
    co_await CommonHelper::WaitForConfirm(Notices::Get("noTables"));
    GlobalContext::assetBundleManager->DistrustManifest();    // perhaps it doesn't name them
    GlobalContext::appMgr->Relogin(false);
}

void LoadCSharpConfigNode::OnEvent(int64_t) {
    GlobalContext::DoLoad(true);
    Done();
}

void LoadFullVersionDependNode::Excute() {
    if (!Lock()) return;
    GlobalContext::appMgr->mIsLoadFullVersionSuccess = false;
    ResourceHelper::resLoader->InitResLoader(true, Bind<&LoadFullVersionDependNode::OnLoaded>(this));
}

void LoadFullVersionDependNode::OnLoaded() {
    GlobalContext::verMgr->GenarateFileUpdatedDict(true);
    GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
    if (GlobalConstant::isMobilePlatform || GlobalConstant::isTestUpdate)
        GlobalContext::verMgr->CheckIsFinishDownloadAllAB();    // a patch may have brought everything
    GlobalContext::appMgr->mIsLoadFullVersionSuccess = true;
    Done();
}

void WarmUpShaderNode::Excute() {
    if (Lock()) GlobalContext::resMgr->WarmUpShaderVariants();
    if (GlobalContext::resMgr->shaderloaded) Done();
}

void LoginPreloadNode::Enter() { GlobalContext::resMgr->WarmUpFontTexture(); }
void LoginPreloadNode::Excute() {
    if (GlobalContext::resMgr->fontTextureWarmedUp) Done();
}

void InitLuaNode::Excute() {
    if (Lock()) {
        mHasScripts = false;
        if (App::lastFailure) return void(mAsking = Ask().routine());
        return GlobalContext::Init(GlobalContext::ContextType::Update);
    }
    if (mAsking) return;
    if (mHasScripts && GlobalContext::appMgr->isGetServerListSuccess()) return Done();
    mNotice.Await(mHasScripts ? "awaitServers" : "awaitScripts");
}

Task<> InitLuaNode::Ask() {
    std::string text = Format(Notices::Get("scriptsHung"), *App::lastFailure);
    while (App::lastFailure) {
        if (!mPanel)    // the first time, and when its scene has gone
            mPanel = CommonHelper::ShowMsgPanel(
                text, [] { App::lastFailure.reset(); }, [] { App::Quit(); }, false, Notices::Get("runScripts"),
                Notices::Get("quit"));
        co_await (mPanel ? NextFrame() : RealSeconds(1));
    }
    GlobalContext::Init(GlobalContext::ContextType::Update);
}

void InitLuaNode::Exit() {
    EventNode::Exit();
    if (mAsking) mAsking->Stop();
    Destroy(std::exchange(mPanel, {}));
    mNotice.End();
}

void InitLuaNode::OnEvent(int64_t) {
    mHasScripts = true;
    if (GlobalContext::appMgr->isGetServerListSuccess()) return Done();
    LogHelper::Error("get serverList error!!!!");
}

}
