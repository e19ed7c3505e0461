#include "core/ScreenFit.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "core/LogHelper.h"
#include "engine/system/Screen.h"

namespace Orvane {

namespace {
    constexpr float WIDE = float(ScreenFit::DesignWidth) / ScreenFit::DesignHeight;
    constexpr float HIGH = float(ScreenFit::DesignHeight) / ScreenFit::DesignWidth;
}

void ScreenFit::InitResolution() {
    Screen::SetResolution(Screen::width(), Screen::height());
    InitScreen();
    LogHelper::Info(Format("InitResolution width = {0} ,height = {1}", Screen::width(), Screen::height()));
}

void ScreenFit::InitScreen() {
    float width = float(Screen::width()), height = float(Screen::height());
    bool isWide = width / height > WIDE;
    BorderWidth = isWide ? (width / height - WIDE) * DesignHeight * 0.5f : 0;
    BorderHeight = isWide ? 0 : (height / width - HIGH) * DesignWidth * 0.5f;
    Right = width / 2 + 200;
    Left = -Right;
    Top = height / 2 + 200;
    Bottom = -Top;
    ViewportWidth = Floor<int32_t>(BorderWidth * 2 + DesignWidth);
    ViewportHeight = Floor<int32_t>(BorderHeight * 2 + DesignHeight);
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
    width = DesignWidth + 2 * BorderWidth;
    height = DesignHeight + 2 * BorderHeight;
}

void ScreenFit::GetAspectFullScreenSize(float srcWidth, float srcHeight, float& width, float& height) {
    GetFullScreenSize(width, height);
    float source = srcWidth / srcHeight, full = width / height;
    if (source > full) width += (source - full) * DesignHeight;
    else height += (1 / source - 1 / full) * DesignWidth;
}

}
