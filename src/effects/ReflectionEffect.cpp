#include "effects/ReflectionEffect.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "platform/PerformManager.h"

namespace Orvane::inline Effect {

namespace {
    constexpr const char* REFLECTOR_TAG = "Reflector";
    constexpr float RFLECTION_PLANE_OFFSET = 0.1f;    // height of the mirror above its object

    Bounds RecalculateBounds(const MeshRenderer& renderer) {
        const Mesh* mesh = renderer.Shape();
        if (!mesh || !mesh->isReadable() || mesh->vertices().empty()) return renderer.bounds();
        const Matrix4& placement = renderer.Placement();
        Vector3 min(std::numeric_limits<float>::max()), max = -min;
        for (const Vector3& vertex : mesh->vertices()) {
            Vector3 point = TransformPoint(placement, vertex);
            min = glm::min(min, point);
            max = glm::max(max, point);
        }
        return Bounds::FromMinMax(min, max);
    }

    bool IsParked(const SceneObject& object) {
        return object.transform.position() == GlobalConstant::InVisiblePosition;
    }
    bool IsReflectionGOValid(const SceneObject* object) { return object && object->activeSelf() && !IsParked(*object); }

    float DistanceTo(const Bounds& bounds, const Vector3& point) {
        return Distance(point, glm::clamp(point, bounds.min(), bounds.max()));
    }

    // Distance of the camera from the reflector or, if less, of the point at which the middle of its picture meets the
    // mirror.
    float GetViewDistToReflector(const Vector3& position, const Bounds& bounds, const Ray& ray) {
        float distance = DistanceTo(bounds, {position.x, bounds.center.y, position.z});
        float t = (bounds.center.y - ray.origin.y) / ray.direction.y;
        if (SqrLength(bounds.extents) == 0 || !(t > 0) || !std::isfinite(t)) return distance;
        Vector3 hit = ray.At(t);
        float fromRay = DistanceTo(bounds, {hit.x, bounds.center.y, hit.z});
        return fromRay > 0 ? std::min(fromRay, distance) : distance;
    }
}

void ReflectionEffect::Init() {
    GetAllReflectorMeshRenderers();
    CheckReflectionGO();
    if (std::exchange(isRegEvent, true)) return;
    GlobalContext::eventDispatcher->Register(VxEventType::OnSceneChunkGOLoaded,
                                             Bind<&ReflectionEffect::OnSceneChunkGOLoaded>(this));
}

void ReflectionEffect::Uninit() {
    Clear();
    if (isRegEvent && GlobalContext::eventDispatcher)
        GlobalContext::eventDispatcher->UnRegister(VxEventType::OnSceneChunkGOLoaded,
                                                   Bind<&ReflectionEffect::OnSceneChunkGOLoaded>(this));
}

void ReflectionEffect::OnLateLoop() {
    std::erase_if(mReflectors, [](const Reflector& reflector) { return !reflector.renderer; });
    CheckParked();
    UpdateAutoEnable();
    RenderReflectionTex();
}

void ReflectionEffect::EnableRlectionTex(bool enable) {
    if (enable) CheckReflectionGO();
    mEnabled = enable && mReflectionGO;
    if (!mEnabled) Clear();
}

void ReflectionEffect::Clear() {
    mMirror.Clear();
    mEnabled = false;
    mReflectors.clear();
    mReflectionGO = {};
}

// The reflectors.

void ReflectionEffect::OnSceneChunkGOLoaded(ValueList args) {
    auto* object = args.empty() ? nullptr : args[0].As<SceneObject>();
    if (!object || object->tag != REFLECTOR_TAG) return;
    ProcessReflectorGO(*object);
    CheckReflectionGO();
}

void ReflectionEffect::GetAllReflectorMeshRenderers() {
    mReflectors.clear();
    for (SceneObject* object : SceneObject::FindAllWithTag(REFLECTOR_TAG)) ProcessReflectorGO(*object);
}

void ReflectionEffect::ProcessReflectorGO(SceneObject& object) {
    auto* renderer = object.GetComponent<MeshRenderer>();
    if (!renderer) return;
    for (const Reflector& known : mReflectors)
        if (known.renderer.get() == renderer) return;
    mReflectors.push_back({renderer, false, RecalculateBounds(*renderer), IsParked(object)});
}

void ReflectionEffect::CheckParked() {
    for (Reflector& reflector : mReflectors) {
        if (!reflector.isParked || IsParked(reflector.renderer->object())) continue;
        reflector.isParked = false;
        reflector.bounds = RecalculateBounds(*reflector.renderer);
        CheckReflectionGO();
    }
}

void ReflectionEffect::CheckReflectionGO() {
    if (IsReflectionGOValid(mReflectionGO.get())) return;
    mReflectionGO = {};
    if (mReflectors.empty()) {
        SceneObject* found = SceneObject::FindWithTag(REFLECTOR_TAG);
        if (found) ProcessReflectorGO(*found);
        if (IsReflectionGOValid(found)) mReflectionGO = found;
        return;
    }
    for (const Reflector& reflector : mReflectors)    // the last valid one is taken
        if (reflector.renderer && IsReflectionGOValid(&reflector.renderer->object()))
            mReflectionGO = &reflector.renderer->object();
}

// The cameras.

Camera* ReflectionEffect::CheckMainCamera() {
    if (mMainCamera) return mMainCamera.get();
    Camera* found = GlobalContext::mainCamera();
    if (!found) found = Camera::main();
    for (size_t i = 0; !found && i < Camera::all().size(); ++i)
        if (Camera::all()[i]->object().layer() != Layer("UI")) found = Camera::all()[i];
    mMainCamera = found;
    return found;
}

Camera* ReflectionEffect::ViewCamera() {
    Camera* view = GlobalContext::viewCamera();
    return view ? view : mMainCamera.get();
}

// Called in each frame.

void ReflectionEffect::UpdateAutoEnable() {
    if (GlobalContext::performManager && GlobalContext::performManager->GetQuality() == PerformManager::LOW) {
        mEnabled = false;
        return;
    }
    Camera* view = ViewCamera();
    if (!mReflectionGO || !view || mReflectors.empty()) return;
    Vector3 position = view->transform().position();
    Ray ray = view->ViewportPointToRay({0.5f, 0.5f, 0});
    mEnabled = false;
    for (Reflector& reflector : mReflectors) {
        float distance = GetViewDistToReflector(position, reflector.bounds, ray);
        reflector.isNear = GlobalConstant::isForceCalReflectionDis ||
                           (reflector.isNear ? distance < AUTO_DISABLE_DIST : distance <= AUTO_ENABLE_DIST);
        if (reflector.isNear) {
            mEnabled = true;
            return;
        }
    }
}

void ReflectionEffect::RenderReflectionTex() {
    if (!mEnabled) {
        mMirror.Hide();
        // A ReflectionTexDrawer that was switched off leaves its image there.
        if (!MirrorCamera::IsUsed()) Shader::globals.Remove(MirrorCamera::TEXTURE);
        return;
    }
    CheckReflectionGO();
    if (!mReflectionGO) return;
    Camera* main = CheckMainCamera();
    Camera* view = ViewCamera();
    if (!main || !view) return;
    std::array<Plane, 6> picture = FrustumPlanes(*view);
    auto isSeen = [&](const Reflector& reflector) { return IsInside(picture, reflector.renderer->bounds()); };
    float height = mReflectionGO->transform.position().y + RFLECTION_PLANE_OFFSET;
    mMirror.Render(*main, *view, height, mReflectors.empty() || std::ranges::any_of(mReflectors, isSeen));
}

}
