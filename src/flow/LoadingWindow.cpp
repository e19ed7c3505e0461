#include "flow/LoadingWindow.h"

#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "core/ResourceDefine.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Text.h"
#include "flow/ChainNodeManager.h"
#include "resources/LangManager.h"

namespace Orvane {

void LoadingWindow::Init() {
    Transform* camera = parentCans ? parentCans->transform.Find("LoadingUICamera") : nullptr;
    CreateWindow(ResourceDefine::loadingWindowNewPath, Bind<&LoadingWindow::OnCreated>(this),
                 camera ? &camera->object() : nullptr);
}

void LoadingWindow::OnCreated(SceneObject* window) {
    root = window;
    FindParts(*window, "Slider", "bg");
    if (Transform* found = window->transform.Find("txt_loading")) txtLoading = found->object().GetComponent<Text>();
    if (Transform* found = window->transform.Find("tran_circle")) circle = &found->object();
    defaultSprite = imgBg->sprite();

    auto scheme = GlobalContext::chainNodeMgr ? GlobalContext::chainNodeMgr->curChainScheme : ChainScheme::StartGame;
    if (scheme == ChainScheme::Relogin || scheme == ChainScheme::Reconnect) txtTips->object().SetActive(false);
    else
        txtLoading->set_text(GlobalContext::langManager->GetText(
            scheme == ChainScheme::EnterGame ? MessageCode::COMMON_ENTER_GAME : MessageCode::COMMON_CHANGE_SCENE));
    txtTips->set_text(GetTips());
    txtProgress->set_text("");
    txtLoading->object().SetActive(false);
    ShowParts(false);
    UpdateBg();
    FitParts();
}

Task<> LoadingWindow::UpdateBg() {
    if (!isLoaded) co_return;
    imgBg->set_sprite(defaultSprite);
    auto sprite = co_await GetBgSprite();
    if (!sprite) txtLoading->set_color({1, 1, 1, 1});
    SetBackground(sprite ? sprite : defaultSprite);
}

void LoadingWindow::Loop() {
    if (!isLoaded) return;
    bool isDownload = GlobalContext::progressInfo().type == ProgressType::DownloadRes;
    bool isTipOver = !isDownload && CountTipTime();
    if (isTipOver) txtTips->set_text(GetTips());
    ShowParts(true);
    txtLoading->object().SetActive(true);
    if (isTipOver) ShowNextTip();
    if (isDownload) UpdateDownloadProgress();
    txtLoading->set_text(GetProgressTips(isDownload));
    ShowProgress();
    FitToNewScreen();
}

void LoadingWindow::ReleasePicture() {
    if (imgBg) imgBg->set_sprite({});
    BaseLodingWindow::ReleasePicture();
}

void LoadingWindow::ResetLoading() {
    if (!isLoaded || !root) return;    // at the end of the client the window goes before its canvas
    slider->set_value(0);
    txtProgress->set_text("");
    txtTips->set_text(GetTips());    // for the role's present level
    if (txtProgress->font()) return;
    ReleasePicture();    // its font was unloaded: it is made anew
    isLoaded = false;
    Destroy(root);
    Init();
}

}
