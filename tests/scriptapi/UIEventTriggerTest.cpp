#include "scriptapi/UIEventTrigger.h"

#include <gtest/gtest.h>

#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"

using namespace Orvane;

namespace {
struct UIEventTriggerTest : testing::Test {
    EventSystem* system = SceneObject::Create("events")->AddComponent<EventSystem>();
    Canvas* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    UIEventTrigger* trigger = nullptr;
    std::string heard;

    SceneObject* Put(const char* name, Vector2 size, Transform* parent = nullptr) {
        auto* image = SceneObject::Create(name, parent ? parent : &canvas->transform())->AddComponent<Image>();
        image->rectTransform().set_sizeDelta(size);
        image->transform().set_position({300, 300, 0});
        return &image->object();
    }
    void Note(const UIEventTrigger::EventPtr& event, std::string name) {
        event->Add([this, name](Value data) {
            EXPECT_TRUE(data.As<PointerEvent>());
            if (!heard.ends_with(name + " ")) heard += name + " ";
        });
    }
    void NoteAll() {
        Note(trigger->onDown(), "down");
        Note(trigger->onDowning(), "downing");
        Note(trigger->onLongPress(), "long");
        Note(trigger->onUp(), "up");
        Note(trigger->onClick(), "click");
        Note(trigger->onPointEnd(), "end");
        Note(trigger->onBeginDrag(), "begin");
        Note(trigger->onDrag(), "drag");
        Note(trigger->onEndDrag(), "enddrag");
    }
    void Mouse(Vector2 place, bool isDown, int frames = 1) {
        Input::MoveMouse(place);
        Input::SetMouse(0, isDown);
        Frame::Run(0.1, frames);
    }
    std::string Take() { return std::exchange(heard, ""); }
};
}

TEST_F(UIEventTriggerTest, TellsHowAPressGoesOnAndEnds) {
    trigger = UIEventTrigger::Get(Put("widget", {200, 200}));
    EXPECT_EQ(UIEventTrigger::Get(&trigger->object()), trigger);
    NoteAll();
    Mouse({300, 300}, true, 25);
    Mouse({300, 300}, false, 3);
    EXPECT_EQ(Take(), "down downing long downing up click end ");

    Mouse({300, 300}, true, 3);
    Mouse({350, 300}, true, 30);
    Mouse({350, 300}, false, 3);
    EXPECT_EQ(Take(), "down downing begin drag downing up click enddrag end ");

    Mouse({300, 300}, true, 3);
    trigger->object().SetActive(false);
    Mouse({300, 300}, false, 3);
    trigger->object().SetActive(true);
    system->Select(&trigger->object());
    Frame::Run(0.1, 20);
    EXPECT_EQ(Take(), "down downing ");
}

TEST_F(UIEventTriggerTest, APressGoesOnWhileAnotherFingerPresses) {
    trigger = UIEventTrigger::Get(Put("widget", {200, 200}));
    NoteAll();
    Input::SetTouch(0, TouchPhase::Began, {300, 300});
    Frame::Run(0.1, 3);
    EXPECT_EQ(Take(), "down downing ");
    Input::SetTouch(1, TouchPhase::Began, {700, 300});
    Frame::Run(0.1, 3);
    EXPECT_EQ(Take(), "downing ");
    Input::SetTouch(1, TouchPhase::Ended, {700, 300});
    Frame::Run(0.1, 10);
    EXPECT_EQ(Take(), "downing long downing ");
    Input::SetTouch(0, TouchPhase::Ended, {300, 300});
    Frame::Run(0.1, 3);
    EXPECT_EQ(Take(), "up click end ");
}

TEST_F(UIEventTriggerTest, ALongPressGoesByTheTimeOfTheGame) {
    trigger = UIEventTrigger::Get(Put("widget", {200, 200}));
    Note(trigger->onLongPress(), "long");
    Time::scale = 0.5f;
    Mouse({300, 300}, true, 15);
    EXPECT_EQ(Take(), "");
    Mouse({300, 300}, true, 10);
    EXPECT_EQ(Take(), "long ");
}

TEST_F(UIEventTriggerTest, PassesClicksToWhatLiesBehind) {
    auto* below = Put("below", {200, 200})->AddComponent<Button>();
    below->AddClick([this] { heard += "button "; });
    trigger = UIEventTrigger::Get(Put("above", {200, 200}));
    trigger->passClickEvent = true;
    auto click = [&](Vector2 place) {
        Mouse(place, true, 2);
        Mouse(place, false, 2);
        return Take();
    };
    EXPECT_EQ(click({300, 300}), "button ");
    trigger->passClickArea = {0, 0, 100, 100};
    EXPECT_EQ(click({250, 250}), "button ");    // without a listener clicks are passed on everywhere
    Note(trigger->onClick(), "click");
    EXPECT_EQ(click({250, 250}), "click ");
    EXPECT_EQ(click({350, 350}), "click button ");

    // A child without a handler that is drawn behind its widget: the event mustn't come back to the widget for ever.
    trigger->passClickArea = {};
    auto* back = SceneObject::Create("back")->AddComponent<Canvas>();
    back->transform().SetParent(&trigger->transform());
    back->set_overrideSorting(true);
    back->sortingOrder = -1;
    auto* child = Put("child", {200, 200}, &back->transform());
    EXPECT_EQ(click({300, 300}), "click button ");
    child->AddComponent<Button>()->AddClick([this] { heard += "child "; });
    EXPECT_EQ(click({300, 300}), "click button ");
    DestroyNow(&below->object());
    EXPECT_EQ(click({300, 300}), "click child ");
}

TEST_F(UIEventTriggerTest, ScriptsListen) {
    RegisterClassesForScripts();
    trigger = UIEventTrigger::Get(Put("widget", {200, 200}));
    auto script = Make<ScriptState>();
    script->Call([&](lua_State* lua) {
        ScriptValue<UIEventTrigger*>::Push(lua, trigger);
        lua_setglobal(lua, "trigger");
    });
    script->Run(R"(
        trigger.durationThreshold = 0.5
        heard = ''
        trigger.onDown:Add(function(data) heard = heard .. 'down ' .. data.pointerId end)
        trigger.onLongPress:Add(function(data) heard = heard .. ' long' end)
        trigger.onClick = nil
        Orvane.UIEventTrigger.ExecuteBeginDrag(nil, nil)    -- the widget may have gone
    )",
                "test");
    Mouse({300, 300}, true, 10);
    Mouse({300, 300}, false, 2);
    script->Run("assert(heard == 'down -1 long', heard)", "test");
}
