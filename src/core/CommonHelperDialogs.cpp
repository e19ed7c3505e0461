#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/ResourceDefine.h"
#include "core/ScreenFit.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Waits.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Text.h"

namespace Orvane {

namespace {
    constexpr const char* OK_LABEL = "btnPanel/sureBtn/Text";

    template <class T> T* Part(const SceneObject& panel, const char* path) {    // null when it lacks that
        Transform* part = panel.transform.Find(path);
        return part ? part->object().GetComponentInChildren<T>(true) : nullptr;
    }

    void SetLabel(const Button& button, const std::string& text) {
        if (auto* label = button.object().GetComponentInChildren<Text>(true); label && !text.empty())
            label->set_text(text);
    }

    void SetClick(Button& button, const Ref<SceneObject>& panel, bool dontDestroy, const Delegate<void()>& action) {
        button.RemoveAllClicks();
        button.AddClick([=] {
            if (!dontDestroy) Destroy(panel);
            action();    // last: it may open the next panel
        });
    }

    // The Enter of who is typing into a field would answer a question that he hasn't read.
    bool IsTyping() {
        EventSystem* events = EventSystem::current();
        SceneObject* selected = events ? events->selected() : nullptr;
        auto* field = selected ? selected->GetComponent<InputField>() : nullptr;
        return field && field->isTyping();
    }

