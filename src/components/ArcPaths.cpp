#include "components/ArcPaths.h"

#include <cmath>

#include "core/JsonHelper.h"
#include "engine/objects/Transform.h"
#include "engine/system/Time.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    constexpr float PI = 3.14159265f;

    float Finite(float value) { return std::isfinite(value) ? value : 0; }
    float Way(float speed, float acceleration, float t) { return speed * t + acceleration * t * t / 2; }
}

bool LinearPath::Loop(const Vector3& targetPos) {
    if (!BasePath::Loop(targetPos)) return false;
    float duration = Number(4), t = intervalTime();
    if (duration > 0 && t > duration) {
        Stop();
        return false;
    }
    StepTo(SamplePosition(t));
    return true;
}
Vector3 LinearPath::SamplePosition(float t) { return {Way(Number(0), Number(2), t), 0, Way(Number(1), Number(3), t)}; }

bool CurvePath::Loop(const Vector3& targetPos) {
    if (!BasePath::Loop(targetPos)) return false;
    StepTo(SamplePosition(intervalTime()));
    return true;
}
Vector3 CurvePath::SamplePosition(float t) {
    float way = Way(Number(0), Number(1), t), cycle = Number(2);
    return {cycle != 0 ? Number(3) * std::sin(way / cycle * PI) / 2 : 0, 0, way};
}

ParabolaPath::ParabolaPath(PathType type, Transform& transform, Value data)
    : BasePath(type, transform, std::move(data)) {
    if (type != PathType::Parabola) return;
    mGrav = Number(1);
    Vector3 move = JsonHelper::ConvertToVector3(Element(pathData(), 0));
    if (Element(pathData(), 2).ToBool()) mSpeed = move;
    else Aim(move);
}

void ParabolaPath::Aim(const Vector3& moveData) {
    float rise = std::sqrt(2 * moveData.y / mGrav);    // seconds to the highest point
    mSpeed = {Finite(moveData.x / (2 * rise)), Finite(mGrav * rise), Finite(moveData.z / (2 * rise))};
}

float ParabolaPath::GetXZSpeed() const { return std::hypot(mSpeed.x, mSpeed.z); }
Vector3 ParabolaPath::SamplePosition(float t) { return {mSpeed.x * t, Way(mSpeed.y, -mGrav, t), mSpeed.z * t}; }

bool ParabolaPath::Loop(const Vector3& targetPos) {
    if (!BasePath::Loop(targetPos)) return false;
    Vector3 sample = SamplePosition(intervalTime());
    bool isFalling = sample.y < mPrePos.y;
    StepTo(sample);
    if (isFalling) TellHighest();
    return true;
}

TargetParabolaPath::TargetParabolaPath(Transform& transform, Value data, const Vector3& target)
    : ParabolaPath(PathType::TargetParabola, transform, std::move(data)), mTargetPos(target), mHeight(Number(0)) {
    mGrav = Number(1);
}

void TargetParabolaPath::Start() {
    ParabolaPath::Start();
    if (!mTransform) return;
    if (SqrLength(mTargetPos) < 1e-10f) return Aim({0, mHeight, 0});
    Vector3 way = mTargetPos - mTransform->position();
    LootAtTarget();
    Aim({0, mHeight, std::hypot(way.x, way.z)});
}

void TargetParabolaPath::LootAtTarget() {
    Quaternion turn = FromTo(FORWARD, mTargetPos - mTransform->position());
    Vector3 axis = turn * FORWARD;
    Vector3 upright = Normalized(UP - axis * glm::dot(UP, axis));
    float roll = std::acos(std::clamp(glm::dot(upright, turn * UP), -1.0f, 1.0f)) * DEGREES;
    mTransform->set_rotation(AngleAxis(roll, axis) * turn);
}

bool PowerParabolaPath::Loop(const Vector3& targetPos) {
    if (!BasePath::Loop(targetPos)) return false;
    StepTo(SamplePosition(intervalTime()));
    return true;
}
Vector3 PowerParabolaPath::SamplePosition(float t) {
    float height = Number(0), half = Number(1) / 2, power = Number(2);
    float fall = std::pow(std::pow(height, 1 / power) / half * std::abs(t - half), power);
    return {0, Finite(height - fall), Number(3) * t};
}

void BouncePath::Start() {
    BasePath::Start();
    mBounceTime = 0;
    OnBounce();
}

