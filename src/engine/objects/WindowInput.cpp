#include "engine/objects/WindowInput.h"

#include <SDL.h>

#include <algorithm>

#include "base/Numbers.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/system/Screen.h"

namespace Orvane {

namespace {
    // Characters have their own number, other keys that of their place plus 256. On keyboards of other scripts the keys
    // of letters count as the Latin ones that a US keyboard has in their places, also if they give signs, as in Hebrew.
    KeyCode KeyOf(const SDL_Keysym& key) {
        if (key.sym & SDLK_SCANCODE_MASK) return KeyCode(256 + (key.sym & 511));
        bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
        if (isLetter && (key.sym >= 256 || SDL_GetKeyFromScancode(SDL_SCANCODE_A) >= 256))
            return KeyCode('a' + key.scancode - SDL_SCANCODE_A);
        return KeyCode(key.sym < 256 ? key.sym : 0);
    }

    Vector2 ToPixels(float x, float y) {    // from the window's units and its upper left corner
        int width = 1, height = 1;
        SDL_GetWindowSize(Screen::window(), &width, &height);
        return {x * float(Screen::width()) / float(width), float(Screen::height()) * (1 - y / float(height))};
    }

    int FingerOf(SDL_FingerID id, bool isGone) {    // small numbers, from 0
        static std::vector<SDL_FingerID> known;
        constexpr SDL_FingerID NONE = -1;
        auto place = std::find(known.begin(), known.end(), id);
        if (place == known.end()) place = std::find(known.begin(), known.end(), NONE);
        if (place == known.end()) place = known.insert(place, NONE);
        *place = isGone ? NONE : id;
        return int(place - known.begin());
    }

    constexpr uint32_t MASKS[] = {SDL_BUTTON_LMASK, SDL_BUTTON_RMASK, SDL_BUTTON_MMASK};    // as Input counts them
    uint32_t held = 0;      // the buttons that are down in the game
    uint32_t missed = 0;    // those that were let go while another window had the focus, see FollowButtons

    void SetButton(uint32_t button, bool isDown, int x, int y) {
        held = isDown ? held | button : held & ~button;
        Input::MoveMouse(ToPixels(float(x), float(y)));
        Input::SetMouse(int(std::find(MASKS, std::end(MASKS), button) - MASKS), isDown);
    }

    void ReadButton(const SDL_MouseButtonEvent& event) {
        if (event.which == SDL_TOUCH_MOUSEID) return;    // fingers come on their own
        missed &= ~SDL_BUTTON(event.button);
        SetButton(SDL_BUTTON(event.button), event.state == SDL_PRESSED, event.x, event.y);
    }

    // On X11 nobody tells of a button that is let go after the window has lost the focus. SDL takes it for held from
    // then on, and doesn't tell of its next press either.
    void FollowButtons() {
        if (missed == 0 && (App::isFocused || held == 0)) return;
        int x = 0, y = 0, left = 0, top = 0;
        uint32_t down = SDL_GetGlobalMouseState(&x, &y);
        SDL_GetWindowPosition(Screen::window(), &left, &top);
        uint32_t released = held & ~down, pressed = SDL_GetMouseFocus() ? missed & down & ~held : 0;
        missed |= released;
        for (uint32_t button : MASKS)
            if ((released | pressed) & button) SetButton(button, pressed & button, x - left, y - top);
    }

    void ReadFinger(const SDL_TouchFingerEvent& event) {
        TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                           : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                        : TouchPhase::Moved;
        Vector2 place(event.x * float(Screen::width()), (1 - event.y) * float(Screen::height()));
        Input::SetTouch(FingerOf(event.fingerId, phase == TouchPhase::Ended), phase, place);
    }

    void Read(const SDL_Event& event) {
        switch (event.type) {
            case SDL_QUIT: return App::Quit();
            case SDL_APP_LOWMEMORY: return App::LowMemory();
            case SDL_APP_WILLENTERBACKGROUND: return Frame::Pause(true);
            case SDL_APP_DIDENTERFOREGROUND: return Frame::Pause(false);
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) App::isFocused = true;
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) App::isFocused = false;
                return;
            case SDL_KEYDOWN:
            case SDL_KEYUP: return Input::SetKey(KeyOf(event.key.keysym), event.type == SDL_KEYDOWN);
            case SDL_TEXTINPUT: return Input::Type(event.text.text);
            case SDL_MOUSEMOTION:
                if (event.motion.which != SDL_TOUCH_MOUSEID)
                    Input::MoveMouse(ToPixels(float(event.motion.x), float(event.motion.y)));
                return;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP: return ReadButton(event.button);
            case SDL_MOUSEWHEEL: return Input::TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
            case SDL_FINGERDOWN:
            case SDL_FINGERUP:
            case SDL_FINGERMOTION: return ReadFinger(event.tfinger);
            default: return;
        }
    }

    void ShareClipboard(bool hasNew) {
        static std::string shared;
        if (hasNew) {
            char* text = SDL_GetClipboardText();
            if (text) Device::clipboard = shared = text;
            SDL_free(text);
        }
        if (Device::clipboard == shared) return;
        shared = Device::clipboard;
        SDL_SetClipboardText(shared.c_str());
    }

    bool expectsText = false;    // set anew in each frame
}

void ExpectText() { expectsText = true; }

void ShowTextAt(const Rect& caret) {
    static Rect shown;
    if (!SDL_WasInit(SDL_INIT_VIDEO) || std::exchange(shown, caret) == caret) return;
    int width = 1, height = 1;
    SDL_GetWindowSize(Screen::window(), &width, &height);
    const float x = float(width) / float(Screen::width()), y = float(height) / float(Screen::height());
    SDL_Rect place{Round<int>(x * caret.x), Round<int>(float(height) - y * caret.yMax()), Round<int>(x * caret.width),
                   Round<int>(y * caret.height)};
    SDL_SetTextInputRect(&place);
}

void ReadWindow() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // Before the events are read: what was typed since the last frame is text for a field that was selected in it.
    if (bool isOn = std::exchange(expectsText, false); isOn != bool(SDL_IsTextInputActive()))
        isOn ? SDL_StartTextInput() : SDL_StopTextInput();
    static bool isFirst = true;
    bool hasNewClipboard = std::exchange(isFirst, false);
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // On X11 nobody tells of a text that another program has copied.
        hasNewClipboard |= event.type == SDL_CLIPBOARDUPDATE ||
                           (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        Read(event);
    }
    FollowButtons();
    ShareClipboard(hasNewClipboard);
}

}
