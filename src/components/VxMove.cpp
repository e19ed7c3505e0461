#include "components/VxMove.h"

#include "components/VxListener.h"
#include "core/MathHelper.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavAgent.h"
#include "engine/physics/NavObstacle.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float MAX_WAY_TO_MESH = 500;
    constexpr float SAME_PLACE = 1e-4f;
}

bool VxMove::HasAgent() const { return mNav && mNav->isActive(); }

void VxMove::OnUpdateComponent() {
    Wake();
    mSoughtAt = NavMesh::version();
    auto ground = NavMesh::Sample(mTransform->position(), MAX_WAY_TO_MESH, 1);
    if (!ground) return;
    mTransform->set_position(*ground);
    mNav = mOriginGameObject->GetOrAddComponent<NavAgent>();
    mNav->angularSpeed = 1000;
    mNav->acceleration = 500;
    mNav->radius = 0.1f;
    mNav->height = 2;
    mNav->baseOffset = 0;
    mNav->updatePosition = mIsKeepMoving;
    mNav->updateRotation = false;
    if (mIsFindingPath) MoveToPoint(mTargetPos, mMoveSpeed);
}

void VxMove::OnReleaseObject() {
    DestroyNow(mNav);
    DestroyNow(mNavObstacle);
    mNav = {};
    mNavObstacle = {};
}

void VxMove::UnInit() {
    OnReleaseObject();
    mMoveSpeed = mPassedTime = 0;
    mEndTime = -1;
    mTargetPos = mKeepMoveDirection = {};
    mFindPathReset = mIsFindingPath = mCheckState = mIsKeepMoving = false;
}

void VxMove::SetSpeed(float speed) {
    mMoveSpeed = speed;
    if (mNav) mNav->speed = speed;
}

void VxMove::MoveToPoint(const Vector3& targetPosi, float speed) {
    Vector3 target = targetPosi;    // a copy: targetPosi may be a member that StopMove clears
    if (mIsKeepMoving) StopMove();
    mMoveSpeed = speed;
    mTargetPos = target;
    mFindPathReset = true;
    Wake();
}

void VxMove::MoveToDir(const Vector3& moveDir, float speed, const Vector3& targetPosi) {
    if (!HasAgent() || !mTransform) return;
    Vector3 target = targetPosi, direction = moveDir;
    StopMove();
    mMoveSpeed = speed;
    mIsKeepMoving = true;
    Wake();
    mKeepMoveDirection = SqrLength(direction) > 1e-10f ? Normalized(direction) : Vector3();
    mNav->set_nextPosition(mTransform->position());    // it may be a step ahead since the last move
    mNav->updatePosition = true;
    if (SqrLength(target) < 1e-10f) return;
    Vector3 way = target - mTransform->position();
    way.y = 0;
    mEndTime = speed > 0 ? std::sqrt(SqrLength(way)) / speed : -1;
}

void VxMove::StopMove() {
    mIsFindingPath = false;
    if (HasAgent() && mNav->isOnMesh()) {
        mNav->ResetPath();
        mNav->updatePosition = mNav->updateRotation = false;
    }
    mFindPathReset = mCheckState = mIsKeepMoving = false;
    mMoveSpeed = mPassedTime = 0;
    mEndTime = -1;
}

void VxMove::Loop() {
    if (!mNav && mOriginGameObject && !mNavObstacle && mSoughtAt != NavMesh::version()) OnUpdateComponent();
    StepToPoint();
    StepAlong();
    if (mNav && !mFindPathReset && !IsMove()) Rest();
}

void VxMove::StepToPoint() {
    if (!mNav || !mTransform) return;
    if (!HasAgent()) {
        if (!mFindPathReset) return;
        mTransform->set_position(mTargetPos);
        mNav->set_nextPosition(mTargetPos);
        mFindPathReset = false;
        return SendEvent(ComEvent::MOVE_POINT_END_EVENT, int64_t(0));
    }
    if (mFindPathReset) {
        if (mNav->isOnMesh()) mNav->ResetPath();
        mFindPathReset = false;
        mIsFindingPath = true;
        mNav->speed = mMoveSpeed;
        mNav->updatePosition = mNav->updateRotation = true;
        if (mNav->isOnMesh()) mNav->SetDestination(mTargetPos);
    }
    if (mCheckState && mNav->isOnMesh()) {
        mNav->set_nextPosition(mTransform->position());
        if (MathHelper::Vector3Equal(mNav->destination(), mTransform->position(), SAME_PLACE)) {
            mCheckState = false;
            SendEvent(ComEvent::MOVE_POINT_END_EVENT, int64_t(0));
        }
    }
    if (mNav && !mNav->pathPending() && mIsFindingPath) mCheckState = true;
}

void VxMove::StepAlong() {
    if (!mIsKeepMoving || !mTransform) return;
    UpdateNextPosition(mTransform->position() + mKeepMoveDirection * (mMoveSpeed * Time::delta()));
    mPassedTime += Time::delta();
    if (mEndTime != -1 && mEndTime <= mPassedTime) SendEvent(ComEvent::MOVE_DIR_END_EVENT, int64_t(0));
}

bool VxMove::CalculatePath(const Vector3& targetPos, std::vector<Vector3>& corners) {
    corners.clear();
    if (!HasAgent() || !NavMesh::FindPath(mTransform->position(), targetPos, NavMesh::ALL_AREAS, mPath)) return false;
    corners = mPath.corners;
    return true;
}

bool VxMove::CanReach(const Vector3& targetPos) {
    if (!HasAgent() || !NavMesh::FindPath(mTransform->position(), targetPos, NavMesh::ALL_AREAS, mPath)) return false;
    if (mPath.status != NavPath::Complete) return false;
    return mPath.corners.empty() || MathHelper::Vector3EqualNoY(mPath.corners.back(), targetPos, 0.1f);
}

void VxMove::UpdateToObstruct(const Vector3& center, const Vector3& size) {
    SetEnable(false);
    if (!mOriginGameObject) return;
    mNavObstacle = mOriginGameObject->GetOrAddComponent<NavObstacle>();
    mNavObstacle->set_center(center);
    mNavObstacle->set_size(size);
    mNavObstacle->set_carves(true);
}

bool VxMove::UpdateNextPosition(const Vector3& pos) {
    if (!HasAgent()) return false;
    mNav->set_nextPosition(pos);
    return true;
}

Vector3 VxMove::GetNextPosition() { return HasAgent() ? mNav->nextPosition() : Vector3(); }
bool VxMove::IsMove() { return mIsFindingPath || mIsKeepMoving; }
void VxMove::SetEnable(bool bEnable) {
    if (mNav && mNav->enabled() != bEnable) mNav->set_enabled(bEnable);
    if (!mNav && bEnable) mSoughtAt = 0;    // it was placed anew, perhaps nearer to the mesh
}

}
