#include "entities/BulletEntity.h"

#include "base/Text.h"
#include "components/VxAnimation.h"
#include "components/VxAttack.h"
#include "components/VxAudio.h"
#include "components/VxEffect.h"
#include "components/VxListener.h"
#include "components/VxModel.h"
#include "components/VxTrack.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/FightData.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "entities/ActionBoxes.h"
#include "entities/EntityUtil.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

const BulletCoreData& BulletEntity::core() const { return static_cast<const BulletCoreData&>(*mEntityData->coreData); }

FightData* BulletEntity::GetFightData() {
    return mEntityData ? FighterOf(SceneHelper::GetEntityData(core().belongID)) : nullptr;
}

void BulletEntity::InitComponent() {
    mAttack = AddCom(Make<VxAttack>());
    mListener = AddCom(Make<VxListener>());
    mAudio = AddCom(Make<VxAudio>());
    mAnimation = AddCom(Make<VxAnimation>());
    mTrack = AddCom(Make<VxTrack>());
    mEffect = AddCom(Make<VxEffect>());
    mModel = AddCom(Make<BulletModel>());
    mTrack->SetLimitToMesh(PathType::Linear, false, false, false, false);
}

void BulletEntity::GenEntityConfig() {
    int32_t bullet = int32_t(core().configID), skill = core().skillID;
    mBulletConfig = ConfigHelper::GetFlxConfig("frame_bullet", bullet);
    if (mBulletConfig.length() != 0) mSkillConfig = ConfigHelper::GetFlxConfig("expression_skill", skill);
    if (mSkillConfig.length() != 0) {
        mConfigData.config = ConfigHelper::GetFlxConfig("model", bullet);
        mConfigData.modelId = bullet;
        return;
    }
    LogHelper::Error(mBulletConfig.length() != 0
                         ? Format("BulletEntity:: can't find skill in config !!! skillID = {0}", skill)
                         : Format("BulletEntity:: can't find bullet in bullet.txt !!! bulletID = {0}", bullet));
    RemoveSelf();
}

void BulletEntity::Init() {
    mStartTime = Time::now();
    FightEntity::Init();
}

void BulletEntity::Uninit() {
    FightEntity::Uninit();
    mBulletConfig = {};
    mIsRemoved = false;
    mStartTime = 0;
}

void BulletEntity::OnGameObjectChanged(ValueList args) {
    FightEntity::OnGameObjectChanged(std::move(args));
    if (!mEntityData) return;
    StartPath();
    EntityUtil::AddBulletKey(int32_t(core().configID), mBulletConfig, *mAnimation);
}

void BulletEntity::StartPath() {
    if (mBulletConfig.length() == 0) return;
    GoTrack(mBulletConfig["pathData"].AsString(), {});
    FightData* owner = GetFightData();
    if (!owner) return;
    bool isSpared = mType == EntityType::BULLET && !(owner->isShowEffect() && SceneHelper::CanShowEffect());
    mEntityData->set_isInHide(owner->isInHide() || isSpared);
    if (IsOnOwner()) SetPosition(owner->coreData->position());
}

bool BulletEntity::IsOnOwner() const { return PathType(mBulletConfig["pathType"].AsInt()) == PathType::Follow; }

bool BulletEntity::SetPosition(const Vector3& pos) {
    if (!mModel || !mEntityData) return false;
    mModel->SetPosition(pos);
    return true;
}

void BulletEntity::Loop() {
    if (mIsRemoved) return;
    FightEntity::Loop();
    if (!mEntityData || mIsRemoved || mBulletConfig.length() == 0) return;
    FightData* owner = GetFightData();
    if (!owner) return RemoveSelf();
    if (IsOnOwner()) SetPosition(owner->coreData->position());
    if (Time::now() - mStartTime <= mBulletConfig["duration"].AsDouble()) return;
    AddBullet(mBulletConfig["durationEndBulletId"].AsInt());
    RemoveSelf();
}

