#include "effects/SceneRoamingController.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float TURN = -0.1f, ZOOM = -0.2f;    // degrees for each pixel, world units for each step of the wheel
    constexpr float NEAREST = 2, FARTHEST = 100;
}

void SceneRoamingController::OnStart() {
    if (Camera* camera = Camera::main()) mCameraTransform = &camera->transform();
    mNavMeshAgent = object().GetComponent<NavAgent>();
    OnValidate();
    if (mNavMeshAgent) mNavMeshAgent->updatePosition = true, mNavMeshAgent->updateRotation = false;
}

void SceneRoamingController::OnValidate() {
    if (mNavMeshAgent) mNavMeshAgent->speed = moveSpeed;
}

void SceneRoamingController::OnUpdate() {
    Walk();
    Look();
}

void SceneRoamingController::Walk() {
    if (!mNavMeshAgent || !mCameraTransform) return;
    auto held = [](KeyCode key) { return Input::IsKeyHeld(key); };
    bool w = held(KeyCode::W), a = held(KeyCode::A), s = held(KeyCode::S), d = held(KeyCode::D);
    if (!w && !a && !s && !d) return mNavMeshAgent->Stop();
    Vector3 way(float(d) - float(a), 0, float(w) - float(s));
    if (way == Vector3()) return;    // opposite keys are pressed
    way = Normalized(AngleAxis(mCameraTransform->eulerAngles().y, UP) * way);
    transform().set_forward(way);
    mNavMeshAgent->ResetPath();
    mNavMeshAgent->set_nextPosition(transform().position() + way * (moveSpeed * Time::delta()));
}

void SceneRoamingController::Look() {
    float way = mLastIsApplicationFocused ? Input::mousePosition().x - mLastMousePos.x : 0;
    mLastMousePos = Input::mousePosition();
    if (Input::IsMouseHeld(1))
        cameraParams.yawAngle = std::fmod(cameraParams.yawAngle + way * rotateSpeed * TURN, 360.0f);
    cameraParams.viewDistance = std::clamp(cameraParams.viewDistance + Input::wheel().y * ZOOM, NEAREST, FARTHEST);
    mLastIsApplicationFocused = App::isFocused;
}

void SceneRoamingController::AdjustCamera() {
    Vector3 position;
    Quaternion rotation;
    CalcTargetPos(position, rotation);
    UpdateCamera(position, true, rotation);
    if (Camera* camera = Camera::main()) camera->fieldOfView = cameraParams.fov;
}

void SceneRoamingController::CalcTargetPos(Vector3& position, Quaternion& rotation) const {
    const Vector3 right = transform().right(), &offset = cameraParams.offset;
    Vector3 point = transform().position() + right * offset.x + UP * offset.y + glm::cross(right, UP) * offset.z;
    float behind = cameraParams.viewDistance * std::tan((90 - cameraParams.pitchAngle) / DEGREES);
    float yaw = (cameraParams.yawAngle - 90) / DEGREES;
    position = point + Vector3(behind * std::cos(yaw), cameraParams.viewDistance, behind * std::sin(yaw));
    rotation = LookRotation(point - position);
}

void SceneRoamingController::UpdateCamera(const Vector3& position, bool updateRot, const Quaternion& rotation) {
    if (!mCameraTransform) return;
    mCameraTransform->set_position(position);
    if (updateRot) mCameraTransform->set_rotation(rotation);
}

}
