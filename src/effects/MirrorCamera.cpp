#include "effects/MirrorCamera.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"

namespace Orvane::inline Effect {

namespace {
    // Mirrors the world at the horizontal plane of this height.
    Matrix4 ReflectionMatrix(float height) {
        Matrix4 matrix(1);
        matrix[1][1] = -1;
        matrix[3][1] = 2 * height;
        return matrix;
    }

    // Returns the projection with `plane` as its near plane. The plane is in the camera's coordinates; its normal
    // points into the picture.
    Matrix4 WithNearPlane(Matrix4 projection, const Vector4& plane) {
        auto sign = [](float x) { return x < 0 ? -1.0f : 1.0f; };
        Vector4 corner = glm::inverse(projection) * Vector4(sign(plane.x), sign(plane.y), 1, 1);
        Vector4 row = plane * (2 / glm::dot(plane, corner));
        for (int c = 0; c < 4; ++c) projection[c][2] = row[c] - projection[c][3];
        return projection;
    }
}

const PropertyId MirrorCamera::TEXTURE = "_ReflectionEffectTex";

void MirrorCamera::FitTexture(const Camera& main) {
    int fullWidth = main.targetTexture ? main.targetTexture->width() : Screen::width();
    int fullHeight = main.targetTexture ? main.targetTexture->height() : Screen::height();
    int width = std::max(int(std::floor(mScale * float(fullWidth))), 1);
    int height = std::max(int(std::floor(mScale * float(fullHeight))), 1);
    if (mRenderTexture && mRenderTexture->width() == width && mRenderTexture->height() == height) return;
    mRenderTexture = Make<RenderTexture>(width, height, 16);
    mRenderTexture->name = "ReflectionEffect RT";
}

void MirrorCamera::Render(const Camera& main, const Camera& view, float height, bool isSeen) {
    if (!mReflectionCamera) {
        mReflectionCamera = SceneObject::Create("reflection_camera")->AddComponent<Camera>();
        mReflectionCamera->set_enabled(false);
        mReflectionCamera->CopyFrom(main);
        mReflectionCamera->cullingMask = LayerMask({"Entity", "Ignore Projector", "Reflection"});
        mReflectionCamera->depthTexture = false;
    }
    FitTexture(main);
    Shader::globals.SetTexture(TEXTURE, mRenderTexture);
    sLastFrame = Time::frame();
    if (!isSeen) return;

    Camera& camera = *mReflectionCamera;
    Matrix4 reflection = ReflectionMatrix(height), worldToCamera = view.worldToCamera() * reflection;
    Vector3 normal = Normalized(TransformVector(worldToCamera, UP));
    Vector3 point = TransformPoint(worldToCamera, {0, height, 0});
    camera.set_worldToCamera(worldToCamera);
    camera.set_projection(WithNearPlane(view.projection(), Vector4(normal, -glm::dot(point, normal))));
    camera.targetTexture = mRenderTexture;
    // The drawing uses only the matrices; the position is set for code that asks for it.
    Vector3 angles = ToEuler(view.transform().rotation());
    camera.transform().set_position(TransformPoint(reflection, view.transform().position()));
    camera.transform().set_rotation(FromEuler(0, angles.y, angles.z));

    Graphics::DrawFirst([eye = mReflectionCamera] {
        if (!eye) return;
        Graphics::invertCulling = true;
        eye->Render();
        Graphics::invertCulling = false;
    });
}

bool MirrorCamera::IsUsed() { return sLastFrame == Time::frame(); }

void MirrorCamera::Hide() {
    if (mRenderTexture && Shader::globals.GetTexture(TEXTURE) == mRenderTexture) Shader::globals.Remove(TEXTURE);
}

void MirrorCamera::Clear() {
    Hide();
    if (mReflectionCamera) Destroy(&mReflectionCamera->object());
    mReflectionCamera = {};
    mRenderTexture = {};
}

}
