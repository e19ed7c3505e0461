#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/widgets/InputField.h"

using namespace Orvane;

// In place of SDL's, which knows only one layout without a display.
static SDL_Keycode characterOfA = SDLK_a;
extern "C" SDL_Keycode SDL_GetKeyFromScancode(SDL_Scancode place) {
    return place == SDL_SCANCODE_A ? characterOfA : SDLK_UNKNOWN;
}

namespace {
// SDL without a display: what happens to the window is put into its queue.
struct WindowInputTest : testing::Test {
    WindowInputTest() {
        setenv("SDL_VIDEODRIVER", "dummy", true);
        EXPECT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
        Input::Attach();
    }
    ~WindowInputTest() override { SDL_QuitSubSystem(SDL_INIT_VIDEO); }

    void Happen(SDL_Event event) {
        SDL_PushEvent(&event);
        Frame::Run(0.02);
    }
    void Focus(bool isFocused) {
        SDL_Event event{SDL_WINDOWEVENT};
        event.window.event = isFocused ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST;
        Happen(event);
        EXPECT_EQ(App::isFocused, isFocused);
    }
};
}

TEST_F(WindowInputTest, KnowsTheKeysOfOtherLayouts) {
    struct {
        SDL_Scancode place;
        SDL_Keycode character;
        KeyCode key;
        SDL_Keycode characterOfA = SDLK_a;
    } cases[] = {
        {SDL_SCANCODE_W, SDLK_w, KeyCode::W},
        {SDL_SCANCODE_W, 0x446, KeyCode::W, 0x444},         // Russian
        {SDL_SCANCODE_W, SDLK_QUOTE, KeyCode::W, 0x5E9},    // Hebrew
        {SDL_SCANCODE_W, SDLK_z, KeyCode::Z, SDLK_q},       // French
        {SDL_SCANCODE_I, 0x131, KeyCode::I},                // Turkish
        {SDL_SCANCODE_UP, SDLK_UP, KeyCode::Up},
    };
    for (auto& c : cases) {
        characterOfA = c.characterOfA;
        SDL_Event event{SDL_KEYDOWN};
        event.key.keysym.scancode = c.place;
        event.key.keysym.sym = c.character;
        Happen(event);
        EXPECT_TRUE(Input::IsKeyHeld(c.key)) << c.character;
        event.type = SDL_KEYUP;
        Happen(event);
        EXPECT_FALSE(Input::IsKeyHeld(c.key)) << c.character;
    }
}

TEST_F(WindowInputTest, TakesTextOnlyWhileAFieldIsTypedInto) {
    auto* system = SceneObject::Create("events")->AddComponent<EventSystem>();
    auto* field = SceneObject::Create("field")->AddComponent<InputField>();
    for (SceneObject* selected : {(SceneObject*)nullptr, &field->object(), (SceneObject*)nullptr}) {
        system->Select(selected);
        Frame::Run(0.02, 3);
        EXPECT_EQ(bool(SDL_IsTextInputActive()), selected != nullptr);
    }
}

TEST_F(WindowInputTest, HearsOfAButtonThatIsLetGoInAnotherWindow) {
    SDL_Event event{SDL_MOUSEBUTTONDOWN};
    event.button.button = SDL_BUTTON_RIGHT;
    event.button.state = SDL_PRESSED;
    Happen(event);
    Frame::Run(0.02);
    EXPECT_TRUE(Input::IsMouseHeld(1));
    Focus(false);
    EXPECT_FALSE(Input::IsMouseHeld(1));
}

TEST_F(WindowInputTest, KnowsWhatOtherProgramsHaveCopied) {
    Focus(false);
    SDL_SetClipboardText("text");
    SDL_FlushEvent(SDL_CLIPBOARDUPDATE);
    Focus(true);
    EXPECT_EQ(Device::clipboard, "text");
}
