#pragma once
#include "base/Fields.h"
#include "engine/objects/Behaviour.h"
#include "engine/physics/NavAgent.h"

namespace Orvane {

// For looking at a scene without the game: W, A, S and D move the object over the navigation mesh, the right mouse
// button turns the view, and the wheel changes its distance. The object needs a NavAgent.
class SceneRoamingController : public Behaviour {
public:
    float moveSpeed = 10;    // world units a second
    float rotateSpeed = 1;
    struct CameraParams {
        Vector3 offset{0, 1, 0};                // offset of the point that the camera looks at
        float yawAngle = 0, pitchAngle = 38;    // degrees
        float viewDistance = 12;                // distance of the camera from that point, 2 to 100
        float fov = 28;
        FIELDS(CameraParams, offset, yawAngle, pitchAngle, viewDistance, fov)
    };
    CameraParams cameraParams;

    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override { AdjustCamera(); }
    void OnValidate();    // called after an editor has changed the values
    void AdjustCamera();
    void CalcTargetPos(Vector3& position, Quaternion& rotation) const;    // position and rotation of the camera
    void UpdateCamera(const Vector3& position, bool updateRot, const Quaternion& rotation);

    FIELDS(SceneRoamingController, moveSpeed, rotateSpeed, cameraParams)

private:
    void Walk();
    void Look();
    Ref<Transform> mCameraTransform;
    Ref<NavAgent> mNavMeshAgent;
    Vector2 mLastMousePos;
    bool mLastIsApplicationFocused = false;
};

}