void BouncePath::OnBounce() {
    if (!mTransform) return;
    Vector3 speed = JsonHelper::ConvertToVector3(Element(pathData(), 0));
    float fade = Finite(std::pow(Number(3), float(mBounceTime)));
    speed = {speed.x * fade, speed.y * Finite(std::pow(Number(2), float(mBounceTime))), speed.z * fade};
    ++mBounceTime;
    if (speed.y > Number(4)) {
        ValueList start{speed.x, speed.y, speed.z};
        auto arc = PathFactory::Create(PathType::Parabola, *mTransform, ValueList{start, Number(1), true});
        arc->SetLimitToMesh(true, false, true, true);
        arc->onHitGround = Bind<&BouncePath::OnSubPathHitGruond>(this);
        return Follow(std::move(arc));
    }
    float length = std::hypot(speed.x, speed.z), slowing = ParamConfigHelper::GetFloat("resistanceAtten");
    if (length <= 0 || slowing <= 0) return Stop();    // no horizontal speed, or no friction: the slide would never end
    auto slide = PathFactory::Create(
        PathType::Linear, *mTransform,
        ValueList{speed.x, speed.z, -speed.x / length * slowing, -speed.z / length * slowing, length / slowing});
    slide->SetLimitToMesh(true, true, true, false);
    slide->onStop = Bind<&BouncePath::OnSubPathStop>(this);
    Follow(std::move(slide));
}

void BouncePath::Follow(std::shared_ptr<BasePath> child) {
    child->isIgnoreFace = isIgnoreFace;
    if (auto before = std::exchange(mChildPath, std::move(child))) {
        before->onStop = {};
        before->Stop();
        before->Destroy();
    }
    mChildPath->Start();
}

void BouncePath::OnSubPathHitGruond(ValueList args) {
    OnBounce();
    onHitGround(args);
}
void BouncePath::OnSubPathStop(ValueList) { Stop(); }

bool BouncePath::Loop(const Vector3& targetPos) {
    if (!BasePath::Loop(targetPos)) return false;
    auto child = mChildPath;    // kept alive: when it hits the ground, the next arc replaces it
    return !child || child->Loop(targetPos);
}

void BouncePath::Stop() {
    if (status() == PathStatus::Destroy) return;
    auto child = mChildPath;
    BasePath::Stop();
    if (child) child->Stop();    // its onStop calls this path, which has stopped already
}
void BouncePath::Pause() {
    BasePath::Pause();
    if (mChildPath) mChildPath->Pause();
}
void BouncePath::UnPause() {
    BasePath::UnPause();
    if (mChildPath) mChildPath->UnPause();
}
void BouncePath::SetTransform(Transform* transform) {
    BasePath::SetTransform(transform);
    if (mChildPath) mChildPath->SetTransform(transform);
}
void BouncePath::Destroy() {
    if (auto child = std::exchange(mChildPath, nullptr)) child->Destroy();
}

PatrolPath::PatrolPath(Transform& transform, Value data, std::vector<PatrolPathNode> nodes, float speed)
    : BasePath(PathType::Patrol, transform, std::move(data)), mPatrolDatas(std::move(nodes)), mSpeed(speed) {}

void PatrolPath::Start() {
    BasePath::Start();
    if (mPatrolDatas.empty() || !mTransform) return;
    mTransform->set_position(mPatrolDatas[mIndex].pos);
    Turn();
}

void PatrolPath::Turn() {
    mNextIndex = (mIndex + 1) % mPatrolDatas.size();
    mDirSpeed = Normalized(mPatrolDatas[mNextIndex].pos - mPatrolDatas[mIndex].pos) * mSpeed;
    mIsStay = true;
    mStartStayTime = Time::now();
}

bool PatrolPath::Loop(const Vector3& targetPos) {
    if (!BasePath::Loop(targetPos)) return false;
    if (mPatrolDatas.size() < 2) return true;
    if (mIsStay) {
        mIsStay = Time::now() - mStartStayTime <= mPatrolDatas[mIndex].stayTime;
        return true;
    }
    const Vector3& next = mPatrolDatas[mNextIndex].pos;
    Vector3 rest = next - mTransform->position();
    if (rest == Vector3()) {
        mIndex = mNextIndex;
        Turn();
    } else if (SqrLength(rest) <= SqrLength(mDirSpeed)) {
        mTransform->set_position(next);
    } else {
        mTransform->set_position(mTransform->position() + mDirSpeed);
    }
    return true;
}

}
