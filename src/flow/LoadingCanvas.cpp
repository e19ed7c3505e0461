#include "flow/LoadingCanvas.h"

#include <vector>

#include "base/File.h"
#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "core/CommonHelper.h"
#include "core/ProgressInfo.h"
#include "core/ResourceDefine.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/RectTransform.h"
#include "flow/LoadingWindow.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

LoadingCanvas* LoadingCanvas::Instance() {
    static Ref<Routine>& load = *new Ref<Routine>;
    if (!GlobalContext::loadingCanvas && !load) load = LoadCanvasAsync().routine();
    return GlobalContext::loadingCanvas.get();
}

Task<> LoadingCanvas::LoadCanvasAsync() {
    auto source = co_await ResourceHelper::LoadResourceAsync<Template>(ResourceDefine::loadingCanvasPath, {}, 0);
    if (!source)
        throw std::runtime_error(std::string("The loading canvas is missing: ") + ResourceDefine::loadingCanvasPath);
    SceneObject* canvas = source->Instantiate();
    canvas->name = "Canvas";
    auto* made = canvas->AddComponent<LoadingCanvas>();
    GlobalContext::loadingCanvas = made;
    CommonHelper::SetSizeFitScreen(RectTransform::Of(canvas->transform.Find("LoadingUICamera/bg")), true);
    canvas->SetActive(false);
    made->InitLoadingWindow(canvas);
    KeepAcrossScenes(canvas);
}

void LoadingCanvas::InitLoadingWindow(SceneObject* go) {
    if (mLoadingWindow) return mLoadingWindow->ResetLoading();
    mLoadingWindow = Make<LoadingWindow>();
    mLoadingWindow->parentCans = go;
    mLoadingWindow->Init();
}

void LoadingCanvas::ShowOrHideLoadingWindow(bool isShow) {
    GlobalContext::progressInfo().Clear();
    object().SetActive(isShow);
    MoveMessages();
    if (!isShow) {
        if (mLoadingWindow) mLoadingWindow->ReleasePicture();
        return;
    }
    WindowHelper::ResetScreen();
    CommonHelper::SetSizeFitScreen(RectTransform::Of(transform().Find("LoadingUICamera/bg")), true);
    InitLoadingWindow(&object());
    mLoadingWindow->UpdateBg();
}

void LoadingCanvas::MoveMessages() {
    std::vector<Transform*> messages, cameras{transform().Find("LoadingUICamera")};    // inactive when the window goes
    for (Camera* camera : Camera::all()) cameras.push_back(&camera->transform());
    for (Transform* camera : cameras) {
        if (!camera) continue;
        Transform* layer = camera->Find("PopupLayer");
        for (Transform* child : (layer ? layer : camera)->children())
            if (child->object().name == FileNameOf(ResourceDefine::msgPanelPath)) messages.push_back(child);
    }
    SceneObject* parent = messages.empty() ? nullptr : CommonHelper::GetUIPopupParent();
    if (!parent) return;
    for (Transform* message : messages)
        if (message->parent() != &parent->transform) message->SetParent(&parent->transform, false);
}

void LoadingCanvas::OnUpdate() {
    if (mLoadingWindow) mLoadingWindow->Loop();
}
void LoadingCanvas::OnDisable() {
    if (mLoadingWindow) mLoadingWindow->ResetLoading();
}

void LoadingCanvas::OnDestroy() {
    if (mLoadingWindow) mLoadingWindow->Uninit();
    mLoadingWindow = nullptr;
}

}
