#pragma once
#include <vector>

#include "base/Vector.h"
#include "components/VxComponent.h"
#include "engine/NavMesh.h"

namespace Orvane {

class NavAgent;
class NavObstacle;

// Moves an entity over the navigation mesh: to a point, where its agent finds the way, or along a direction.
class VxMove : public VxComponent {
public:
    VxMove() : VxComponent("move") {}

    virtual void SetSpeed(float speed);                                  // units a second
    virtual void MoveToPoint(const Vector3& targetPosi, float speed);    // begins at the next loop
    virtual void MoveToDir(const Vector3& moveDir, float speed, const Vector3& targetPosi);    // zero target: no end
    virtual void StopMove();
    virtual bool CalculatePath(const Vector3& targetPos, std::vector<Vector3>& corners);    // false: no way
    virtual bool CanReach(const Vector3& targetPos);
    virtual void UpdateToObstruct(const Vector3& center, const Vector3& size);    // a box that others walk around
    virtual bool UpdateNextPosition(const Vector3& pos);    // false: there is no agent that takes it
    virtual Vector3 GetNextPosition();
    virtual bool IsMove();
    virtual void SetEnable(bool bEnable);

    void UnInit() override;
    void Loop() override;

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override;

private:
    bool HasAgent() const;    // an active and enabled one
    void StepToPoint();
    void StepAlong();

    Ref<NavAgent> mNav;    // null: the object is too far from the mesh
    Ref<NavObstacle> mNavObstacle;
    NavPath mPath;
    float mMoveSpeed = 0;
    Vector3 mTargetPos;
    bool mFindPathReset = false;    // a move to a point begins at the next loop
    bool mIsFindingPath = false;    // ... is under way
    bool mCheckState = false;       // ... has its way: the arrival is looked for
    bool mIsKeepMoving = false;     // a move along a direction is under way
    Vector3 mKeepMoveDirection;     // of length 1, or zero
    float mPassedTime = 0;          // seconds since it began
    float mEndTime = -1;            // seconds; -1: it has no end
};

}
