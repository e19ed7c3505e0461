#include "engine/objects/Input.h"

#include <algorithm>
#include <bitset>
#include <deque>

#include "engine/objects/Frame.h"
#include "engine/objects/WindowInput.h"
#include "engine/system/App.h"

namespace Orvane {

namespace {
    constexpr size_t KEYS = size_t(KeyCode::COUNT), BUTTONS = 3;

    template <size_t N> struct Switches {
        std::bitset<N> held, down, up;
        bool IsFresh(size_t i) const { return down[i] || up[i]; }
        void Set(size_t i, bool isDown) {
            if (held[i] == isDown) return;
            held[i] = isDown;
            (isDown ? down : up)[i] = true;
        }
        void Next() {
            down.reset();
            up.reset();
        }
    };

    struct Happening {
        enum { KEY, TEXT, MOVE, BUTTON, WHEEL, TOUCH } kind;
        int index = 0;    // key, button or finger
        bool isDown = false;
        TouchPhase phase{};
        Vector2 place{};
        std::string text{};
    };

    struct Devices {
        std::deque<Happening> waiting;
        Switches<KEYS> keys;
        Switches<BUTTONS> buttons;
        std::vector<Touch> touches;
        Vector2 mouse, mouseBefore, wheel;
        std::string typed;
        int mouseFinger = -1;
        bool isMouseFinger = false;
    };
    Devices& devices = *new Devices;

    Touch* FindTouch(int fingerId) {
        auto found = std::find_if(devices.touches.begin(), devices.touches.end(),
                                  [&](Touch& t) { return t.fingerId == fingerId; });
        return found == devices.touches.end() ? nullptr : &*found;
    }

    bool IsOver(const Touch& touch) { return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled; }

    // A text field obeys these keys only after it has taken all that was typed in the frame. What is pressed or typed
    // after one of them has to wait for the next frame.
    bool HasEdited() {
        constexpr KeyCode EDITING[] = {KeyCode::Backspace, KeyCode::Delete, KeyCode::Left,   KeyCode::Right,
                                       KeyCode::Home,      KeyCode::End,    KeyCode::Return, KeyCode::KeypadEnter};
        return std::ranges::any_of(EDITING, [](KeyCode key) { return devices.keys.down[size_t(key)]; });
    }

    // False: it has to wait for the next frame, as when its switch has changed in this one already.
    bool Apply(const Happening& now) {
        size_t i = size_t(now.index);
        switch (now.kind) {
            case Happening::KEY:
                if (devices.keys.IsFresh(i) || (now.isDown && HasEdited())) return false;
                devices.keys.Set(i, now.isDown);
                return true;
            case Happening::TEXT:
                if (HasEdited()) return false;
                devices.typed += now.text;
                return true;
            case Happening::MOVE:
                // A button that has changed in this frame did so where the mouse was.
                if (devices.buttons.down.any() || devices.buttons.up.any()) return false;
                devices.mouse = now.place;
                devices.isMouseFinger = false;
                return true;
            case Happening::BUTTON:
                if (devices.buttons.IsFresh(i)) return false;
                devices.buttons.Set(i, now.isDown);
                devices.isMouseFinger = false;
                return true;
            case Happening::WHEEL: devices.wheel += now.place; return true;
            case Happening::TOUCH: break;
        }
        Touch* touch = FindTouch(now.index);
        if (now.phase == TouchPhase::Began) {
            if (touch) return !IsOver(*touch);    // a finger that is down can't come down again
            devices.touches.push_back({now.index, now.phase, now.place, {}});
            return true;
        }
        if (!touch) return true;
        if (touch->phase == TouchPhase::Began || IsOver(*touch)) return false;
        touch->phase = now.phase;
        touch->delta += now.place - touch->position;
        touch->position = now.place;
        return true;
    }

