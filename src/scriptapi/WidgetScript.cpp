#include "scriptapi/WidgetScript.h"

#include "core/LogHelper.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/WindowInput.h"
#include "engine/system/App.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/Shadow.h"
#include "engine/widgets/Text.h"
#include "script/ScriptRun.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    // A script that reads it in each frame gets the text also while no field is selected. Not so on a phone, which would
    // show its keyboard all the time.
    const std::string& Typed() {
        if (!App::isMobile()) ExpectText();
        return Input::typed();
    }

    // The point in the rectangle's coordinates; nil if the ray through this pixel doesn't hit its plane.
    std::optional<Vector2> ScreenPointToLocal(RectTransform* rect, Vector2 point, Ref<Camera> camera) {
        Vector2 local;
        return rect->ScreenPointToLocal(point, camera.get(), local) ? std::optional(local) : std::nullopt;
    }
    bool ContainsPoint(RectTransform* rect, Vector2 point, Ref<Camera> camera) {
        return rect->Contains(point, camera.get());
    }
    std::vector<Vector3> GetWorldCorners(RectTransform* rect) {
        std::vector<Vector3> corners(4);
        return rect->GetWorldCorners(corners.data()), corners;
    }
    Rect RectOf(Sprite* sprite) { return sprite->rect; }
    Asset<Sprite> FindBuiltIn(const std::string& name) {
        auto sprite = Bundle::FindBuiltIn<Sprite>(name);
        if (!sprite) LogHelper::Warning(ScriptRun::Where() + "no built-in sprite is called " + name);
        return sprite;
    }
    Ref<SceneObject> Selected() {
        EventSystem* system = EventSystem::current();
        return system ? system->selected() : nullptr;
    }
    void Select(Ref<SceneObject> object) {
        if (EventSystem* system = EventSystem::current()) system->Select(object.get());
    }
    bool IsPointerOverObject(int32_t pointerId) {    // -1: the mouse; from 0: a finger
        EventSystem* system = EventSystem::current();
        return system && system->IsPointerOverObject(pointerId);
    }
    int32_t TouchCount() { return int32_t(Input::touches().size()); }

    void RegisterInput() {
        Enum<KeyCode>("Orvane.KeyCode");
        Enum<TouchPhase>("Orvane.TouchPhase");
        Class<Touch>("Orvane.Touch")
            .Field<&Touch::fingerId>("fingerId")
            .Field<&Touch::phase>("phase")
            .Field<&Touch::position>("position")
            .Field<&Touch::delta>("delta");
        Class<Input>("Orvane.Input")
            .Method<&Input::IsKeyHeld>("IsKeyHeld")
            .Method<&Input::IsKeyDown>("IsKeyDown")
            .Method<&Input::IsKeyUp>("IsKeyUp")
            .Method<&Input::IsMouseHeld>("IsMouseHeld")
            .Method<&Input::IsMouseDown>("IsMouseDown")
            .Method<&Input::IsMouseUp>("IsMouseUp")
            .Method<&Input::GetAxis>("GetAxis")
            .Property<&Typed>("typed")
            .Property<&Input::mousePosition>("mousePosition")
            .Property<&Input::wheel>("wheel")
            .Property<&TouchCount>("touchCount")
            .Property<&Input::touches>("touches");
        Class<Screen>("Orvane.Screen")
            .Property<&Screen::width>("width")
            .Property<&Screen::height>("height")
            .Property<&Screen::isFullscreen>("isFullscreen")
            .Method<&Screen::SetResolution>("SetResolution", false)
            .Method<&Screen::KeepAwake>("KeepAwake");
    }
}

void RegisterWidgetsForScripts() {
    Enum<TextAnchor>("Orvane.TextAnchor");
    Enum<ImageType>("Orvane.ImageType");
    Enum<FillMethod>("Orvane.FillMethod");
    Enum<RenderMode>("Orvane.RenderMode");

    Class<RectTransform, Component>("Orvane.RectTransform")
        .Property<&RectTransform::anchorMin, &RectTransform::set_anchorMin>("anchorMin")
        .Property<&RectTransform::anchorMax, &RectTransform::set_anchorMax>("anchorMax")
        .Property<&RectTransform::pivot, &RectTransform::set_pivot>("pivot")
        .Property<&RectTransform::sizeDelta, &RectTransform::set_sizeDelta>("sizeDelta")
        .Property<&RectTransform::anchoredPosition, &RectTransform::set_anchoredPosition>("anchoredPosition")
        .Property<&RectTransform::size, &RectTransform::set_size>("size")
        .Property<&RectTransform::rect>("rect")
        .Method<&RectTransform::Stretch>("Stretch")
        .Method<&GetWorldCorners>("GetWorldCorners")
        .Method<&ContainsPoint>("Contains(point, camera)", Ref<Camera>())
        .Method<&ScreenPointToLocal>("ScreenPointToLocal(point, camera)", Ref<Camera>());

    Class<Canvas, Component>("Orvane.Canvas").Fields().Property<&Canvas::scaleFactor>("scaleFactor");
    Class<CanvasGroup, Component>("Orvane.CanvasGroup").Fields();
    Class<CanvasRenderer, Component>("Orvane.CanvasRenderer")
        .Property<&CanvasRenderer::color, &CanvasRenderer::set_color>("color");

    Class<Graphic, Behaviour>("Orvane.Graphic")
        .Fields()
        .Property<&Graphic::rectTransform>("rectTransform")
        .Property<&Graphic::canvasRenderer>("canvasRenderer")
        .Property<&Graphic::preferredWidth>("preferredWidth")
        .Property<&Graphic::preferredHeight>("preferredHeight")
        .Method<&Graphic::SetNativeSize>("SetNativeSize");
    Class<Sprite>("Orvane.Sprite")
        .Method<&FindBuiltIn>("FindBuiltIn")    // "UI/icons.png#sword"
        .Property<&RectOf>("rect");
    Class<Image, Graphic>("Orvane.Image").Fields();
    Class<Text, Graphic>("Orvane.Text").Fields();
    Class<Shadow, Component>("Orvane.Shadow").Fields();
    Enum<Selectable::Transition>("Orvane.Transition");
    Class<Selectable, Behaviour>("Orvane.Selectable")
        .Fields()
        .Method<&Selectable::IsInteractable>("IsInteractable")
        .Method<&Selectable::Select>("Select");
    Class<EventSystem, Behaviour>("Orvane.EventSystem")
        .Property<&Selected>("selected")
        .Method<&Select>("Select")
        .Method<&IsPointerOverObject>("IsPointerOverObject", -1);
    RegisterInput();
}

}
