#pragma once
#include "base/Delegate.h"
#include "core/BaseTween.h"
#include "core/TweenUtil.h"

namespace Orvane {

// Leads a point from one place to another, and tells where it is.
class PointTween : public BaseTween {
public:
    void OnFinished() override { onFinish(); }
    void Clear() override;

    Delegate<void(Vector3)> onChange;
    Delegate<void()> onFinish;

protected:
    using BaseTween::BaseTween;
    Vector3 mFrom, mTo;
    float mTime = 0;
};

// Along an eased line, or thrown along an arc. The last position told is the target.
class PositionTween : public PointTween {
public:
    static constexpr TweenType TYPE = TweenType::Position;
    PositionTween() : PointTween(TYPE) {}
    void SetParam(const Vector3& from, const Vector3& to, float time, EaseType easeType);
    void SetDropTweenParam(float height);    // after SetParam: y rises that far, then falls

private:
    void Step() override;
    EaseType mEaseType = EaseType::Linear;
    bool mIsDropTween = false;
    float mGravity = 0, mStartVel = 0;    // of the drop, in y
};

enum class JumpTweenType { None, Up, Down };

// In a jump. It tells no last position.
class JumpTween : public PointTween {
public:
    static constexpr TweenType TYPE = TweenType::Jump;
    JumpTween() : PointTween(TYPE) {}
    // Up takes `time`. The others fall from rest under dropGrav (negative: downwards) and take as long as that needs; when
    // they would never arrive, the jump is over at once.
    void SetParam(const Vector3& from, const Vector3& to, float time, JumpTweenType t, float dropGrav);

private:
    void Step() override;
    Vector3 mSpeedVec, mGVec;    // the factors of t and of t * t
};

}
