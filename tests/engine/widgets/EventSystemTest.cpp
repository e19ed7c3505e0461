#include <gtest/gtest.h>

#include <random>

#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/RectMask2D.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/ScrollRect.h"
#include "engine/widgets/Scrollbar.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"

using namespace Orvane;

namespace {
// Notes down all that it hears.
struct Listener : Behaviour, PointerHandler {
    static inline std::string heard;
    bool Hears(PointerKind) const override { return true; }
    void OnPointerEnter(PointerEvent&) override { heard += "enter "; }
    void OnPointerExit(PointerEvent&) override { heard += "exit "; }
    void OnPointerDown(PointerEvent&) override { heard += "down "; }
    void OnPointerUp(PointerEvent&) override { heard += "up "; }
    void OnPointerClick(PointerEvent& event) override { heard += event.dragging ? "dragclick " : "click "; }
    void OnBeginDrag(PointerEvent&) override { heard += "begin "; }
    void OnDrag(PointerEvent&) override { heard += "drag "; }
    void OnEndDrag(PointerEvent&) override { heard += "end "; }
    void OnDrop(PointerEvent&) override { heard += "drop "; }
    void OnScroll(PointerEvent& event) override { heard += event.scrollDelta.y > 0 ? "scrollup " : "scroll "; }
    void OnUpdateSelected(PointerEvent&) override { heard += "."; }
    void OnSelect(PointerEvent&) override { heard += "select "; }
    void OnDeselect(PointerEvent&) override { heard += "deselect "; }
};
std::string Take() { return std::exchange(Listener::heard, ""); }

class EventSystemTest : public testing::Test {
protected:
    EventSystem* system = SceneObject::Create("events")->AddComponent<EventSystem>();
    Canvas* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();

    // Its middle lies at the screen's point.
    template <class T> T* Put(const char* name, Vector2 at, Vector2 size, Transform* parent = nullptr) {
        auto* image = SceneObject::Create(name, parent ? parent : &canvas->transform())->AddComponent<Image>();
        image->rectTransform().set_sizeDelta(size);
        image->transform().set_position({at, 0});
        return image->object().GetOrAddComponent<T>();
    }
    void MoveTo(Vector2 place) {
        Input::MoveMouse(place);
        Frame::Run(0.02);
    }
    void Click(Vector2 place) {
        Input::MoveMouse(place);
        Input::SetMouse(0, true);
        Input::SetMouse(0, false);
        Frame::Run(0.02, 3);
    }
};
}

TEST_F(EventSystemTest, TellsAWidgetWhatThePointerDoes) {
    auto* below = Put<Listener>("below", {300, 300}, {200, 200});
    Put<Image>("child", {300, 300}, {50, 50}, &below->transform());    // hears nothing: all goes up to its parent
    MoveTo({300, 300});
    EXPECT_EQ(Take(), "enter ");
    Input::SetMouse(0, true);
    Frame::Run(0.02);
    EXPECT_EQ(Take(), "select down ");
    MoveTo({303, 300});    // too short for a drag
    EXPECT_EQ(Take(), ".");
    MoveTo({330, 300});
    MoveTo({600, 300});
    EXPECT_EQ(Take(), ".begin drag .exit drag ");
    Input::SetMouse(0, false);
    Frame::Run(0.02);
    EXPECT_EQ(Take(), ".up end ");
    Input::TurnWheel({0, 1});
    MoveTo({300, 300});
    EXPECT_EQ(Take(), ".enter scrollup ");
    Click({10, 10});
    EXPECT_EQ(Take(), ".exit deselect ");
}

