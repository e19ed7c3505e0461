#include "components/VxEffect.h"
#include "components/VxModel.h"
#include "components/VxMove.h"
#include "components/VxTrack.h"
#include "core/CommonHelper.h"
#include "core/EffectHelper.h"
#include "core/MathHelper.h"
#include "core/PositionTween.h"
#include "data/EntityData.h"
#include "data/PropData.h"
#include "entities/BaseEntity.h"
#include "entities/StateParam.h"

namespace Orvane {

namespace {
    constexpr float SAME_PLACE = 1e-4f;

    bool IsSameOnGround(const Vector3& a, const Vector3& b) { return MathHelper::Vector3EqualNoY(a, b, SAME_PLACE); }
}

bool BaseEntity::CanMove(bool isForce) { return isForce || !GetBoolValue(StateParam::PARAM_NO_MOVE); }
bool BaseEntity::CanReach(const Vector3& pos) { return mMove && mMove->CanReach(pos); }

void BaseEntity::MoveToDir(const Vector3& moveDir, const Vector3& targetPosi, bool faceOn) {
    if (!CanMove(false)) return;
    mMoveData = {MoveType::DIR, moveDir, targetPosi, faceOn};
    SetParamValue(StateParam::PARAM_MOVE, true);
    if (IsStateOn(EntityState::Run)) OnMoveHandler();
}

void BaseEntity::MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) {
    if (!inView()) {
        SetParamValue(StateParam::PARAM_ROLL, false);
        return UpdateToPoint(targetPos);
    }
    if (!CanMove(isForce) || IsSameOnGround(position(), targetPos)) return;
    SetParamValue(StateParam::PARAM_ROLL, false);    // a roll that hasn't begun would lead to an older place
    mMoveData.moveType = isIngroneObstruct ? MoveType::Tween : MoveType::POINT;
    mMoveData.targetPos = targetPos;
    if (isForce) SetParamValue(StateParam::PARAM_NO_MOVE, false);
    SetParamValue(StateParam::PARAM_MOVE, true);
    if (IsStateOn(EntityState::Run)) OnMoveHandler();
}

void BaseEntity::OnMoveHandler() {
    if (!mEntityData || !mMove) return;
    StopRotationAnim();
    StopMoveTween();
    float speed = mEntityData->propertyData()->GetFloatProp("speed", true);
    MoveData move = mMoveData;
    switch (move.moveType) {
        case MoveType::POINT: return mMove->MoveToPoint(move.targetPos, speed);
        case MoveType::DIR:
            mMove->MoveToDir(move.moveDir, speed, move.targetPos);
            if (!move.faceOn) return;
            if (AngleBetween(forward(), move.moveDir) < 45) FaceToDirection(move.moveDir, true, 500);
            else FaceToDirection(move.moveDir);
            return;
        case MoveType::Tween:
            FaceToPoint(move.targetPos);
            return OnMovePosNoObstruct(move.targetPos, speed > 0 ? Distance(position(), move.targetPos) / speed : 0);
    }
}

void BaseEntity::StopMove() {
    if (mMove) mMove->StopMove();
    if (mMoveTween) mMoveTween->Destroy();
    SetParamValue(StateParam::PARAM_MOVE, false);
}

void BaseEntity::OnMovePointEnd(int64_t) { StopMove(); }
void BaseEntity::OnMoveDirEnd(int64_t) { StopMove(); }

void BaseEntity::OnMove(VxData* node) {
    auto* command = dynamic_cast<MoveHandler*>(node);
    if (!command || !mMove) return;
    switch (command->moveType) {
        case MoveType::POINT: return mMove->MoveToPoint(command->targetPos, command->moveSpeed);
        case MoveType::Tween: return OnTweenPos(command->targetPos, 0.1f, EaseType::Linear, 0);
        case MoveType::DIR:
            if (SqrLength(command->moveDir) < 1e-10f) return StopMove();
            FaceToDirection(command->moveDir);
            return mMove->MoveToDir(command->moveDir, command->moveSpeed, {});
    }
}

void BaseEntity::OnRotateChange(VxData* node) {
    if (auto* command = dynamic_cast<RotateHandler*>(node)) SetRotation(command->rotation, true, 800);
}

void BaseEntity::OnFly(VxData* node) {
    auto* command = dynamic_cast<FlyHandler*>(node);
    if (!command) return;
    StopMove();
    StopMoveTween();
    OnTweenPos(command->pos, command->duration, EaseType::OutQuad, 0);
}