    RectTransform* LoadingBackground() {
        SceneObject* camera = CommonHelper::GetLoadingUICameraGO();
        return camera ? RectTransform::Of(camera->transform.Find("bg")) : nullptr;
    }
}

SceneObject* CommonHelper::GetLoadingUICameraGO() { return SceneObject::Find("Canvas/LoadingUICamera"); }
void CommonHelper::DestroyScriptObj() { Destroy(SceneObject::Find("ScriptObj")); }

SceneObject* CommonHelper::GetUIPopupParent() {
    auto depth = [](SceneObject* object) {
        auto* camera = object ? object->GetComponent<Camera>() : nullptr;
        return camera ? camera->depth : -999;
    };
    SceneObject *loading = GetLoadingUICameraGO(), *ui = SceneObject::Find("UICamera");
    SceneObject* chosen = loading && depth(loading) >= depth(ui) ? loading : ui;
    if (!chosen) {
        LogHelper::Error("GetUIPopupParent: can not find UI camera in scene!");
        return nullptr;
    }
    Transform* layer = chosen->transform.Find("PopupLayer");
    return layer ? &layer->object() : chosen;
}

SceneObject* CommonHelper::ShowMsgPanel(std::string text, Delegate<void()> action, Delegate<void()> cancelAction,
                                        bool dontDestroy, std::string okStr, std::string cancelStr) {
    SceneObject* parent = GetUIPopupParent();
    if (!parent) return nullptr;
    auto source = Bundle::FindBuiltIn<Template>(ResourceDefine::msgPanelPath);
    SceneObject* panel = source ? source->Instantiate(&parent->transform) : nullptr;
    auto* message = panel ? Part<Text>(*panel, "msgText") : nullptr;
    auto* sure = panel ? Part<Button>(*panel, "btnPanel/sureBtn") : nullptr;
    auto* cancel = panel ? Part<Button>(*panel, "btnPanel/cancelBtn") : nullptr;
    if (!message || !sure || !cancel) {
        LogHelper::Error("ShowMsgPanel: can not create msg panel!");
        Destroy(panel);
        return nullptr;
    }
    panel->transform.set_localPosition({});
    panel->transform.set_localScale({1, 1, 1});
    panel->transform.set_rotation({});
    message->set_text(text);
    if (auto* frame = RectTransform::Of(&panel->transform)) {    // it grows with a long text, up to the screen's height
        float missing = message->preferredHeight() - message->rectTransform().size().y;
        float room = float(std::max(ScreenFit::ViewportHeight, ScreenFit::DesignHeight)) - frame->size().y;
        if (missing > 0) frame->set_size(frame->size() + Vector2(0, std::min(missing, std::max(room, 0.0f))));
    }
    SetLabel(*sure, okStr);
    SetLabel(*cancel, cancelStr);
    SetClick(*sure, panel, dontDestroy, action);
    SetClick(*cancel, panel, dontDestroy, cancelAction);
    cancel->object().SetActive(bool(cancelAction));
    SetEventSystemInputEnabled(true);    // a change of the scene has switched it off
    if (!IsTyping()) sure->Select();     // Enter presses it
    return panel;
}

SceneObject* CommonHelper::ShowClickableMask(Delegate<void()> action) {
    SceneObject* parent = GetUIPopupParent();
    if (!parent) return nullptr;
    SceneObject* mask = SceneObject::Create("clickableMask", &parent->transform);
    mask->set_layer(parent->layer());
    SetSizeFullScreen(mask->AddComponent<RectTransform>());
    mask->AddComponent<Image>()->set_color({0, 0, 0, 0});
    auto* button = mask->AddComponent<Button>();
    button->set_transition(Selectable::Transition::None);
    button->AddClick(action);
    return mask;
}

Task<> CommonHelper::WaitForConfirm(std::string tips, Delegate<void()> sureFunc) {
    auto isConfirmed = std::make_shared<bool>(false);
    auto confirm = [=] {
        *isConfirmed = true;
        sureFunc();
    };
    for (Ref<SceneObject> panel; !*isConfirmed;) {
        if (co_await IsForNobody(sureFunc)) co_return Destroy(panel);    // the caller no longer exists
        if (!panel) panel = ShowMsgPanel(tips, confirm);    // a change of the scene has destroyed the last one
        co_await (panel ? NextFrame() : RealSeconds(1));
    }
}

Task<> CommonHelper::CountdownConfirm(std::string tips, int32_t seconds, Delegate<void()> sureFunc) {
    auto isConfirmed = std::make_shared<bool>(false);
    auto confirm = [=] {
        *isConfirmed = true;
        sureFunc();
    };
    Ref<SceneObject> panel = ShowMsgPanel(tips, confirm);
    Ref<Text> label = panel ? Part<Text>(*panel, OK_LABEL) : nullptr;
    std::string text = label ? label->text() : "";
    auto count = [&] {
        if (label) label->set_text(Format("{0}({1}S)", text, seconds));
    };
    count();
    for (;;) {
        co_await Seconds(1);
        if (*isConfirmed) co_return;
        if (co_await IsForNobody(sureFunc)) co_return Destroy(panel);    // the caller no longer exists
        --seconds;
        count();
        if (seconds > 0) continue;
        Destroy(panel);
        co_return confirm();
    }
}

void CommonHelper::SetEventSystemInputEnabled(bool enabled) {
    EventSystem* events = EventSystem::current();
    if (!events) return;
    for (InputModule* module : events->inputModules()) module->set_enabled(enabled);
    events->set_enabled(false);    // ends all presses
    events->set_enabled(true);
}

void CommonHelper::SetSameRateScreenBg(RectTransform* rt) {
    RectTransform* background = LoadingBackground();
    if (!rt || !background || rt->size().x <= 0 || rt->size().y <= 0) return;
    Vector2 rate = background->size() / rt->size();
    rt->set_size(rt->size() * std::max(rate.x, rate.y));
    rt->transform().set_localPosition({});
}

void CommonHelper::SetAssemblyLengthAdaptScreen(RectTransform* rt) {
    RectTransform* background = LoadingBackground();
    if (rt && background) rt->set_size({background->size().x, rt->size().y});
}

void CommonHelper::SetSizeFitScreen(RectTransform* rt, bool needHeight) {
    if (!rt) return;
    Vector2 size;
    ScreenFit::GetFullScreenSize(size.x, size.y);
    rt->set_size({size.x, needHeight ? float(ScreenFit::DesignHeight) : rt->size().y});
}

void CommonHelper::SetSizeFullScreen(RectTransform* rt) {
    if (!rt) return;
    Vector2 size;
    ScreenFit::GetFullScreenSize(size.x, size.y);
    rt->set_size(size);
}

}