    void Tell(Happening happening) {
        Input::Attach();
        devices.waiting.push_back(std::move(happening));
    }
}

bool Input::IsKeyHeld(KeyCode key) { return key < KeyCode::COUNT && devices.keys.held[size_t(key)]; }
bool Input::IsKeyDown(KeyCode key) { return key < KeyCode::COUNT && devices.keys.down[size_t(key)]; }
bool Input::IsKeyUp(KeyCode key) { return key < KeyCode::COUNT && devices.keys.up[size_t(key)]; }
const std::string& Input::typed() { return devices.typed; }

bool Input::IsMouseHeld(int button) { return size_t(button) < BUTTONS && devices.buttons.held[size_t(button)]; }
bool Input::IsMouseDown(int button) { return size_t(button) < BUTTONS && devices.buttons.down[size_t(button)]; }
bool Input::IsMouseUp(int button) { return size_t(button) < BUTTONS && devices.buttons.up[size_t(button)]; }
const Vector2& Input::mousePosition() { return devices.mouse; }
bool Input::isMouseFinger() { return devices.isMouseFinger; }
const Vector2& Input::wheel() { return devices.wheel; }
const std::vector<Touch>& Input::touches() { return devices.touches; }

float Input::GetAxis(std::string_view name) {
    auto between = [](KeyCode less, KeyCode less2, KeyCode more, KeyCode more2) {
        return float(IsKeyHeld(more) || IsKeyHeld(more2)) - float(IsKeyHeld(less) || IsKeyHeld(less2));
    };
    if (name == "Mouse ScrollWheel") return devices.wheel.y * 0.1f;
    if (name == "Mouse X") return devices.mouse.x - devices.mouseBefore.x;
    if (name == "Mouse Y") return devices.mouse.y - devices.mouseBefore.y;
    if (name == "Horizontal") return between(KeyCode::A, KeyCode::Left, KeyCode::D, KeyCode::Right);
    if (name == "Vertical") return between(KeyCode::S, KeyCode::Down, KeyCode::W, KeyCode::Up);
    return 0;
}

void Input::SetKey(KeyCode key, bool isDown) {
    if (key < KeyCode::COUNT) Tell({.kind = Happening::KEY, .index = int(key), .isDown = isDown});
}
void Input::Type(std::string text) { Tell({.kind = Happening::TEXT, .text = std::move(text)}); }
void Input::MoveMouse(const Vector2& position) { Tell({.kind = Happening::MOVE, .place = position}); }
void Input::SetMouse(int button, bool isDown) {
    if (size_t(button) < BUTTONS) Tell({.kind = Happening::BUTTON, .index = button, .isDown = isDown});
}
void Input::TurnWheel(const Vector2& steps) { Tell({.kind = Happening::WHEEL, .place = steps}); }
void Input::SetTouch(int fingerId, TouchPhase phase, const Vector2& position) {
    Tell({.kind = Happening::TOUCH, .index = fingerId, .phase = phase, .place = position});
}

void Input::Update() {
    ReadWindow();
    devices.keys.Next();
    devices.buttons.Next();
    devices.mouseBefore = devices.mouse;
    devices.wheel = {};
    devices.typed.clear();
    std::erase_if(devices.touches, IsOver);
    for (Touch& touch : devices.touches) {
        touch.phase = TouchPhase::Stationary;
        touch.delta = {};
    }
    while (!devices.waiting.empty() && Apply(devices.waiting.front())) devices.waiting.pop_front();

    if (!App::isMobile() || devices.touches.empty()) return;
    if (!FindTouch(devices.mouseFinger) && devices.touches[0].phase == TouchPhase::Began)
        devices.mouseFinger = devices.touches[0].fingerId;
    if (const Touch* finger = FindTouch(devices.mouseFinger)) {
        devices.mouse = finger->position;
        devices.buttons.Set(0, !IsOver(*finger));
        devices.isMouseFinger = true;
    }
}

void Input::Attach() {
    static bool isAttached = (Frame::Add(Frame::INPUT, Update), true);
    (void)isAttached;
}

}