TEST_F(EventSystemTest, MeetsTheFrontmostWidget) {
    auto* back = Put<Listener>("back", {300, 300}, {200, 200});
    auto* front = Put<Image>("front", {300, 300}, {100, 100});
    auto hits = system->RaycastAll({300, 300});
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].object.get(), &front->object());
    EXPECT_EQ(hits[1].object.get(), &back->object());

    Click({300, 300});
    EXPECT_EQ(Take(), "");
    struct {
        const char* change;
        std::function<void()> apply, undo;
    } cases[] = {
        {"no target", [&] { front->raycastTarget = false; }, [&] { front->raycastTarget = true; }},
        {"let through by its group", [&] { front->object().AddComponent<CanvasGroup>()->blocksRaycasts = false; },
         [&] { DestroyNow(front->object().GetComponent<CanvasGroup>()); }},
        {"inactive", [&] { front->object().SetActive(false); }, [&] { front->object().SetActive(true); }},
        {"an upper canvas",
         [&] {
             auto* upper = SceneObject::Create("upper")->AddComponent<Canvas>();
             upper->sortingOrder = 1;
             back->transform().SetParent(&upper->transform());
         },
         [] {}}};
    for (auto& c : cases) {
        c.apply();
        Click({300, 300});
        EXPECT_NE(Take().find("click "), std::string::npos) << c.change;
        c.undo();
    }
}

TEST_F(EventSystemTest, APointerLeavesWhatWasAroundALostWidget) {
    Put<Listener>("panel", {300, 300}, {200, 200});
    for (bool isMoved : {false, true}) {
        auto* label = Put<Image>("label", {300, 300}, {50, 50}, &SceneObject::Find("panel")->transform);
        MoveTo({300, 300});
        EXPECT_EQ(Take(), "enter ");
        if (isMoved) label->transform().SetParent(nullptr);
        else DestroyNow(&label->object());
        MoveTo({310, 300});
        EXPECT_EQ(Take(), "");
        MoveTo({600, 300});
        EXPECT_EQ(Take(), "exit ");
    }
}

TEST_F(EventSystemTest, ARestingPointerMeetsWhatComesBelowIt) {
    Put<Listener>("back", {300, 300}, {200, 200});
    auto* front = Put<Image>("front", {300, 300}, {100, 100});
    auto* loose = SceneObject::Create("loose")->AddComponent<Image>();    // on no canvas
    SceneObject* plain = SceneObject::Create("plain", &canvas->transform());
    MoveTo({300, 300});
    EXPECT_EQ(Take(), "");
    struct {
        const char* change;
        std::function<void()> apply;
        const char* met;
    } cases[] = {
        {"another order", [&] { front->transform().SetSiblingIndex(0); }, "back"},
        {"the same again", [&] { front->transform().SetSiblingIndex(1); }, "front"},
        {"moved away",
         [&] {
             front->transform().set_position({900, 300, 0});
         },
         "back"},
        {"moved back by its anchor",
         [&] {
             front->rectTransform().set_anchoredPosition({-367, -75});
         },
         "front"},
        {"onto the canvas",
         [&] {
             loose->transform().SetParent(&plain->transform);
             loose->transform().set_position({300, 300, 0});
         },
         "loose"},
        {"its parent hidden", [&] { plain->SetActive(false); }, "front"},
        {"its parent shown", [&] { plain->SetActive(true); }, "loose"},
        {"destroyed", [&] { Destroy(plain); }, "front"},
        {"without its rectangle",
         [&] {
             front->rectTransform().set_enabled(false);    // changes nothing
             Frame::Run(0.02);
             DestroyNow(&front->rectTransform());
         },
         "back"},
    };
    for (auto& c : cases) {
        c.apply();
        Frame::Run(0.02);
        SceneObject* met = system->GetPointer(-1).hit.object.get();
        EXPECT_EQ(met ? met->name : "nothing", c.met) << c.change;
    }
}

TEST_F(EventSystemTest, MeetsWhatHasReplacedAnotherOnTheSameObject) {
    auto* view = Put<Mask>("view", {300, 300}, {100, 100});
    auto* old = Put<Image>("picture", {300, 300}, {300, 300}, &view->transform());
    Frame::Run(0.02);
    SceneObject& object = old->object();
    Destroy(old);
    Destroy(view);
    view->object().AddComponent<Mask>();
    object.AddComponent<Text>();
    Frame::Run(0.02, 2);
    auto hits = system->RaycastAll({300, 300});
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].object.get(), &object);
    EXPECT_TRUE(system->RaycastAll({400, 300}).empty());    // outside of the mask
}

