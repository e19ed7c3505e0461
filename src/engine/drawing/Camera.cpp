#include "engine/drawing/Camera.h"

#include <algorithm>

#include <glm/gtc/matrix_transform.hpp>

#include "base/Numbers.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"

namespace Orvane {

std::vector<Camera*>& Camera::sAll = *new std::vector<Camera*>;

Camera* Camera::main() {
    for (Camera* camera : sAll)
        if (camera->object().tag == "MainCamera") return camera;
    return nullptr;
}

void Camera::OnActiveChanged() {
    Graphics::JoinFrame();
    if (isActive()) sAll.push_back(this);
    else std::erase(sAll, this);
}

Rect Camera::pixelRect() const {
    auto width = float(targetTexture ? targetTexture->width() : Screen::width());
    auto height = float(targetTexture ? targetTexture->height() : Screen::height());
    return {rect.x * width, rect.y * height, rect.width * width, rect.height * height};
}

int Camera::pixelWidth() const { return Floor<int>(pixelRect().width + 0.5f); }
int Camera::pixelHeight() const { return Floor<int>(pixelRect().height + 0.5f); }

float Camera::aspect() const {
    if (mAspect > 0) return mAspect;
    Rect pixels = pixelRect();
    return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::worldToCamera() const {
    if (mWorldToCamera) return *mWorldToCamera;
    return glm::inverse(Trs(transform().position(), transform().rotation(), {1, 1, -1}));
}

Matrix4 Camera::projection() const {
    if (mProjection) return *mProjection;
    float height = orthographicSize, width = height * aspect();
    return orthographic ? glm::orthoRH_NO(-width, width, -height, height, near, far)
                        : glm::perspectiveRH_NO(fieldOfView / DEGREES, aspect(), near, far);
}

Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
    Vector4 inView = worldToCamera() * Vector4(point, 1);
    Vector4 clip = projection() * inView;
    float w = std::abs(clip.w) < 1e-9f ? 1e-9f : clip.w;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, -inView.z};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
    // Through the two ends of the line of sight, which holds for every kind of projection.
    Matrix4 toView = glm::inverse(projection());
    float x = point.x * 2 - 1, y = point.y * 2 - 1;
    Vector4 a = toView * Vector4(x, y, -1, 1), b = toView * Vector4(x, y, 1, 1);
    Vector3 from = Vector3(a) / a.w, to = Vector3(b) / b.w;
    return TransformPoint(glm::inverse(worldToCamera()), Lerp(from, to, (-point.z - from.z) / (to.z - from.z)));
}

Vector3 Camera::WorldToScreenPoint(const Vector3& point) const {
    Vector3 p = WorldToViewportPoint(point);
    Rect pixels = pixelRect();
    return {pixels.x + p.x * pixels.width, pixels.y + p.y * pixels.height, p.z};
}

Vector3 Camera::ToViewport(const Vector3& screenPoint) const {
    Rect pixels = pixelRect();
    return {(screenPoint.x - pixels.x) / pixels.width, (screenPoint.y - pixels.y) / pixels.height, screenPoint.z};
}

Vector3 Camera::ScreenToWorldPoint(const Vector3& point) const { return ViewportToWorldPoint(ToViewport(point)); }
Ray Camera::ScreenPointToRay(const Vector3& point) const { return ViewportPointToRay(ToViewport(point)); }

Ray Camera::ViewportPointToRay(const Vector3& point) const {
    Vector3 from = ViewportToWorldPoint({point.x, point.y, near});
    return {from, Normalized(ViewportToWorldPoint({point.x, point.y, far}) - from)};
}

Ray Camera::PointerToRay(const Vector2& pointer) const {
    Vector2 scale(1);
    if (targetTexture)
        scale = {float(targetTexture->width()) / float(Screen::width()),
                 float(targetTexture->height()) / float(Screen::height())};
    return ScreenPointToRay({pointer * scale, 0});
}

void Camera::AddCommandBuffer(CameraEvent when, const std::shared_ptr<CommandBuffer>& buffer) {
    if (buffer) mBuffers.push_back({when, buffer});
}

void Camera::RemoveCommandBuffer(CameraEvent when, const std::shared_ptr<CommandBuffer>& buffer) {
    std::erase_if(mBuffers, [&](auto& attached) { return attached.when == when && attached.buffer == buffer; });
}

void Camera::RemoveAllCommandBuffers() { mBuffers.clear(); }

void Camera::CopyFrom(const Camera& other) {
    fieldOfView = other.fieldOfView;
    near = other.near;
    far = other.far;
    orthographic = other.orthographic;
    orthographicSize = other.orthographicSize;
    rect = other.rect;
    depth = other.depth;
    clearFlags = other.clearFlags;
    backgroundColor = other.backgroundColor;
    cullingMask = other.cullingMask;
    targetTexture = other.targetTexture;
    depthTexture = other.depthTexture;
    mAspect = other.mAspect;
    mWorldToCamera = other.mWorldToCamera;
    mProjection = other.mProjection;
    transform().set_position(other.transform().position());
    transform().set_rotation(other.transform().rotation());
}

std::array<Plane, 6> FrustumPlanes(const Matrix4& m) {
    std::array<Plane, 6> planes;
    for (int i = 0; i < 6; ++i) {
        float sign = i % 2 ? -1 : 1;
        Vector4 p;
        for (int c = 0; c < 4; ++c) p[c] = m[c][3] + sign * m[c][i / 2];
        float length = std::sqrt(SqrLength(Vector3(p)));
        planes[size_t(i)] = {Vector3(p) / length, p.w / length};
    }
    return planes;
}

bool IsInside(std::span<const Plane> planes, const Bounds& bounds) {
    for (const Plane& plane : planes)
        if (plane.DistanceTo(bounds.center) < -glm::dot(glm::abs(plane.normal), bounds.extents)) return false;
    return true;
}

}
