#include "components/BasePath.h"

#include <cmath>

#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/JsonHelper.h"
#include "core/LogHelper.h"
#include "core/VxSingleton.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/NavAgent.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    Value ValueOf(const Vector3& point) { return std::make_shared<Vector3>(point); }
}

BasePath::BasePath(PathType type, Transform& transform, Value data)
    : mTransform(&transform),
      mPathType(type),
      mPathData(std::move(data)),
      mNavMeshAgent(transform.object().GetComponent<NavAgent>()) {}

const Value& BasePath::Element(const Value& list, size_t index) {
    static const Value none;
    return list.IsList() && index < list.list().size() ? list.list()[index] : none;
}
float BasePath::NumberOf(const Value& list, size_t index) { return JsonHelper::ConvertToFloat(Element(list, index)); }

float BasePath::intervalTime() const { return float(Time::now() - mStartTime); }

void BasePath::Start() {
    mStatus = PathStatus::Play;
    mPrePos = {};
    mLift = 0;
    mStartPos = mTransform ? mTransform->position() : Vector3();
    mStartTime = Time::now();
}

void BasePath::Stop() {
    if (mStatus == PathStatus::Destroy) return;
    mStatus = PathStatus::Destroy;
    onStop({});
}

void BasePath::Pause() {
    if (mStatus != PathStatus::Play) return;
    mStatus = PathStatus::Pause;
    mPauseStartTime = Time::now();
}

void BasePath::UnPause() {
    if (mStatus != PathStatus::Pause) return;
    mStatus = PathStatus::Play;
    double pause = Time::now() - mPauseStartTime;
    mStartTime += pause;
    if (mLastLoopTime != 0) mLastLoopTime += pause;
}

void BasePath::SetTransform(Transform* transform) {
    mTransform = transform;
    mNavMeshAgent = transform ? transform->object().GetComponent<NavAgent>() : nullptr;
    transform ? UnPause() : Pause();
}

bool BasePath::Loop(const Vector3&) {
    if (!mTransform || mStatus != PathStatus::Play) return false;
    mDeltaTime = mLastLoopTime == 0 ? Time::delta() : float(Time::now() - mLastLoopTime);
    mLastLoopTime = Time::now();
    return true;
}

Vector3 BasePath::SamplePosition(float) {
    std::string name = FullNameOf(typeid(*this));
    LogHelper::Warning(Format("{0}not support SamplePosition(float time)", name.substr(name.rfind('.') + 1)));
    return mTransform ? mTransform->position() : Vector3();
}

void BasePath::SetBlockEnable(bool isEnable, Collider* collider) {
    mIsBlock = isEnable;
    mCheckBlockCollider = collider;
}

void BasePath::SetLimitToMesh(bool x, bool y, bool z, bool isYLimitToMeshUp) {
    mIsXLimitToMesh = x;
    mIsYLimitToMesh = y;
    mIsZLimitToMesh = z;
    mIsYLimitToMeshUp = isYLimitToMeshUp;
}

Vector3 BasePath::GetNavPos(const Vector3& expected) const {
    if (!mNavMeshAgent || !mNavMeshAgent->isActive()) return CommonHelper::GetGroundPosition(expected, 10);
    mNavMeshAgent->set_nextPosition(expected);
    return mNavMeshAgent->nextPosition();
}

void BasePath::CheckHitWallOrGround(const Vector3& expected, const Vector3& nav, const Vector3& previous) {
    bool isAbove = std::abs(expected.x - nav.x) < 0.01f && std::abs(expected.z - nav.z) < 0.01f;
    if (!isAbove && !mIsHitWall) OnHitWall({nav.x, expected.y, nav.z});
    if (mIsHitGround || !(isAbove || (mIsXLimitToMesh && mIsZLimitToMesh))) return;
    if (expected.y < nav.y - 0.2f && expected.y < previous.y) OnHitGround(nav);
}

void BasePath::OnHitWall(const Vector3& hitPoint) {
    mIsHitWall = true;
    onHitWall({ValueOf(hitPoint)});
}
void BasePath::OnHitGround(const Vector3& hitPoint) {
    mIsHitGround = true;
    onHitGround({ValueOf(hitPoint)});
}
void BasePath::TellHighest() {
    if (mIsPassHightestPoint || !onAtHighest) return;
    mIsPassHightestPoint = true;
    onAtHighest({});
}

void BasePath::SetPosOffset(Vector3 offset) {
    if (!IsFinite(offset)) offset = {};
    if (!isIgnoreFace) offset = mTransform->TransformDirection(offset);
    Vector3 previous = mTransform->position() - Vector3(0, mLift, 0), expected = previous + offset;
    float length = std::sqrt(SqrLength(offset));
    if (Vector3 fixed; mIsBlock && mCheckBlockCollider && length > 0 &&
                       CommonHelper::IsRaycastOtherCollider(*mCheckBlockCollider, offset / length, length, fixed, true))
        expected = fixed;

    Vector3 placed = expected;
    if (mIsXLimitToMesh || mIsYLimitToMesh || mIsZLimitToMesh || mIsYLimitToMeshUp || onHitGround || onHitWall) {
        Vector3 nav = GetNavPos(expected);
        CheckHitWallOrGround(expected, nav, previous);    // may change the limits, or end the path
        if (!mTransform) return;
        if (mIsXLimitToMesh) placed.x = nav.x;
        if (mIsZLimitToMesh) placed.z = nav.z;
        if (mIsYLimitToMeshUp ? expected.y < nav.y : mIsYLimitToMesh) placed.y = nav.y;
    }
    mLift = mIsYLimitToMeshUp ? placed.y - expected.y : 0;
    mTransform->set_position(placed);
}

void BasePath::StepTo(const Vector3& sample) {
    Vector3 offset = sample - std::exchange(mPrePos, sample);
    SetPosOffset(offset);
}

}
