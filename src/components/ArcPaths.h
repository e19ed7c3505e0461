#pragma once
#include "components/BasePath.h"

namespace Orvane {

// Paths whose position is a formula of time. The comment at each class lists its parameters in the order of the JSON
// array.

class LinearPath : public BasePath {    // [xv0, zv0, xa, za, duration]: speeds and accelerations; duration 0: no end
public:
    using BasePath::BasePath;
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;
};

class CurvePath : public BasePath {    // [speed, acceleration, cycle, range]: flies forward and swings to both sides
public:
    using BasePath::BasePath;
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;
};

// [vector, gravity, isInitFromSpeed]. The vector is the speed at the start, or, if isInitFromSpeed is false, the
// distance (x, z) and the height (y) of the arc.
class ParabolaPath : public BasePath {
public:
    ParabolaPath(PathType type, Transform& transform, Value data);
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;

    float GetXZSpeed() const;
    float GetXSpeed() const { return mSpeed.x; }
    float GetZSpeed() const { return mSpeed.z; }
    float GetYSpeed() const { return mSpeed.y - mGrav * intervalTime(); }    // the current vertical speed
    float GetG() const { return mGrav; }

protected:
    void Aim(const Vector3& moveData);    // sets mSpeed so that the arc has this distance and height
    float mGrav = 0;
    Vector3 mSpeed;    // speed at the start
};

// [height, gravity]: an arc that ends at the target; without a target straight up and down.
class TargetParabolaPath : public ParabolaPath {
public:
    TargetParabolaPath(Transform& transform, Value data, const Vector3& target);
    void Start() override;

private:
    void LootAtTarget();
    Vector3 mTargetPos;
    float mHeight;
};

// [height, flightTime, power, zSpeed]: the greater the power, the flatter the top of the arc.
class PowerParabolaPath : public BasePath {
public:
    using BasePath::BasePath;
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;
};

// [speed (vector), gravity, ySpeedFadeRate, xzSpeedFadeRate, minYSpeed]: bounces in smaller and smaller arcs, then
// slides.
class BouncePath : public BasePath {
public:
    using BasePath::BasePath;
    void Start() override;
    void Stop() override;
    void Pause() override;
    void UnPause() override;
    void SetTransform(Transform* transform) override;
    bool Loop(const Vector3& targetPos) override;
    void Destroy() override;

private:
    void OnBounce();
    void OnSubPathHitGruond(ValueList args);
    void OnSubPathStop(ValueList args);
    void Follow(std::shared_ptr<BasePath> child);
    int32_t mBounceTime = 0;    // number of arcs so far
    std::shared_ptr<BasePath> mChildPath;
};

class PatrolPath : public BasePath {    // flies from node to node, and from the last one to the first
public:
    PatrolPath(Transform& transform, Value data, std::vector<PatrolPathNode> nodes, float speed);
    void Start() override;
    bool Loop(const Vector3& targetPos) override;
    void Destroy() override { mPatrolDatas.clear(); }

private:
    void Turn();    // turns to the next node
    std::vector<PatrolPathNode> mPatrolDatas;
    float mSpeed;    // world units a frame
    Vector3 mDirSpeed;
    size_t mIndex = 0, mNextIndex = 0;
    bool mIsStay = true;
    double mStartStayTime = 0;
};

}
