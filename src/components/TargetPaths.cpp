/*
 * Moves things towards or around a target whose position is handed to Loop, and picks the path
 * class for a PathType. The Loop overrides first call TargetPath::Loop, which stores the target,
 * and leave if it returns false. Then they read their numbers from the path data, work out a step
 * from the elapsed time and apply it.
 */
#include "components/TargetPaths.h"

#include <algorithm>
#include <cmath>

#include "components/ArcPaths.h"
#include "core/CommonHelper.h"
#include "engine/objects/Transform.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float STOP_DISTANCE = 0.2f;    // for loot whose parameters have no stopDistance
    const Vector3 CHEST(0, 1, 0);            // offset from the target's position to its chest
}

void TargetPath::Start() {
    BasePath::Start();
    mPreZ = 0;
}
bool TargetPath::Loop(const Vector3& targetPos) {
    mTargetPos = targetPos;
    return BasePath::Loop(targetPos);
}
float TargetPath::Advance(float speed, float acceleration) {
    float t = intervalTime(), way = speed * t + acceleration * t * t / 2;
    // way is the whole distance since the start, so errors per frame don't add up. With speed 10
    // and acceleration 4 it is 12 after 1 s and 19.5 after 1.5 s, so the second call returns 7.5.
    // Call this once per Loop: a second call at the same time returns 0. Strong braking can make
    // the result negative.
    return way - std::exchange(mPreZ, way);
}

bool FollowPath::Loop(const Vector3& targetPos) {
    if (!TargetPath::Loop(targetPos)) return false;
    float step = Advance(Number(0), Number(1));
    Vector3 way = mTargetPos + CHEST - mTransform->position();
    if (way != Vector3()) {
        float angle = AngleBetween(way, mTransform->forward());
        SetLimitToMesh(true, true, true, false);
        way.y = 0;
        // angleSpeed counts per unit flown, not per second: a step of 0.5 at angleSpeed 60 turns
        // by 30, which is a third of an angle of 90.
        float t = angle > 0 ? std::clamp(step * Number(2) / angle, 0.0f, 1.0f) : 1;
        mTransform->set_rotation(glm::slerp(mTransform->rotation(), LookRotation(way), t));
    }
    SetPosOffset({0, 0, step});
    return true;
}

LootFollowPath::LootFollowPath(Transform& transform, Value data, const Vector3& target)
    : TargetPath(PathType::Follow, transform, std::move(data), target) {
    isIgnoreFace = true;
}

bool LootFollowPath::Loop(const Vector3& targetPos) {
    if (!TargetPath::Loop(targetPos)) return false;
    float step = Advance(Number(0), Number(1)), limit = Number(4);
    // The cap is per second: limit 20 at a delta of 0.02 s allows 0.4.
    if (limit > 0) step = std::min(step, limit * Time::delta());
    Vector3 goal = mTargetPos + CHEST;
    mTransform->set_position(MoveTowards(mTransform->position(), goal, std::max(step, 0.0f)));
    // Tests for None rather than 0, so that a stopDistance of 0 in the data counts.
    float stopDistance = Element(pathData(), 3).IsNone() ? STOP_DISTANCE : Number(3);
    if (Distance(mTransform->position(), goal) > stopDistance) return true;
    Stop();
    return false;
}

void TargetBottomPath::Start() {
    TargetPath::Start();
    if (mTransform) mTransform->set_position(CommonHelper::GetGroundPosition(mTargetPos, 10));
    Stop();
}

void WhirlwindPath::Start() {
    TargetPath::Start();
    mHitGroundTime = 0;
    if (mTransform) mGroundY = CommonHelper::GetGroundPosition(mTransform->position(), 10).y;
}

void WhirlwindPath::OnHitGround(const Vector3& hitPoint) {
    // 0 means no hit yet, so a hit at time 0 is stored as a tiny time.
    mHitGroundTime = std::max(intervalTime(), 1e-5f);
    SetLimitToMesh(true, true, true, false);
    TargetPath::OnHitGround(hitPoint);
}

