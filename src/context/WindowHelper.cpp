#include "context/WindowHelper.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/Camera.h"
#include "engine/Screen.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    constexpr float WIDE = 1334.0f / 750, HIGH = 750.0f / 1334;

    Vector2 ToUI(const Vector3& point) {
        return {(point.x / float(Screen::width()) - 0.5f) * float(WindowHelper::ViewportWidth),
                (point.y / float(Screen::height()) - 0.5f) * float(WindowHelper::ViewportHeight)};
    }
}

void WindowHelper::InitResolution() {
    Screen::SetResolution(Screen::width(), Screen::height());
    InitSceen();
    LogHelper::Info(Format("InitResolution width = {0} ,height = {1}", Screen::width(), Screen::height()));
}

void WindowHelper::InitSceen() {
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

bool WindowHelper::ResetScreen() {
    if (Screen::width() == mLastScreenWidth && Screen::height() == mLastScreenHeight) return false;
    InitSceen();
    mLastScreenWidth = Screen::width();
    mLastScreenHeight = Screen::height();
    return true;
}

void WindowHelper::GetDesignSize(float& width, float& height) {
    width = DesignWidth;
    height = DesignHeight;
}

void WindowHelper::GetFullScreenSize(float& width, float& height) {
    width = 1334 + 2 * BorderWidth;
    height = 750 + 2 * BorderHeight;
}

void WindowHelper::GetAspectFullScreenSize(float srcWidth, float srcHeight, float& width, float& height) {
    GetFullScreenSize(width, height);
    float source = srcWidth / srcHeight, full = width / height;
    if (source > full) width += (source - full) * 750;
    else height += (1 / source - 1 / full) * 1334;
}

void WindowHelper::ConvertToScreenWindowPos(Vector3& screenPos) {
    float ratio = GlobalContext::sceneManager ? GlobalContext::sceneManager->GetResolutionRatio() : 1;
    if (ratio > 0) screenPos = Vector3(Vector2(screenPos) / ratio, screenPos.z);
}

Vector2 WindowHelper::WorldToUIPos(const Vector3& posW) {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return {};
    Vector3 point = camera->WorldToScreenPoint(posW);
    ConvertToScreenWindowPos(point);
    return ToUI(point);
}

bool WindowHelper::IsInScreen(const Vector3& posW) {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return false;
    Vector3 point = camera->WorldToScreenPoint(posW);
    ConvertToScreenWindowPos(point);
    Vector2 place = ToUI(point);
    return place.x > Left && place.x < Right && place.y > Bottom && place.y < Top && point.z > 0;
}

void WindowHelper::ShowHint(const std::string& str) {
    LogHelper::Info(str);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnShowMsg, ValueList{str});
}

void WindowHelper::ShowError(int32_t id) {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnErrorCode, int64_t(id));
}

}
