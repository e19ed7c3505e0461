#include "scriptapi/WidgetScript.h"

#include <gtest/gtest.h>

#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"

using namespace Orvane;

// A script with a button that reacts to a click and a key.
TEST(WidgetScript, MakesAButtonThatHearsClicksAndKeys) {
    RegisterClassesForScripts();
    SceneObject::Create("events")->AddComponent<EventSystem>();
    SceneObject::Create("canvas")->AddComponent<Canvas>();
    auto state = Make<ScriptState>();
    state->Run(R"(
        local canvas = Orvane.SceneObject.Find('canvas')
        local button = Orvane.SceneObject.Create('button', canvas.transform):AddComponent(Orvane.Image)
        local rect = button.rectTransform
        rect.anchorMin, rect.anchorMax, rect.pivot = Orvane.Vector2(0, 0), Orvane.Vector2(0, 0), Orvane.Vector2(0, 0)
        rect.anchoredPosition, rect.sizeDelta = Orvane.Vector2(100, 50), Orvane.Vector2(200, 80)
        button.color, button.type = Orvane.Color(1, 0.5, 0), Orvane.ImageType.Filled
        assert(rect.rect.width == 200 and button.color.g == 0.5 and button.type == Orvane.ImageType.Filled)
        clicks, place = 0, nil
        Orvane.UIEventTrigger.Get(button.object).onClick:Add(function(event)
            clicks = clicks + 1
            place = rect:ScreenPointToLocal(event.position, event.pressCamera)
        end)
    )",
               "test");
    Frame::Run();
    Input::MoveMouse({130, 60});
    for (bool isDown : {true, false}) {
        Input::SetMouse(0, isDown);
        Frame::Run(0.1, 2);
    }
    Input::SetKey(KeyCode::Space, true);
    Frame::Run();
    state->Run(R"(
        assert(clicks == 1 and math.abs(place.x - 30) < 0.01 and math.abs(place.y - 10) < 0.01)
        assert(Orvane.Input.IsKeyDown(Orvane.KeyCode.Space) and not Orvane.Input.IsKeyHeld(Orvane.KeyCode.A))
    )",
               "test");
    state->Dispose();
}