void BulletEntity::RemoveSelf() {
    if (!mEntityData || std::exchange(mIsRemoved, true)) return;
    SetActive(false, false);
    if (mEntityData) mEntityData->delHandler->AddDelData(mEntityData->id());
}

void BulletEntity::AddBullet(int32_t bulletId) {
    if (bulletId == 0 || !mEntityData) return;
    auto next = Make<BulletCoreData>();
    core().Copy(next.get());
    next->configID = bulletId;
    next->set_position(position());
    // Only its turn about the vertical axis.
    next->rotation = transform() ? FromEuler(0, transform()->eulerAngles().y, 0) : next->rotation;
    CreateBullet(next);
}

void BulletEntity::OnAttack(const HitBoxStruct&) {
    if (mIsRemoved) return;
    AddBullet(mBulletConfig["hitTargetBulletId"].AsInt());
    if (mBulletConfig["isRemoveOnHitTarget"].AsBool()) RemoveSelf();
}

void BulletEntity::GenTargetList(AoiSkillData& data) {
    FightEntity::GenTargetList(data);
    data.bullet = int32_t(core().configID);
    data.skillLvl = core().skillLvl;
}

void BulletEntity::OnMotionKey(int64_t type, int32_t index) {
    FightData* data = mFightData;
    if (mBulletConfig.length() == 0 || !data) return;
    auto boxes = EntityUtil::GetBulletBoxes(int32_t(core().configID), mBulletConfig);
    switch (KeyFrameType(type)) {
        case KeyFrameType::CHECK_BOX: {
            if (mIsNetwork() || size_t(index) >= boxes->checks.size()) return;
            const CheckBoxStruct& box = boxes->checks[size_t(index)];
            ActiveCheckBox(box, index, mBulletConfig["isCheckOneTime"].AsBool());
            GenTargetList(*data->aoiSkillData);
            data->skillHandler->skillData = data->aoiSkillData;
            return OnCheckBox(box, index);
        }
        case KeyFrameType::HIT_BOX:
            if (!mIsNetwork() && size_t(index) < boxes->hits.size()) ActiveAttackBox(boxes->hits[size_t(index)]);
            return;
        default: return OnScreenKey(KeyFrameType(type), mBulletConfig, index, core().belongID);
    }
}

void HeroBulletEntity::OnMotionKey(int64_t type, int32_t index) {
    if (mBulletConfig.length() == 0 || !mFightData) return;
    auto boxes = EntityUtil::GetBulletBoxes(int32_t(core().configID), mBulletConfig);
    switch (KeyFrameType(type)) {
        case KeyFrameType::AUDIO:
            return PlayAudio(mBulletConfig["audios"].AsVector()[index].AsMap()["audioId"].AsInt());
        case KeyFrameType::HIT_BOX:
            if (IsLocalFight() && size_t(index) < boxes->hits.size()) ActiveAttackBox(boxes->hits[size_t(index)]);
            return;
        case KeyFrameType::CHECK_BOX:
            if (size_t(index) >= boxes->checks.size()) return;
            ActiveCheckBox(boxes->checks[size_t(index)], index, mBulletConfig["isCheckOneTime"].AsBool());
            return OnCheckBox(boxes->checks[size_t(index)], index);
        default: return BulletEntity::OnMotionKey(type, index);
    }
}

void HeroBulletEntity::OnCheckBox(const CheckBoxStruct& boxData, int32_t step) {
    FightData *data = mFightData, *owner = GetFightData();
    if (!data || !owner || owner->isDead || owner->IsSoulState()) return;
    AoiSkillData& record = *data->aoiSkillData;
    GenTargetList(record);
    data->skillHandler->skillData = data->aoiSkillData;
    record.step = step + 1;
    if (mIsNetwork() && !record.targetList.empty()) {
        EntityUtil::AddBullet(record.seed, record.bullet);
        record.Send();
        EntityUtil::LogSkill(" [ bullet ] send skill ", record);
    }
    if (IsLocalFight()) FightEntity::OnCheckBox(boxData, step);
}

}
