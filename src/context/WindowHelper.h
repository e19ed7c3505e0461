#pragma once
#include <cstdint>
#include <string>

#include "base/Vector.h"
#include "core/ScreenFit.h"

namespace Orvane {

// Where things of the world are in the interface, and messages for the player.
class WindowHelper : public ScreenFit {
public:
    // Interface coordinates have their origin in the middle of the screen. Without a main camera the result is (0, 0),
    // and nothing is on the screen.
    static Vector2 WorldToUIPos(const Vector3& posW);
    static void WorldToUIPos(const Vector3& posW, Vector2& posUI, bool isNoScreen) {
        (void)isNoScreen;
        posUI = WorldToUIPos(posW);
    }
    static void ConvertToScreenWindowPos(Vector3& screenPos);    // from the picture of the scene, which may be smaller
    static bool IsInScreen(const Vector3& posW);

    static void ShowHint(const std::string& str);
    static void ShowError(int32_t id);    // a message code
    static void ShowWaitCircle(bool isShown);
};

}
