#include "context/WindowHelper.h"

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Screen.h"

namespace Orvane {

namespace {
    Vector2 ToUI(const Vector3& point) {
        return {(point.x / float(Screen::width()) - 0.5f) * float(WindowHelper::ViewportWidth),
                (point.y / float(Screen::height()) - 0.5f) * float(WindowHelper::ViewportHeight)};
    }
}

void WindowHelper::ConvertToScreenWindowPos(Vector3& screenPos) {
    float ratio = SceneHelper::GetResolutionRatio();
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

void WindowHelper::ShowWaitCircle(bool isShown) {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnShowOrHideWaitCircle, ValueList{isShown, ""});
}

}