TEST_F(EventSystemTest, MeetsWhatLiesThereAfterManyChanges) {
    std::mt19937 random(1);
    auto pick = [&](unsigned count) { return random() % count; };
    std::vector<Ref<SceneObject>> widgets;
    auto meet = [&] {
        std::vector<std::pair<SceneObject*, float>> met;    // with how far to the right its middle lies
        for (auto& hit : system->RaycastAll({300, 300}))
            met.emplace_back(hit.object.get(), hit.object->transform.position().x);
        return met;
    };
    auto toggle = [](SceneObject& at, auto* component) {
        component = at.GetOrAddComponent<std::remove_pointer_t<decltype(component)>>();
        component->set_enabled(!component->enabled());
    };
    for (int step = 0; step < 2000; ++step) {
        std::erase_if(widgets, [](auto& widget) { return !widget; });
        if (widgets.size() < 12) {
            Transform& parent = widgets.empty() ? canvas->transform() : widgets[pick(widgets.size())]->transform;
            widgets.push_back(&Put<Image>("widget", {250 + pick(100), 300}, {150, 150}, &parent)->object());
        }
        SceneObject &at = *widgets[pick(widgets.size())], &other = *widgets[pick(widgets.size())];
        auto& rect = *at.GetComponent<RectTransform>();
        switch (pick(13)) {
            case 0: at.transform.SetParent(&other.transform, pick(2)); break;
            case 1: at.transform.SetParent(&canvas->transform()); break;
            case 2: at.transform.SetSiblingIndex(pick(3)); break;
            case 3: at.SetActive(!at.activeSelf()); break;
            case 4: pick(2) ? Destroy(&at) : DestroyNow(&at); break;
            case 5: at.transform.set_position({250 + pick(100), 300, 0}); break;
            case 6: rect.set_sizeDelta(Vector2(100 + pick(100))); break;
            case 7: rect.set_anchorMax(Vector2(0.5f + float(pick(2)) / 2)); break;
            case 8: toggle(at, at.GetComponent<Image>()); break;
            case 9: toggle(at, at.GetComponent<CanvasGroup>()); break;
            case 10: toggle(at, at.GetComponent<Mask>()); break;
            case 11: toggle(at, at.GetComponent<RectMask2D>()); break;
            default: at.GetOrAddComponent<Canvas>()->set_overrideSorting(pick(2));
        }
        if (pick(10) == 0) Frame::Run(0.02);
        auto met = meet();
        RectTransform::WidgetsChanged();    // all canvases gather their widgets anew
        ASSERT_EQ(met, meet()) << step;
    }
}

TEST_F(EventSystemTest, AClickMayDestroyItsPanelAndGoesOn) {
    auto* panel = Put<Image>("panel", {300, 300}, {200, 200});
    auto* button = Put<Button>("button", {300, 300}, {100, 40}, &panel->transform());
    std::string done;
    for (bool isAtOnce : {false, true}) {
        Ref<SceneObject> copy = Clone(panel->object(), &canvas->transform());
        copy->GetComponentInChildren<Button>()->AddClick(
            [&done, copy, isAtOnce, text = std::string("a text too long to be kept in place")] {
                isAtOnce ? DestroyNow(copy) : Destroy(copy);
                done += text;
            });
        copy->GetComponentInChildren<Button>()->AddClick([&done] { done += "!"; });
        Click({300, 300});
        EXPECT_EQ(std::exchange(done, ""), "a text too long to be kept in place!");
        EXPECT_FALSE(copy);
    }
    button->AddClick([&done] { done += "click"; });
    button->AddClick([] { throw std::runtime_error("thrown on purpose"); });
    button->set_interactable(false);
    Click({300, 300});
    EXPECT_EQ(done, "");
    button->set_interactable(true);
    Click({300, 300});
    EXPECT_EQ(done, "click");
    button->RemoveAllClicks();
    Click({300, 300});
    EXPECT_EQ(done, "click");
}

