#pragma once
#include <vector>

#include "base/Vector.h"
#include "components/VxComponent.h"
#include "engine/physics/NavMesh.h"

namespace Orvane {

class NavAgent;
class NavObstacle;

// Moves an entity over the navigation mesh: to a point, on a way that its agent finds, or along a direction.
class VxMove : public VxComponent {
public:
    VxMove() : VxComponent("move") {}

    virtual void SetSpeed(float speed);                                  // world units a second
    virtual void MoveToPoint(const Vector3& targetPosi, float speed);    // the entity starts in the next Loop
    // A target of zero: it walks until StopMove.
    virtual void MoveToDir(const Vector3& moveDir, float speed, const Vector3& targetPosi);
    virtual void StopMove();
    virtual bool CalculatePath(const Vector3& targetPos, std::vector<Vector3>& corners);    // false if there is no way
    virtual bool CanReach(const Vector3& targetPos);
    // Makes the entity an obstacle of this size that others walk around.
    virtual void UpdateToObstruct(const Vector3& center, const Vector3& size);
    virtual bool UpdateNextPosition(const Vector3& pos);    // false if there is no agent
    virtual Vector3 GetNextPosition();
    virtual bool IsMove();
    virtual void SetEnable(bool bEnable);
    bool HasAgent() const;    // it can walk: the agent exists, and is active and enabled

    void UnInit() override;
    void Loop() override;

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override;

private:
    void StepToPoint();
    void StepAlong();

    Ref<NavAgent> mNav;    // null: the object is too far from the navigation mesh
    Ref<NavObstacle> mNavObstacle;
    uint32_t mSoughtAt = 0;    // version of the mesh when it was too far away
    NavPath mPath;
    float mMoveSpeed = 0;
    Vector3 mTargetPos;
    bool mFindPathReset = false;    // a move to a point begins in the next Loop
    bool mIsFindingPath = false;    // a move to a point is in progress
    bool mCheckState = false;       // its way is known: each Loop looks whether it has arrived
    bool mIsKeepMoving = false;     // a move along a direction is in progress
    Vector3 mKeepMoveDirection;     // of length 1, or zero
    float mPassedTime = 0;          // seconds since that move began
    float mEndTime = -1;            // seconds after which that move ends; -1: never
};

}
