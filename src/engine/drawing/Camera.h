#pragma once
#include <array>
#include <optional>
#include <span>
#include <vector>

#include "engine/drawing/CommandBuffer.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/objects/Component.h"

namespace Orvane {

enum class ClearFlags { Color, Depth, Nothing };    // Color: both
enum class CameraEvent { BeforeOpaque, AfterOpaque, BeforeTransparent, AfterTransparent, AfterEverything };

// Draws what is in front of it. The active ones draw in each frame, in the order of their depth. A disabled one draws
// when Render() is called; its matrices and conversions always work.
class Camera : public Component {
public:
    static Camera* main();    // the first active one that is tagged "MainCamera", or null
    static const std::vector<Camera*>& all() { return sAll; }    // the active ones, in the order of becoming active

    float fieldOfView = 60;    // from top to bottom, in degrees
    float near = 0.3f, far = 1000;
    bool orthographic = false;
    float orthographicSize = 5;    // half the height
    Rect rect{0, 0, 1, 1};         // the part of the target to draw to
    float depth = 0;               // higher ones draw later
    ClearFlags clearFlags = ClearFlags::Color;
    Color backgroundColor{0.192f, 0.302f, 0.475f, 0};
    uint32_t cullingMask = ~0u;            // the layers that it sees
    Asset<RenderTexture> targetTexture;    // none: the screen
    bool depthTexture = false;             // shaders can read the depth of what is opaque as "_CameraDepthTexture"

    Rect pixelRect() const;    // the part of the target in pixels
    int pixelWidth() const;
    int pixelHeight() const;
    float aspect() const;    // width / height of what it draws to, unless it was set
    void set_aspect(float aspect) { mAspect = aspect; }

    // The camera looks along -z; depths go from -1 to 1. Each follows from the above unless it was set.
    Matrix4 worldToCamera() const;
    Matrix4 projection() const;
    void set_worldToCamera(const Matrix4& matrix) { mWorldToCamera = matrix; }
    void set_projection(const Matrix4& matrix) { mProjection = matrix; }
    void ResetWorldToCamera() { mWorldToCamera.reset(); }
    void ResetProjection() { mProjection.reset(); }

    // x, y from the lower left, in pixels of the target or from 0 to 1; z: distance in front, negative behind.
    Vector3 WorldToScreenPoint(const Vector3& point) const;
    Vector3 WorldToViewportPoint(const Vector3& point) const;
    Vector3 ScreenToWorldPoint(const Vector3& point) const;
    Vector3 ViewportToWorldPoint(const Vector3& point) const;
    Ray ScreenPointToRay(const Vector3& point) const;
    Ray ViewportPointToRay(const Vector3& point) const;
    // Through a pixel of the screen, also while the camera draws into a texture that the whole screen shows.
    Ray PointerToRay(const Vector2& pointer) const;

    void AddCommandBuffer(CameraEvent when, const std::shared_ptr<CommandBuffer>& buffer);
    void RemoveCommandBuffer(CameraEvent when, const std::shared_ptr<CommandBuffer>& buffer);
    void RemoveAllCommandBuffers();

    void CopyFrom(const Camera& other);    // settings and place, not the command buffers
    void Render();                         // now, enabled or not; without a texture of its own into the current target
    // Everything with one shader; with a tag, only what has the same value there as the shader.
    void RenderWithShader(const Asset<Shader>& shader, std::string_view tag = {});

    template <class F> static void Fields(F& field) {
        field("fieldOfView", &Camera::fieldOfView);
        field("near", &Camera::near);
        field("far", &Camera::far);
        field("orthographic", &Camera::orthographic);
        field("orthographicSize", &Camera::orthographicSize);
        field("rect", &Camera::rect);
        field("depth", &Camera::depth);
        field("clearFlags", &Camera::clearFlags);
        field("backgroundColor", &Camera::backgroundColor);
        field("cullingMask", &Camera::cullingMask);
        field("depthTexture", &Camera::depthTexture);
    }

protected:
    void OnActiveChanged() override;

private:
    friend class CameraDrawing;
    Vector3 ToViewport(const Vector3& screenPoint) const;
    static std::vector<Camera*>& sAll;
    float mAspect = 0;
    std::optional<Matrix4> mWorldToCamera, mProjection;
    struct Attached {
        CameraEvent when;
        std::shared_ptr<CommandBuffer> buffer;
    };
    Uncopied<std::vector<Attached>> mBuffers;    // only who has attached them can remove them
};

// Left, right, bottom, top, near, far; their normals look inwards.
std::array<Plane, 6> FrustumPlanes(const Matrix4& worldToClip);
inline std::array<Plane, 6> FrustumPlanes(const Camera& camera) {
    return FrustumPlanes(camera.projection() * camera.worldToCamera());
}
bool IsInside(std::span<const Plane> planes, const Bounds& bounds);    // false only when it is wholly outside of one

}