TEST_F(EventSystemTest, SwitchingItOffEndsThePress) {
    Put<Listener>("widget", {300, 300}, {200, 200});
    MoveTo({300, 300});
    Input::SetMouse(0, true);
    Frame::Run(0.02);
    Take();
    system->set_enabled(false);
    EXPECT_EQ(Take(), "up exit ");
    EXPECT_EQ(EventSystem::current(), nullptr);
    Input::SetMouse(0, false);
    Frame::Run(0.02);
    system->set_enabled(true);
    for (InputModule* module : system->inputModules()) module->set_enabled(false);
    Click({300, 300});
    EXPECT_EQ(Take(), "");
    for (InputModule* module : system->inputModules()) module->set_enabled(true);
    Click({300, 300});
    EXPECT_NE(Take().find("click"), std::string::npos);
}

TEST_F(EventSystemTest, FingersPressOnTheirOwn) {
    App::platform = Platform::Android;
    Put<Listener>("left", {200, 300}, {100, 100});
    auto* slider = Put<Slider>("slider", {600, 300}, {200, 20});
    Input::SetTouch(0, TouchPhase::Began, {200, 300});
    Input::SetTouch(1, TouchPhase::Began, {550, 300});
    Frame::Run(0.02);
    EXPECT_EQ(Take(), "enter select down deselect ");
    EXPECT_FLOAT_EQ(slider->value(), 0.25f);
    EXPECT_TRUE(Input::IsMouseDown(0));
    EXPECT_EQ(Input::mousePosition(), Vector2(200, 300));
    EXPECT_TRUE(system->IsPointerOverObject());
    Input::SetTouch(1, TouchPhase::Moved, {680, 340});
    Input::SetTouch(0, TouchPhase::Ended, {200, 300});
    Frame::Run(0.02);
    EXPECT_FLOAT_EQ(slider->value(), 0.9f);
    EXPECT_EQ(Take(), "up click exit ");
    EXPECT_TRUE(system->IsPointerOverObject() && system->IsPointerOverObject(0));
    EXPECT_FALSE(system->IsPointerOverObject(1));
    Frame::Run(0.02);
    EXPECT_FALSE(Input::IsMouseHeld(0));    // the second finger doesn't become the mouse
    EXPECT_EQ(Input::touches().size(), 1u);
    Take();
    Click({200, 300});    // phones may have a mouse, too
    EXPECT_NE(Take().find("click"), std::string::npos);
}

TEST_F(EventSystemTest, OfTwoFingersTheLastOneScrolls) {
    auto* scroll = Put<ScrollRect>("view", {300, 300}, {200, 200});
    scroll->movement = ScrollMovement::Unrestricted;
    scroll->inertia = false;
    auto* content = Put<Image>("content", {300, 300}, {200, 600}, &scroll->transform());
    scroll->content = &content->rectTransform();
    struct {
        int finger;
        TouchPhase phase;
        float y, expected;
    } cases[] = {{0, TouchPhase::Began, 300, 0},  {0, TouchPhase::Moved, 320, 20}, {1, TouchPhase::Began, 250, 20},
                 {1, TouchPhase::Moved, 280, 50}, {0, TouchPhase::Moved, 390, 50}, {1, TouchPhase::Ended, 280, 50},
                 {0, TouchPhase::Moved, 380, 40}, {0, TouchPhase::Ended, 380, 40}};
    for (auto& c : cases) {
        Input::SetTouch(c.finger, c.phase, {300, c.y});
        Frame::Run(0.02);
        EXPECT_FLOAT_EQ(scroll->content->anchoredPosition().y, c.expected) << c.finger << " " << c.y;
    }
}

