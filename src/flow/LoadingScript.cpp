#include "flow/LoadingScript.h"

#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/system/App.h"
#include "engine/system/Screen.h"
#include "engine/system/Settings.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "flow/ChainNodeManager.h"
#include "flow/LoadingWindow.h"
#include "flow/ResWindow.h"
#include "platform/ReportMgr.h"

namespace Orvane {

namespace {
    constexpr const char* IS_FINISHED_LOADING_VIDEO = "isFinishedLoadingVideo";

    Transform* LoadingUI(const char* path) {
        SceneObject* camera = CommonHelper::GetLoadingUICameraGO();
        return camera ? camera->transform.Find(path) : nullptr;
    }
}

void LoadingScript::OnAwake() {
    if (GlobalContext::currContextType == GlobalContext::ContextType::None) SetLanuchBG();
}

void LoadingScript::OnStart() {
    LoadingVideo();
    ReportMgr::OnInit(true);
    ReportMgr::OnActiviteGame();
    LogHelper::Check("LoadingScript.Start");
    if (GlobalContext::currContextType == GlobalContext::ContextType::None) {
        LogHelper::Check("Loading -> Login");
        InitApp();
    }
    SetBgSizeFitScreen();
    bShowRes = GlobalContext::currContextType == GlobalContext::ContextType::Start;
    GlobalContext::eventDispatcher->Register(VxEventType::OnShowLoadingWindow, Bind<&LoadingScript::ShowWindow>(this));
    GlobalContext::chainNodeMgr->Run();
    LogHelper::Check("LoadingScript.Start");
}

void LoadingScript::InitApp() {
    SetPresetValues();
    WindowHelper::InitResolution();
    App::targetFrameRate = 30;
    App::orientation = Orientation::Auto;
    App::isLandscapeAllowed = true;
    App::isPortraitAllowed = false;
    Screen::KeepAwake(true);
    SetBgSizeFitScreen();
    GlobalContext::Init(GlobalContext::ContextType::Start);
}

void LoadingScript::SetPresetValues() {
    GlobalConstant::LOCAL_RES_PATH.clear();
    GlobalConstant::LOAD_ASSET_TYPE = LoadAssetType::AA_ASSET;
}

void LoadingScript::SetBgSizeFitScreen() {
    CommonHelper::SetSizeFitScreen(RectTransform::Of(LoadingUI("bg")), true);
    CommonHelper::SetSizeFullScreen(RectTransform::Of(LoadingUI("bg/tips")));
}

void LoadingScript::SetLanuchBG() {
    std::string path = CommonHelper::PathCombine({App::packagePath, "LaunchUI", "bg_launch.jpg"});
    auto sprite = CommonHelper::ReadSpriteFile(CommonHelper::GetLocalFileWWWURL(path));
    Transform* background = LoadingUI("bg");
    if (!sprite || !background) return;
    if (auto* image = background->object().GetComponent<Image>()) image->set_sprite(sprite);
    if (Transform* tips = background->Find("tips")) tips->object().SetActive(false);
}

void LoadingScript::LoadingVideo() {
    if (App::platform != Platform::Ios || hasPlayedLoadingVideo || Settings::GetInt(IS_FINISHED_LOADING_VIDEO) != 0)
        return;
    std::string path = CommonHelper::PathCombine({App::packagePath, "Res/Loading/loadingVideo.mp4"});
    Transform* camera = transform().Find("VideoCamera");
    if (!camera || !FileExists(path)) return;
    hasPlayedLoadingVideo = true;
    GlobalContext::videoCamera = &camera->object();
    camera->object().SetActive(true);
    if (auto* player = camera->object().GetComponent<VideoPlayer>()) player->set_url(path);
}

void LoadingScript::ShowWindow(int64_t) {
    if (bShowRes) loading = Make<ResWindow>();
    else loading = Make<LoadingWindow>();
    mWindows.push_back(loading);
    loading->Init();
}

void LoadingScript::Loop() {
    if (loading) loading->Loop();
}

void LoadingScript::OnDestroy() {
    if (loading) loading->Uninit();
    Settings::SetInt(IS_FINISHED_LOADING_VIDEO, !GlobalContext::isAuditMode);
    if (!GlobalContext::videoCamera) return;
    GlobalContext::videoCamera->SetActive(false);
    GlobalContext::videoCamera = {};
}

}