void BaseEntity::SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed) {
    if (mModel) mModel->SetRotation(rotation, isAnim, rotateSpeed);
    if (mEffect) mEffect->AdjustPosRot();
}
void BaseEntity::FaceToDirection(const Vector3& uiDirection, bool isAnim, float rotateSpeed) {
    if (mModel) mModel->FaceToDir(uiDirection, isAnim, rotateSpeed);
    if (mEffect) mEffect->AdjustPosRot();
}
void BaseEntity::FaceToPoint(const Vector3& worldPoint, bool isAnim, float rotateSpeed) {
    if (mModel) mModel->FaceToPoint(worldPoint, isAnim, rotateSpeed);
    if (mEffect) mEffect->AdjustPosRot();
}
void BaseEntity::StopRotationAnim() {
    if (mModel) mModel->StopRotationAnim();
}

void BaseEntity::OnForward(ValueList args) {
    auto* point = args.empty() ? nullptr : args[0].As<Vector3>();
    if (point) FaceToPoint(*point);
}

void BaseEntity::GoTrack(std::string path, Delegate<void(ValueList)> endCallBack) {
    if (mTrack) mTrack->GoPath(std::move(path), std::move(endCallBack));
}

bool BaseEntity::SetPosition(const Vector3& pos) {
    if (!mModel || !mMove || !mEntityData) return false;
    if (MathHelper::Vector3Equal(mModel->position(), pos, SAME_PLACE)) return true;
    if (!mMove->UpdateNextPosition(pos)) {
        mModel->SetPosition(pos);
        return true;
    }
    Vector3 next = mMove->GetNextPosition();
    mModel->SetPosition(next);
    return IsSameOnGround(next, pos);
}

void BaseEntity::UpdateToPoint(const Vector3& target) {
    Vector3 ground = CommonHelper::GetGroundPosition(target, 10);
    StopMoveTween();
    StopMove();
    if (mMove) mMove->SetEnable(false);
    if (mModel) mModel->SetPosition(ground);
    if (mMove) mMove->SetEnable(true);
}

void BaseEntity::Transmit(int32_t, const Vector3& scenePos) { UpdateToPoint(scenePos); }

void BaseEntity::OnMovePosNoObstruct(const Vector3& endPos, float roll_time) {
    if (roll_time == 0) return;
    if (mMove) mMove->StopMove();
    if (!mMoveTween) mMoveTween = EffectHelper::CreateTween<PositionTween>();
    mMoveTween->SetParam(position(), endPos, roll_time, EaseType::Linear);
    mMoveTween->onChange = Bind<&BaseEntity::OnMoveTweenChange>(this);
    mMoveTween->Reset();
    mMoveTween->Execute();
}

void BaseEntity::OnMoveTweenChange(Vector3 pos) {
    if (!mModel) return;
    mModel->SetPosition(pos);
    if (!IsSameOnGround(position(), mMoveData.targetPos)) return;
    mMoveTween->Destroy();
    UpdateToPoint(mMoveData.targetPos);
    SetParamValue(StateParam::PARAM_MOVE, false);
}

void BaseEntity::OnTweenPos(const Vector3& endPos, float roll_time, EaseType type, float dropTweenHeight) {
    if (roll_time == 0 || IsSameOnGround(endPos, mTweenEndPos) || IsSameOnGround(endPos, position())) return;
    if (!inView()) {
        if (mPosTween) mPosTween->Destroy();    // it leads to an older place
        mTweenEndPos = {};
        SetPosition(endPos);
        return;
    }
    mTweenEndPos = endPos;
    if (!mPosTween) mPosTween = EffectHelper::CreateTween<PositionTween>();
    mPosTween->SetParam(position(), endPos, roll_time, type);
    if (dropTweenHeight > 0) mPosTween->SetDropTweenParam(dropTweenHeight);
    mPosTween->onChange = Bind<&BaseEntity::OnPosTweenChange>(this);
    mPosTween->Reset();
    mPosTween->Execute();
}

void BaseEntity::OnPosTweenChange(Vector3 pos) {
    bool isThere = SetPosition(pos);
    if (mPosTween && (!isThere || IsSameOnGround(position(), mTweenEndPos))) mPosTween->Destroy();
}

Vector3 BaseEntity::OnUpdateMotionOffset(const Vector3& offset, float duration) {
    if (!mModel || MathHelper::Vector3Equal(offset, {}, SAME_PLACE)) return position();
    Vector3 target = position() + mModel->TransformDirection(offset);
    OnTweenPos(target, duration, EaseType::OutQuad, 0);
    return target;
}

void BaseEntity::StopMoveTween() {
    if (mPosTween) mPosTween->Destroy();
    if (mMoveTween) mMoveTween->Destroy();
}

void BaseEntity::TweenLoop(BaseTween* tween) {
    if (!tween || !tween->started()) return;
    if (!tween->finished()) return tween->Loop();
    tween->Destroy();
    tween->OnFinished();
}

}