TEST_F(EventSystemTest, ASliderWithinAButtonPressesNothing) {
    auto* button = Put<Button>("button", {300, 300}, {300, 100});
    auto* slider = Put<Slider>("slider", {300, 300}, {200, 20}, &button->transform());
    int clicks = 0;
    button->AddClick([&] { ++clicks; });
    MoveTo({250, 300});
    Input::SetMouse(0, true);
    Frame::Run(0.02);
    MoveTo({350, 300});
    Input::SetMouse(0, false);
    Frame::Run(0.02);
    EXPECT_FLOAT_EQ(slider->value(), 0.75f);
    EXPECT_EQ(clicks, 0);
}

TEST_F(EventSystemTest, ACameraShowsWidgetsAndMeetsThem) {
    auto* eye = SceneObject::Create("eye", &canvas->transform())->AddComponent<Camera>();
    eye->orthographic = true;
    eye->transform().set_localPosition({0, 0, -10});
    canvas->renderMode = RenderMode::Camera;
    canvas->worldCamera = eye;
    canvas->Fit();
    Put<Listener>("inside", {767, 425}, {40, 40}, &eye->transform());
    Click({667 + 100, 375 + 50});
    EXPECT_NE(Take().find("click"), std::string::npos);
    Click({667 + 130, 375 + 50});
    EXPECT_EQ(Take().find("click"), std::string::npos);
}

TEST_F(EventSystemTest, AFieldTakesWhatIsTyped) {
    auto* field = Put<InputField>("field", {300, 300}, {200, 30});
    auto* text = SceneObject::Create("text", &field->transform())->AddComponent<Text>();
    text->rectTransform().Stretch();
    field->characterLimit = 6;
    std::string ended;
    field->onEndEdit.Add([&](std::string result) { ended = result; });
    Input::Type("lost");
    Frame::Run(0.02);
    Click({300, 300});
    Input::Type("größer!!");
    Input::SetKey(KeyCode::Left, true);
    Frame::Run(0.02);
    Input::SetKey(KeyCode::Backspace, true);
    Input::SetKey(KeyCode::Backspace, false);
    Frame::Run(0.02, 3);
    EXPECT_EQ(field->text(), "größr");
    EXPECT_EQ(text->text(), "größr");
    field->set_content(InputContent::Password);
    Input::SetKey(KeyCode::Backspace, true);
    Input::Type("x");    // an input method sends no key for it
    Frame::Run(0.02, 2);
    EXPECT_EQ(text->text(), "*****");
    Click({10, 10});
    EXPECT_EQ(ended, "gröxr");
}

TEST_F(EventSystemTest, AFieldShowsTheTextAroundItsCaret) {
    auto* field = Put<InputField>("field", {300, 300}, {200, 30});
    auto* text = SceneObject::Create("text", &field->transform())->AddComponent<Text>();
    text->rectTransform().Stretch();
    Click({300, 300});
    std::string expected;
    size_t caret = 0;
    std::mt19937 random(1);
    auto press = [&](KeyCode key) {
        Input::SetKey(key, true);
        Input::SetKey(key, false);
    };
    for (int step = 0; step < 600; ++step) {
        switch (random() % (step / 100 % 2 ? 8 : 14)) {    // by turns it grows and shrinks
            case 0: press(KeyCode::Left), caret -= caret > 0; break;
            case 1: press(KeyCode::Right), caret += caret < expected.size(); break;
            case 2: press(KeyCode::Home), caret = 0; break;
            case 3: press(KeyCode::End), caret = expected.size(); break;
            case 4: press(KeyCode::Delete), expected.erase(caret, 1); break;
            case 5:
            case 6:
            case 7:
                press(KeyCode::Backspace);
                if (caret > 0) expected.erase(--caret, 1);
                break;
            default: {
                std::string typed(1 + random() % 3, char('a' + random() % 26));
                Input::Type(typed);
                expected.insert(caret, typed);
                caret += typed.size();
            }
        }
        Frame::Run(0.02, 2);
        ASSERT_EQ(field->text(), expected) << step;
        ASSERT_NE(expected.find(text->text()), std::string::npos) << step;
        // Nothing is left out for which there is room.
        if (text->text() != expected) ASSERT_GT(text->preferredWidth(), 160) << step << " " << text->text();
    }
}

