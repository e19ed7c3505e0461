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

// Moves one transform by a law of time. Its owner calls Start, then Loop once a frame, and lets go of it once its status
// is Destroy. Times are seconds of the game.
class BasePath : public Living {
public:
    BasePath(PathType type, Transform& transform, Value data);
    virtual ~BasePath() = default;

    PathType pathType() const { return mPathType; }
    Transform* transform() const { return mTransform.get(); }
    PathStatus status() const { return mStatus; }
    const Vector3& startPos() const { return mStartPos; }
    double startTime() const { return mStartTime; }    // later by the pauses
    float intervalTime() const;                        // since the start
    float deltaTime() const { return mDeltaTime; }     // since the Loop before
    const Value& pathData() const { return mPathData; }

    virtual void Start();
    virtual void Stop();    // tells onStop
    virtual void Pause();
    virtual void UnPause();
    virtual void SetTransform(Transform* transform);    // goes on with this one; null: waits for the next
    virtual bool Loop(const Vector3& targetPos);        // false: it has made no step
    virtual Vector3 SamplePosition(float t);            // of the law, from its start; few have it
    virtual void OnHitWall(const Vector3& hitPoint);
    virtual void OnHitGround(const Vector3& hitPoint);
    virtual void Destroy() {}

    void SetBlockEnable(bool isEnable, Collider* collider);    // steps end at other colliders
    // Which coordinates keep to the navigation mesh; with isYLimitToMeshUp the height only when it lies below.
    void SetLimitToMesh(bool x, bool y, bool z, bool isYLimitToMeshUp);
    Vector3 GetNavPos(const Vector3& expected) const;
    void CheckHitWallOrGround(const Vector3& expected, const Vector3& nav, const Vector3& previous);

    bool isIgnoreFace = false;                  // offsets are of the world; else of the transform's own axes
    Delegate<void(ValueList)> onStop;           // {}
    Delegate<void(ValueList)> onHitWall;        // {Vector3 point}; once
    Delegate<void(ValueList)> onHitGround;      // {Vector3 point}; once
    Delegate<void(ValueList)> onAtHighest;      // {}; once, of an arc
    Delegate<void(ValueList)> onChangeTrack;    // no path tells it
    Delegate<void(ValueList)> onForward;        // {Vector3 target}

protected:
    float Number(size_t index) const { return NumberOf(mPathData, index); }    // of the parameters; 0 when missing
    static float NumberOf(const Value& list, size_t index);
    static const Value& Element(const Value& list, size_t index);
    void SetPosOffset(Vector3 offset);     // one step
    void StepTo(const Vector3& sample);    // from the sample before to this one
    void TellHighest();

    Ref<Transform> mTransform;
    Vector3 mPrePos;    // the sample before
    bool mIsXLimitToMesh = false, mIsYLimitToMesh = false, mIsZLimitToMesh = false, mIsYLimitToMeshUp = false;

private:
    PathType mPathType;
    PathStatus mStatus = PathStatus::Play;
    Value mPathData;
    Ref<NavAgent> mNavMeshAgent;
    Vector3 mStartPos;
    double mStartTime = 0, mLastLoopTime = 0, mPauseStartTime = 0;
    float mDeltaTime = 0;
    float mLift = 0;    // what the mesh has added to the height: the law doesn't know of it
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
    // Null for Stay and unknown kinds. Only patrols have nodes and a speed (units a frame).
    static std::shared_ptr<BasePath> Create(PathType type, Transform& transform, const Value& data,
                                            const Vector3& target = {}, std::vector<PatrolPathNode> nodes = {},
                                            float speed = 0);
};

}
