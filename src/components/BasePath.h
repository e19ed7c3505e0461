#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Make.h"
#include "base/Value.h"
#include "base/Vector.h"
#include "data/PathType.h"

namespace Orvane {

class Collider;
class NavAgent;
class Transform;

enum class PathStatus : int32_t { Play, Pause, Destroy };

// Base of all paths: moves a transform along a curve. The owner calls Start, then Loop once a frame, and drops the path
// once its status is Destroy. Times are seconds of game time.
class BasePath : public Living {
public:
    BasePath(PathType type, Transform& transform, Value data);
    virtual ~BasePath() = default;

    PathType pathType() const { return mPathType; }
    Transform* transform() const { return mTransform.get(); }
    PathStatus status() const { return mStatus; }
    const Vector3& startPos() const { return mStartPos; }
    double startTime() const { return mStartTime; }    // moved on by the length of each pause
    float intervalTime() const;                        // seconds since the start, without pauses
    float deltaTime() const { return mDeltaTime; }     // seconds since the last Loop
    const Value& pathData() const { return mPathData; }

    virtual void Start();
    virtual void Stop();    // ends the path and calls onStop
    virtual void Pause();
    virtual void UnPause();
    // Moves this transform from now on; null: waits for the next one.
    virtual void SetTransform(Transform* transform);
    virtual bool Loop(const Vector3& targetPos);    // false if it hasn't moved
    // Offset from the start after `t` seconds; only paths with a formula of time have it.
    virtual Vector3 SamplePosition(float t);
    virtual void OnHitWall(const Vector3& hitPoint);
    virtual void OnHitGround(const Vector3& hitPoint);
    virtual void Destroy() {}

    // On: it doesn't move through colliders other than its own.
    void SetBlockEnable(bool isEnable, Collider* collider);
    // Which coordinates are taken from the navigation mesh. isYLimitToMeshUp: the height only where the path is below
    // the mesh.
    void SetLimitToMesh(bool x, bool y, bool z, bool isYLimitToMeshUp);
    Vector3 GetNavPos(const Vector3& expected) const;
    void CheckHitWallOrGround(const Vector3& expected, const Vector3& nav, const Vector3& previous);

    bool isIgnoreFace = false;           // offsets are along the world's axes, otherwise along those of the transform
    Delegate<void(ValueList)> onStop;    // {}
    Delegate<void(ValueList)> onHitWall;        // {Vector3 point}; once
    Delegate<void(ValueList)> onHitGround;      // {Vector3 point}; once
    Delegate<void(ValueList)> onAtHighest;      // {}; once, at the highest point of an arc
    Delegate<void(ValueList)> onChangeTrack;    // never called
    Delegate<void(ValueList)> onForward;        // {Vector3 target}

protected:
    float Number(size_t index) const { return NumberOf(mPathData, index); }    // parameter `index`; 0 if it is missing
    static float NumberOf(const Value& list, size_t index);
    static const Value& Element(const Value& list, size_t index);
    void SetPosOffset(Vector3 offset);     // moves the transform by this offset
    void StepTo(const Vector3& sample);    // moves the transform from the last sample to this one
    void TellHighest();

    Ref<Transform> mTransform;
    Vector3 mPrePos;    // the last sample
    bool mIsXLimitToMesh = false, mIsYLimitToMesh = false, mIsZLimitToMesh = false, mIsYLimitToMeshUp = false;

private:
    PathType mPathType;
    PathStatus mStatus = PathStatus::Play;
    Value mPathData;
    Ref<NavAgent> mNavMeshAgent;
    Vector3 mStartPos;
    double mStartTime = 0, mLastLoopTime = 0, mPauseStartTime = 0;
    float mDeltaTime = 0;
    float mLift = 0;    // height that the navigation mesh has added to that of the curve
    bool mIsBlock = false;
    Ref<Collider> mCheckBlockCollider;
    bool mIsHitGround = false, mIsHitWall = false, mIsPassHightestPoint = false;
};

struct PatrolPathNode {
    Vector3 pos;
    float stayTime = 0;    // seconds
};

class PathFactory {
public:
    // Null for Stay and unknown types. `nodes` and `speed` (world units a frame) are only for patrols.
    static std::shared_ptr<BasePath> Create(PathType type, Transform& transform, const Value& data,
                                            const Vector3& target = {}, std::vector<PatrolPathNode> nodes = {},
                                            float speed = 0);
};

}
