#pragma once
#include "base/Delegate.h"
#include "core/BaseTween.h"
#include "core/TweenUtil.h"

namespace Orvane {

// Moves a point from one place to another, and calls onChange with each position.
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

// On a straight line with easing, or on an arc. The last call of onChange has the target.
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

// On a jump. onChange isn't called with the target at the end.
class JumpTween : public PointTween {
public:
    static constexpr TweenType TYPE = TweenType::Jump;
    JumpTween() : PointTween(TYPE) {}
    // Up takes `time`. The others fall from rest under dropGrav (negative: downwards) and take as long as that needs;
    // when they would never arrive, the jump is over at once.
    void SetParam(const Vector3& from, const Vector3& to, float time, JumpTweenType t, float dropGrav);

private:
    void Step() override;
    Vector3 mSpeedVec, mGVec;    // the factors of t and of t * t
};

}
