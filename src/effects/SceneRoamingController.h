#pragma once
#include "base/Fields.h"
#include "engine/Behaviour.h"
#include "engine/NavAgent.h"

namespace Orvane {

// Walks through a scene without a game: W, A, S and D move the object over the navigation mesh, the right mouse button
// turns the view, the wheel brings it closer. It needs a NavAgent beside it.
class SceneRoamingController : public Behaviour {
public:
    float moveSpeed = 10;    // metres a second
    float rotateSpeed = 1;
    struct CameraParams {
        Vector3 offset{0, 1, 0};                // of the point that the camera looks at
        float yawAngle = 0, pitchAngle = 38;    // degrees
        float viewDistance = 12;                // how far above that point the camera stands, 2 to 100
        float fov = 28;
        FIELDS(CameraParams, offset, yawAngle, pitchAngle, viewDistance, fov)
    };
    CameraParams cameraParams;

    void OnStart() override;
    void OnUpdate() override;
    void OnLateUpdate() override { AdjustCamera(); }
    void OnValidate();    // its values were edited
    void AdjustCamera();
    void CalcTargetPos(Vector3& position, Quaternion& rotation) const;    // of the camera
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
