#include "context/AppMgr.h"

#include "base/File.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/system/App.h"
#include "engine/system/Http.h"
#include "flow/AppProxy.h"
#include "flow/LogoutController.h"
#include "resources/AddressableConfig.h"
#include "resources/ParamConfigHelper.h"
#include "resources/VersionMgr.h"

namespace Orvane {

void AppMgr::Init() {
    logoutController = Make<LogoutController>();
    isMobilePlatform = App::isMobile();
    appAbPath = AddressableConfig::InnerResPath();
    sdAbPath = AddressableConfig::LocalResPath();
    updatePath = CommonHelper::PathCombine({sdAbPath, "Updated"});
    appSteamPath = CommonHelper::PathCombine({App::packagePath, "Resources"});
    fileUpdatePath = CommonHelper::PathCombine({updatePath, "files_updated.txt"});
    recordPath = CommonHelper::PathCombine({appAbPath, "record.txt"});
    recordSdPath = CommonHelper::PathCombine({sdAbPath, "record.txt"});
    for (auto& root : {sdAbPath, updatePath})
        for (auto* folder : {"/Lua", "/Resources", "/DLL"}) MakeFolders(root + folder);

    if (isMobilePlatform) {    // the Java side calls the object of this name
        SceneObject* proxy = SceneObject::Create("VxAppProxy");
        proxy->AddComponent<AppProxy>();
        KeepAcrossScenes(proxy);
    }
    GlobalContext::eventDispatcher->Register(VxEventType::OnReconnectIsSuccess,
                                             Bind<&AppMgr::OnReconnectIsSuccess>(this));
    GlobalContext::eventDispatcher->Register(VxEventType::OnSceneActived, Bind<&AppMgr::OnSceneActived>(this));
    App::onLowMemory.push_back(Bind<&AppMgr::OnLowMemory>(this));
}

void AppMgr::Uninit() {
    std::erase(App::onLowMemory, Bind<&AppMgr::OnLowMemory>(this));
    if (!GlobalContext::eventDispatcher) return;
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnReconnectIsSuccess,
                                               Bind<&AppMgr::OnReconnectIsSuccess>(this));
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnSceneActived, Bind<&AppMgr::OnSceneActived>(this));
}

void AppMgr::set_cdnUrl(const std::string& url) {
    std::string custom = ParamConfigHelper::GetString("cdn");
    const bool isCustom = Http::IsWeb(custom);    // any other address would have downloads copy the user's files
    if (isCustom) LogHelper::Info(Format("Use customized cdn: {0}.", custom));
    mCdnUrl = isCustom ? custom : Http::IsWeb(url) ? url : "";
    if (!mCdnUrl.ends_with('/')) mCdnUrl += '/';
}

namespace {
    std::string PlatformFolder() { return CommonHelper::GetPlatformFolderName(App::platform); }
}

std::string AppMgr::RootUrl(const Value& first, const Value& second) const {
    return Format("{0}Resources/{1}/{2}", mCdnUrl, first, second);
}
std::string AppMgr::RootUrl(std::string_view kind) const { return RootUrl(PlatformFolder(), kind); }

// Here the version comes first.
std::string AppMgr::GetServerResFilesRootUrl(int32_t cdnVersion) const {
    return RootUrl(cdnVersion != 0 ? cdnVersion : GlobalContext::verMgr->GetUseResVersion(), PlatformFolder());
}
std::string AppMgr::curResFilesRootUrl() const {
    return RootUrl(GlobalContext::verMgr->GetResVersion(), PlatformFolder());
}

Camera* AppMgr::mainCamera() {
    if (!mMainCamera) mMainCamera = Camera::main();
    return mMainCamera.get();
}

void AppMgr::UpdateMainCamera(bool force) {
    Ref<Camera> camera = Camera::main();
    if (camera == mMainCamera && !force) return;
    mMainCamera = camera;
    GlobalContext::eventDispatcher->Execute(VxEventType::OnMainCameraUpdated, ValueList{});
}

}
