#pragma once
#include "entities/BasePath.h"

namespace Orvane {

// A path that heeds where its target is now.
class TargetPath : public BasePath {
public:
    TargetPath(PathType type, Transform& transform, Value data, const Vector3& target)
        : BasePath(type, transform, std::move(data)), mTargetPos(target) {}
    void Start() override;
    bool Loop(const Vector3& targetPos) override;

protected:
    float Advance(float speed, float acceleration);    // the way since the last Loop
    Vector3 mTargetPos;

private:
    float mPreZ = 0;    // the way until the last Loop
};

class FollowPath : public TargetPath {    // [speed, acceleration, angleSpeed]: turns to its target while it flies
public:
    using TargetPath::TargetPath;
    bool Loop(const Vector3& targetPos) override;
};

// [speed, acceleration, angleSpeed, stopDistance, limitSpeed]: straight to who picks it up, then it stops.
class LootFollowPath : public TargetPath {
public:
    LootFollowPath(Transform& transform, Value data, const Vector3& target);
    bool Loop(const Vector3& targetPos) override;
};

class TargetBottomPath : public TargetPath {    // at once onto the ground below its target
public:
    using TargetPath::TargetPath;
    void Start() override;
};

// [[angleSpeed, toTargetCircleSpeed, radius], [oneHitHeight, maxHeight], [upSpeed, downSpeed, stayTime], [onGroundAtten]]:
// gathers around its target, rises, and is thrown out.
class WhirlwindPath : public TargetPath {
public:
    using TargetPath::TargetPath;
    void Start() override;
    bool Loop(const Vector3& targetPos) override;
    void OnHitGround(const Vector3& hitPoint) override;

private:
    float Part(size_t list, size_t index) const { return NumberOf(Element(pathData(), list), index); }
    float mGroundY = 0;
    float mHitGroundTime = 0;    // seconds since the start; 0: not yet
};

}
