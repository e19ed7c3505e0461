#include "support/LoadingScene.h"

#include "base/File.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Packer.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/RectTransform.h"
#include "scriptapi/ClientTypes.h"

namespace Orvane {

void OpenLoadingScene() {
    AddClientTypes();
    std::string package = JoinPath(App::packagePath, "bundles");
    Packer("sample", package).WriteBundles();
    Bundle::LoadFile(JoinPath(package, "builtin.bundle"));
    Scenes::LoadedListener dropScript([](Ref<Scene>, SceneMode) { DestroyNow(SceneObject::Find("ScriptObj")); });
    Scenes::OnLoaded(dropScript);    // its script would start the whole client
    auto load = Scenes::LoadAsync("loading");
    while (!load.IsDone()) Frame::Run(0.001);
    Scenes::RemoveOnLoaded(dropScript);
    if (!EventSystem::current())
        SceneObject::Create("EventSystem")->AddComponent<EventSystem>();    // the client's start makes it, too
    Frame::Run(0.001, 2);
}

void ConfirmPanel() { Tap(SceneObject::Find("msgPanel")->transform.Find("btnPanel/sureBtn")->object()); }

void Tap(const SceneObject& widget) {
    Ref<const SceneObject> there = &widget;
    Frame::Run(0.01);    // lays out new widgets
    if (!there) return;
    auto* rect = widget.GetComponent<RectTransform>();
    Vector3 place = rect->transform().TransformPoint(Vector3(rect->rect().center(), 0));
    if (Camera* camera = widget.GetComponentInParent<Canvas>()->rootCanvas().eventCamera())
        place = camera->WorldToScreenPoint(place);
    auto press = [&](bool isDown) {
        if (App::isMobile()) return Input::SetTouch(0, isDown ? TouchPhase::Began : TouchPhase::Ended, Vector2(place));
        Input::MoveMouse(Vector2(place));
        Input::SetMouse(0, isDown);
    };
    press(true);
    Frame::Run(0.01);
    press(false);
    Frame::Run(0.01, 2);
}

}
