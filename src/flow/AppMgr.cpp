#include "flow/AppMgr.h"

#include "base/File.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/EventDispatcher.h"
#include "core/GlobalConstant.h"
#include "core/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/App.h"
#include "engine/Camera.h"
#include "resources/ParamConfigHelper.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

void AppMgr::Init() {
    appAbPath = GlobalConstant::LOCAL_RES_PATH.empty() ? CommonHelper::GetAppABPath(true) : GlobalConstant::LOCAL_RES_PATH;
    sdAbPath = CommonHelper::PathCombine({App::persistentPath, CommonHelper::GetPlatformFolderName(App::platform)});
    updatePath = CommonHelper::PathCombine({sdAbPath, "Updated"});
    fileUpdatePath = CommonHelper::PathCombine({updatePath, "files_updated.txt"});
    recordPath = CommonHelper::PathCombine({appAbPath, "record.txt"});
    for (auto& root : {sdAbPath, updatePath})
        for (auto* folder : {"/Lua", "/Resources", "/DLL"}) MakeFolders(root + folder);
}

void AppMgr::set_cdnUrl(const std::string& url) {
    std::string custom = ParamConfigHelper::GetString("cdn");
    if (!custom.empty()) LogHelper::Info(Format("Use customized cdn: {0}.", custom));
    mCdnUrl = custom.empty() ? url : custom;
    if (!mCdnUrl.ends_with('/')) mCdnUrl += '/';
}

void AppMgr::Relogin(bool bReset) {
    GlobalContext::Relogin(bReset);
    if (GlobalContext::resMgr) GlobalContext::resMgr->preDownLoadType = FileType::CREATEPLAYER;
}

void AppMgr::RestartApp() { App::RestartProcess(); }

void AppMgr::OnNetworkError() {
    if (mIsTrying) return;
    mIsTrying = mIsPauseLoop = true;
    if (mIsLoadComplete) {                   // the scripts offer to reconnect
        GlobalContext::eventDispatcher->Execute(VxEventType::OnNetError, int64_t(mErrorType));
        GlobalContext::eventDispatcher->Execute(VxEventType::OnShowOrHideWaitCircle, ValueList{false, ""});
    } else {
        Relogin(true);
    }
    mErrorType = -100;
    mIsLoadComplete = false;
}

Camera* AppMgr::mainCamera() {
    if (!mMainCamera) mMainCamera = Camera::main();
    return mMainCamera.get();
}

std::string AppMgr::RootUrl(std::string_view kind) const {
    return Format("{0}Resources/{1}/{2}", mCdnUrl, CommonHelper::GetPlatformFolderName(App::platform), kind);
}

}
