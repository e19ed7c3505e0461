#pragma once
#include "entities/BasePath.h"

namespace Orvane {

// Paths that follow a formula of time. Their parameters are told in the order of the JSON array.

class LinearPath : public BasePath {    // [xv0, zv0, xa, za, duration]; a duration of 0 has no end
public:
    using BasePath::BasePath;
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;
};

class CurvePath : public BasePath {    // [speed, acceleration, cycle, range]: sways while it goes forward
public:
    using BasePath::BasePath;
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;
};

// [vector, gravity, isInitFromSpeed]: the vector is the speed at the start, or else how far it goes (x, z) and rises (y).
class ParabolaPath : public BasePath {
public:
    ParabolaPath(PathType type, Transform& transform, Value data);
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;

    float GetXZSpeed() const;
    float GetXSpeed() const { return mSpeed.x; }
    float GetZSpeed() const { return mSpeed.z; }
    float GetYSpeed() const { return mSpeed.y - mGrav * intervalTime(); }    // now
    float GetG() const { return mGrav; }

protected:
    void Aim(const Vector3& moveData);    // the speed that leads there
    float mGrav = 0;
    Vector3 mSpeed;    // at the start
};

class TargetParabolaPath : public ParabolaPath {    // [height, gravity]: lands on the target; without one it hops
public:
    TargetParabolaPath(Transform& transform, Value data, const Vector3& target);
    void Start() override;

private:
    void LootAtTarget();
    Vector3 mTargetPos;
    float mHeight;
};

class PowerParabolaPath : public BasePath {    // [height, flightTime, power, zSpeed]: a higher power has a flatter top
public:
    using BasePath::BasePath;
    bool Loop(const Vector3& targetPos) override;
    Vector3 SamplePosition(float t) override;
};

// [speed (vector), gravity, ySpeedFadeRate, xzSpeedFadeRate, minYSpeed]: arcs that grow smaller, then a slide.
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
    int32_t mBounceTime = 0;    // arcs begun
    std::shared_ptr<BasePath> mChildPath;
};

class PatrolPath : public BasePath {    // from node to node, and round again
public:
    PatrolPath(Transform& transform, Value data, std::vector<PatrolPathNode> nodes, float speed);
    void Start() override;
    bool Loop(const Vector3& targetPos) override;
    void Destroy() override { mPatrolDatas.clear(); }

private:
    void Turn();    // to the next node
    std::vector<PatrolPathNode> mPatrolDatas;
    float mSpeed;    // units a frame
    Vector3 mDirSpeed;
    size_t mIndex = 0, mNextIndex = 0;
    bool mIsStay = true;
    double mStartStayTime = 0;
};

}
