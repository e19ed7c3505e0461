#pragma once
#include "components/BasePath.h"

namespace Orvane {

// Base of paths that follow their target while it moves.
class TargetPath : public BasePath {
public:
    TargetPath(PathType type, Transform& transform, Value data, const Vector3& target)
        : BasePath(type, transform, std::move(data)), mTargetPos(target) {}
    void Start() override;
    bool Loop(const Vector3& targetPos) override;

protected:
    float Advance(float speed, float acceleration);    // distance to fly since the last Loop
    Vector3 mTargetPos;

private:
    float mPreZ = 0;    // distance flown until the last Loop
};

class FollowPath : public TargetPath {    // [speed, acceleration, angleSpeed]: turns to its target while it flies
public:
    using TargetPath::TargetPath;
    bool Loop(const Vector3& targetPos) override;
};

// [speed, acceleration, angleSpeed, stopDistance, limitSpeed]: straight to the entity that picks it up, then it stops.
class LootFollowPath : public TargetPath {
public:
    LootFollowPath(Transform& transform, Value data, const Vector3& target);
    bool Loop(const Vector3& targetPos) override;
};

class TargetBottomPath : public TargetPath {    // stands at once on the ground below its target
public:
    using TargetPath::TargetPath;
    void Start() override;
};

// [[angleSpeed, toTargetCircleSpeed, radius], [oneHitHeight, maxHeight], [upSpeed, downSpeed, stayTime],
// [onGroundAtten]]: circles around its target, rises, and is thrown outwards.
class WhirlwindPath : public TargetPath {
public:
    using TargetPath::TargetPath;
    void Start() override;
    bool Loop(const Vector3& targetPos) override;
    void OnHitGround(const Vector3& hitPoint) override;

private:
    float Part(size_t list, size_t index) const { return NumberOf(Element(pathData(), list), index); }
    float mGroundY = 0;
    float mHitGroundTime = 0;    // seconds since the start; 0: it hasn't hit the ground yet
};

}