TEST_F(EventSystemTest, AFieldShowsAsMuchOfALongTextAsItHasRoomFor) {
    auto* field = Put<InputField>("field", {300, 300}, {200, 30});
    auto* text = SceneObject::Create("text", &field->transform())->AddComponent<Text>();
    text->rectTransform().Stretch();
    Click({300, 300});
    Device::clipboard = std::string(30000, 'x');
    Input::SetKey(KeyCode::LeftControl, true);
    Input::SetKey(KeyCode::V, true);
    Frame::Run(0.02);
    EXPECT_EQ(field->text(), Device::clipboard);
    size_t before = text->text().size();
    auto shownAfter = [&](float width, int fontSize) {
        RectTransform::Of(&field->transform())->set_sizeDelta({width, 30});
        text->set_fontSize(fontSize);
        Frame::Run(0.02);
        return text->text().size();
    };
    EXPECT_NEAR(shownAfter(400, 14), 2 * before, 2);
    EXPECT_NEAR(shownAfter(400, 28), before, 2);
    EXPECT_NEAR(shownAfter(200, 14), before, 1);
}

TEST_F(EventSystemTest, AFieldTellsOnceThatTypingHasEnded) {
    auto* field = Put<InputField>("field", {300, 300}, {200, 30});
    SceneObject::Create("text", &field->transform())->AddComponent<Text>();
    field->set_content(InputContent::Integer);
    std::string ended;
    field->onEndEdit.Add([&](std::string result) { ended += result + " "; });
    auto press = [&](KeyCode key) {
        Input::SetKey(key, true);
        Frame::Run(0.02);
        Input::SetKey(key, false);
        Frame::Run(0.02);
    };
    Click({300, 300});
    Input::Type("-3");
    press(KeyCode::Home);
    Input::Type("5");    // nothing stands before the sign
    press(KeyCode::Return);
    Click({10, 10});
    EXPECT_EQ(ended, "-3 ");
    Click({300, 300});
    press(KeyCode::Return);
    Input::Type("4");
    Frame::Run(0.02);
    Click({10, 10});
    EXPECT_EQ(ended, "-3 -3 -34 ");
}

TEST_F(EventSystemTest, NeitherHiddenWidgetsNorClonesAreSelected) {
    auto* field = Put<InputField>("field", {300, 300}, {200, 30});
    SceneObject::Create("text", &field->transform())->AddComponent<Text>();
    Click({300, 300});
    auto* copy = Clone(field->object(), &canvas->transform())->GetComponent<InputField>();
    auto caretOf = [](InputField* of) { return of->transform().Find("text/caret")->object().activeSelf(); };
    EXPECT_TRUE(field->isFocused() && caretOf(field));
    EXPECT_FALSE(copy->isFocused() || caretOf(copy));
    copy->Select();
    EXPECT_TRUE(copy->isFocused() && caretOf(copy));
    EXPECT_FALSE(field->isFocused() || caretOf(field));
    copy->set_enabled(false);
    EXPECT_FALSE(copy->isFocused() || caretOf(copy));
    copy->set_enabled(true);
    EXPECT_TRUE(copy->isFocused() && caretOf(copy));
    copy->object().SetActive(false);
    EXPECT_EQ(system->selected(), nullptr);
    copy->Select();    // before it is shown
    copy->object().SetActive(true);
    EXPECT_TRUE(copy->isFocused() && caretOf(copy));
}

