#include "core/PositionTween.h"

namespace Orvane {

void PointTween::Clear() {
    BaseTween::Clear();
    onChange = {};
    onFinish = {};
}

void PositionTween::SetParam(const Vector3& from, const Vector3& to, float time, EaseType easeType) {
    mFrom = from;
    mTo = to;
    mTime = time;
    mEaseType = easeType;
    mIsDropTween = false;
}

void PositionTween::SetDropTweenParam(float height) {
    if (mTime == 0 || height == 0) return;
    mIsDropTween = true;
    float fall = std::sqrt(std::max(0.0f, 1 - (mTo.y - mFrom.y) / height));
    mStartVel = 2 * height / mTime * (1 + fall);
    mGravity = -mStartVel * mStartVel / (2 * height);
}

void PositionTween::Step() {
    if (FinishAfter(mTime)) return onChange(mTo);
    Vector3 position = TweenUtil::EaseValue(mEaseType, mFrom, mTo, Factor(mTime));
    float t = mProgressTime;
    if (mIsDropTween) position.y = mFrom.y + mStartVel * t + 0.5f * mGravity * t * t;
    onChange(position);
}

void JumpTween::SetParam(const Vector3& from, const Vector3& to, float time, JumpTweenType t, float dropGrav) {
    mFrom = from;
    mTo = to;
    Vector3 way = to - from;
    if (t == JumpTweenType::Up) {
        mTime = time;
        mGVec = {0, -9.8f, 0};
        mSpeedVec = {way.x / time, 9.8f * time + way.y / time, way.z / time};
    } else {
        mTime = std::sqrt(2 * way.y / dropGrav);
        mGVec = {-way.x / (mTime * mTime), dropGrav / 2, 0};
        mSpeedVec = {2 * way.x / mTime, 0, way.z / mTime};
    }
}

void JumpTween::Step() {
    if (!(mTime > 0 && std::isfinite(mTime))) {
        mFinished = true;
        return onChange(mTo);
    }
    float t = mProgressTime;
    if (!FinishAfter(mTime)) onChange(mFrom + t * (mGVec * t + mSpeedVec));
}

}
