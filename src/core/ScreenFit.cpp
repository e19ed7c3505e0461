#include "core/ScreenFit.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "core/LogHelper.h"
#include "engine/system/Screen.h"

namespace Orvane {

namespace {
    constexpr float WIDE = 1334.0f / 750, HIGH = 750.0f / 1334;
}

void ScreenFit::InitResolution() {
    Screen::SetResolution(Screen::width(), Screen::height());
    InitScreen();
    LogHelper::Info(Format("InitResolution width = {0} ,height = {1}", Screen::width(), Screen::height()));
}

void ScreenFit::InitScreen() {
    float width = float(Screen::width()), height = float(Screen::height());
    bool isWide = width / height > WIDE;
    BorderWidth = isWide ? (width / height - WIDE) * 750 * 0.5f : 0;
    BorderHeight = isWide ? 0 : (height / width - HIGH) * 1334 * 0.5f;
    Right = width / 2 + 200;
    Left = -Right;
    Top = height / 2 + 200;
    Bottom = -Top;
    ViewportWidth = Floor<int32_t>(BorderWidth * 2 + 1334);
    ViewportHeight = Floor<int32_t>(BorderHeight * 2 + 750);
}

bool ScreenFit::ResetScreen() {
    if (Screen::width() == mLastScreenWidth && Screen::height() == mLastScreenHeight) return false;
    InitScreen();
    mLastScreenWidth = Screen::width();
    mLastScreenHeight = Screen::height();
    return true;
}

void ScreenFit::GetDesignSize(float& width, float& height) {
    width = DesignWidth;
    height = DesignHeight;
}

void ScreenFit::GetFullScreenSize(float& width, float& height) {
    width = 1334 + 2 * BorderWidth;
    height = 750 + 2 * BorderHeight;
}

void ScreenFit::GetAspectFullScreenSize(float srcWidth, float srcHeight, float& width, float& height) {
    GetFullScreenSize(width, height);
    float source = srcWidth / srcHeight, full = width / height;
    if (source > full) width += (source - full) * 750;
    else height += (1 / source - 1 / full) * 1334;
}

}