TEST_F(EventSystemTest, OneToggleOfAGroupIsOn) {
    auto* group = canvas->object().AddComponent<ToggleGroup>();
    Toggle* toggles[2] = {Put<Toggle>("a", {200, 300}, {50, 50}), Put<Toggle>("b", {300, 300}, {50, 50})};
    for (Toggle* toggle : toggles) toggle->set_group(group);
    Click({200, 300});
    Click({300, 300});
    Click({300, 300});
    EXPECT_FALSE(toggles[0]->isOn());
    EXPECT_TRUE(toggles[1]->isOn());
}

TEST_F(EventSystemTest, AScrollViewFollowsDragsTheWheelAndItsBar) {
    auto* scroll = Put<ScrollRect>("view", {300, 300}, {200, 200});
    auto* button = Put<Button>("content", {300, 300}, {200, 600}, &scroll->transform());
    auto* bar = Put<Scrollbar>("bar", {450, 300}, {20, 200});
    auto* handle = Put<Image>("handle", {450, 300}, {0, 0}, &bar->transform());
    int clicks = 0, changes = 0;
    button->AddClick([&] { ++clicks; });
    scroll->onValueChanged.Add([&](Vector2) { ++changes; });
    bar->set_handleRect(&handle->rectTransform());
    bar->set_direction(SliderDirection::BottomToTop);
    scroll->content = RectTransform::Of(&button->transform());
    scroll->verticalScrollbar = bar;
    scroll->set_verticalNormalizedPosition(1);
    Frame::Run(0.02);
    EXPECT_NEAR(bar->size(), 1 / 3.0f, 1e-4);
    EXPECT_EQ(bar->value(), 1);
    for (float height : {800.0f, 600.0f}) {    // it grows and shrinks while its upper end is seen
        scroll->content->set_sizeDelta({200, height});
        scroll->set_verticalNormalizedPosition(1);
        Frame::Run(0.02);
        EXPECT_NEAR(bar->size(), 200 / height, 1e-4);
    }
    changes = 0;

    MoveTo({300, 300});
    Input::SetMouse(0, true);
    Frame::Run(0.02);
    MoveTo({300, 350});
    MoveTo({390, 400});    // only upwards: it can't go aside
    EXPECT_NEAR(scroll->normalizedPosition().y, 0.75, 1e-4);
    EXPECT_NEAR(bar->value(), 0.75, 1e-4);
    MoveTo({300, 2000});    // over its end
    EXPECT_LT(scroll->normalizedPosition().y, -0.1);
    EXPECT_GT(scroll->normalizedPosition().y, -0.5);
    auto* copy = Clone(scroll->object(), &canvas->transform())->GetComponent<ScrollRect>();    // which nobody holds
    copy->verticalScrollbar = {};
    Frame::Run(0.02, 100);
    EXPECT_NEAR(copy->normalizedPosition().y, 0, 1e-3);
    EXPECT_LT(scroll->normalizedPosition().y, -0.1);
    DestroyNow(&copy->object());
    Input::SetMouse(0, false);
    Frame::Run(0.02, 100);
    EXPECT_NEAR(scroll->normalizedPosition().y, 0, 1e-3);
    EXPECT_EQ(clicks, 0);
    EXPECT_GT(changes, 3);

    MoveTo({300, 300});
    Input::TurnWheel({0, 2});
    Frame::Run(0.02);
    EXPECT_NEAR(scroll->normalizedPosition().y, 0.3, 1e-3);
    Click({450, 399});
    EXPECT_NEAR(scroll->normalizedPosition().y, 1, 1e-3);

    scroll->movement = ScrollMovement::Clamped;
    MoveTo({300, 300});
    Input::SetMouse(0, true);
    Frame::Run(0.02);
    MoveTo({300, 200});
    EXPECT_NEAR(scroll->normalizedPosition().y, 1, 1e-3);
    MoveTo({300, 260});
    MoveTo({300, 320});
    float before = scroll->normalizedPosition().y;
    Input::SetMouse(0, false);
    Frame::Run(0.02, 10);    // it goes on by itself
    EXPECT_LT(scroll->normalizedPosition().y, before - 0.02);
}
