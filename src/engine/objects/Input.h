#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Enum.h"
#include "base/Vector.h"

namespace Orvane {

// Printable keys have the number of their character, the others one of their own.
enum class KeyCode : uint16_t {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,
    Space = 32,
    Digit0 = 48,
    Digit1,
    Digit2,
    Digit3,
    Digit4,
    Digit5,
    Digit6,
    Digit7,
    Digit8,
    Digit9,
    A = 97,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Delete = 127,
    F1 = 314,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    Insert = 329,
    Home,
    PageUp,
    End = 333,
    PageDown,
    Right,
    Left,
    Down,
    Up,
    KeypadEnter = 344,
    LeftControl = 480,
    LeftShift,
    LeftAlt,
    LeftMeta,
    RightControl,
    RightShift,
    RightAlt,
    RightMeta,
    COUNT = 768
};
template <> inline constexpr int ENUM_RANGE<KeyCode> = 488;

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vector2 position;
    Vector2 delta;    // since the frame before
};

// Keys, mouse and fingers as they are in this frame. Positions are screen pixels from the lower left.
class Input {
public:
    static bool IsKeyHeld(KeyCode key);
    static bool IsKeyDown(KeyCode key);    // went down in this frame
    static bool IsKeyUp(KeyCode key);
    static const std::string& typed();    // text that was typed in this frame; "" unless somebody calls ExpectText()

    static bool IsMouseHeld(int button);    // 0 left, 1 right, 2 middle
    static bool IsMouseDown(int button);
    static bool IsMouseUp(int button);
    static const Vector2& mousePosition();
    // The mouse was last moved by a finger: on a phone the first finger is the mouse, too.
    static bool isMouseFinger();
    static const Vector2& wheel();    // y above 0: away from the user
    // "Mouse ScrollWheel", "Mouse X", "Mouse Y", "Horizontal", "Vertical"; 0 for any other name.
    static float GetAxis(std::string_view name);

    static const std::vector<Touch>& touches();

    // What happens, told by the window, a test or a script. It shows in the next frame; of two changes of the same key,
    // button or finger the second waits one frame more, so that no click is too short to be seen. So do keys and text
    // that follow a key like Backspace, which fields obey after all text of the frame.
    static void SetKey(KeyCode key, bool isDown);
    static void Type(std::string text);
    static void MoveMouse(const Vector2& position);
    static void SetMouse(int button, bool isDown);
    static void TurnWheel(const Vector2& steps);
    static void SetTouch(int fingerId, TouchPhase phase, const Vector2& position);

    static void Update();    // called by the frame before all who read
    static void Attach();    // to the frame; may be called again
};

}