bool WhirlwindPath::Loop(const Vector3& targetPos) {
    if (!TargetPath::Loop(targetPos)) return false;
    float angleSpeed = Part(0, 0), circleSpeed = Part(0, 1), radius = Part(0, 2);
    float maxHeight = Part(1, 1), upSpeed = Part(2, 0), downSpeed = Part(2, 1), stayTime = Part(2, 2);
    float rise = upSpeed > 0 ? Part(1, 0) / upSpeed : 0;    // seconds
    float t = intervalTime(), dt = deltaTime();
    Vector3 position = mTransform->position(), target = mTargetPos;
    // Almost above the target there is no clear direction outwards, so the centre is shifted by 1.
    if (std::abs(position.x - target.x) < 0.1f && std::abs(position.z - target.z) < 0.1f) target.z += 1;
    bool isGathering = t <= rise + stayTime;
    if (!isGathering) {
        circleSpeed *= 2;
        // In the last phase the circle is so wide that moving to it throws the object outwards.
        radius = 100;
    }

    Vector3 out(position.x - target.x, 0, position.z - target.z);
    float distance = std::sqrt(SqrLength(out));
    Vector3 toCircle = target + Normalized(out) * radius - position;
    toCircle.y = 0;
    float rest = std::sqrt(SqrLength(toCircle));
    Vector3 step = toCircle * (rest > 0 ? std::clamp(circleSpeed * dt / rest, 0.0f, 1.0f) : 0);
    // Dividing by the distance keeps the speed along the circle the same near the target and far
    // from it.
    if (distance > 0) step += AngleAxis(angleSpeed * dt / distance, UP) * out - out;

    if (t < rise) {
        float height = position.y - mGroundY, most = upSpeed * dt;
        // At height 1.95 with maxHeight 2 and most 0.12, it rises by 0.05 and doesn't overshoot.
        step.y = std::clamp(maxHeight - height, -most, most);
    } else if (!isGathering) {
        step.y = -downSpeed * dt;
    }
    if (mHitGroundTime != 0) {
        // At 0.5 the step halves with each second after the hit; below a tenth, after about 3.3 s,
        // the path stops.
        float fade = std::pow(Part(3, 0), t - mHitGroundTime);
        if (!(fade >= 0.1f)) {
            Stop();
            return true;
        }
        step *= fade;
    }
    SetPosOffset(isIgnoreFace ? step : mTransform->InverseTransformDirection(step));
    onForward({Value(std::make_shared<Vector3>(target))});
    return true;
}

// nodes and speed matter to Patrol alone; an unlisted type gives null, which the caller has to
// expect.
std::shared_ptr<BasePath> PathFactory::Create(PathType type, Transform& transform, const Value& data,
                                              const Vector3& target, std::vector<PatrolPathNode> nodes, float speed) {
    switch (type) {
        case PathType::Linear: return Make<LinearPath>(type, transform, data);
        case PathType::Follow: return Make<FollowPath>(type, transform, data, target);
        case PathType::Curve: return Make<CurvePath>(type, transform, data);
        case PathType::Parabola: return Make<ParabolaPath>(type, transform, data);
        case PathType::TargetParabola: return Make<TargetParabolaPath>(transform, data, target);
        case PathType::Whirlwind: return Make<WhirlwindPath>(type, transform, data, target);
        case PathType::Bounce: return Make<BouncePath>(type, transform, data);
        case PathType::Patrol: return Make<PatrolPath>(transform, data, std::move(nodes), speed);
        case PathType::PowerParabola: return Make<PowerParabolaPath>(type, transform, data);
        case PathType::TargetBottom: return Make<TargetBottomPath>(type, transform, data, target);
        case PathType::LootFollowPath: return Make<LootFollowPath>(transform, data, target);
        default: return nullptr;
    }
}

}
