#include "data/BaseCoreData.h"

#include "core/GlobalConstant.h"
#include "data/AoiSkillData.h"

namespace Orvane {

BaseCoreData::BaseCoreData()
    : VxData(DataDefine::Core, true, false),
      forwardData(Make<ForwardData>()),
      posData(Make<PosData>()),
      attackBox(Make<HitBoxData>()),
      behitBox(Make<BeHitBoxData>()) {}

// Also called when a record that was taken out of its tree is added again: the nodes are kept.
void BaseCoreData::OnCreate() {
    AddData(posData);
    AddData(forwardData);
    AddData(attackBox);
    AddData(behitBox);
}

bool BaseCoreData::IsSingleMode() const { return !GlobalConstant::IS_NETWORK || mode == EntityMode::SINGLE; }

void BaseCoreData::SetIds(int64_t id) {
    set_id(id);
    posData->set_id(id);
    forwardData->set_id(id);
    attackBox->set_id(id);
    behitBox->set_id(id);
}

void BaseCoreData::Face(const Vector3& direction) {
    set_forward(direction);
    if (SqrLength(direction) >= 1e-10f) rotation = LookRotation(direction);
}

void BaseCoreData::Copy(BaseCoreData* target) const { CopyInto<BaseCoreData>(target); }

void BaseCoreData::CopyCommon(BaseCoreData& target) const {
    target.etype = etype;
    target.configID = configID;
    target.nickName = nickName;
    target.prof = prof;
    target.level = level;
    target.set_position(position());
    target.set_forward(forward());
    target.rotation = rotation;
}

void PlayerCoreData::Copy(BaseCoreData* target) const {
    auto* copy = CopyInto<PlayerCoreData>(target);
    if (!copy) return;
    copy->mapId = mapId;
    copy->isRobot = isRobot;
    copy->aiName = aiName;
    copy->magicalList = magicalList;
}

void DistributeCoreData::Copy(BaseCoreData* target) const { CopyInto<DistributeCoreData>(target); }

void DistributeCoreData::CopyCommon(BaseCoreData& target) const {
    BaseCoreData::CopyCommon(target);
    target.distData.bornPos = distData.bornPos;
    target.distData.groupId = distData.groupId;
    target.distData.pathId = distData.pathId;
    target.distData.distId = distData.distId;
}

void OutlookFightCoreData::Copy(BaseCoreData* target) const {
    if (auto* copy = CopyInto<MonsterCoreData>(target)) copy->magicalList = magicalList;
}

void NpcCoreData::Copy(BaseCoreData* target) const { CopyInto<NpcCoreData>(target); }

void DoodadCoreData::Copy(BaseCoreData* target) const {
    auto* copy = CopyInto<DoodadCoreData>(target);
    if (!copy) return;
    copy->ownerType = ownerType;
    copy->owner = owner;
    copy->doodadType = doodadType;
    copy->distData.sceneId = distData.sceneId;
    copy->distData.isToSpawnPos = distData.isToSpawnPos;
    copy->distData.toPos = distData.toPos;
    copy->distData.jumpId = distData.jumpId;
}

void PetCoreData::Copy(BaseCoreData* target) const {
    if (auto* copy = CopyInto<PetCoreData>(target)) copy->belongID = belongID;
}

void DeputyCoreData::Copy(BaseCoreData* target) const {
    if (auto* copy = CopyInto<DeputyCoreData>(target)) copy->magicalList = magicalList;
}

void PlantCoreData::Copy(BaseCoreData* target) const { CopyInto<PlantCoreData>(target); }

void DropCoreData::Copy(BaseCoreData* target) const {
    auto* copy = CopyInto<DropCoreData>(target);
    if (!copy) return;
    copy->ownerId = ownerId;
    copy->beginPos = beginPos;
}

void LootCoreData::Copy(BaseCoreData* target) const {    // without name, profession and level
    auto* copy = dynamic_cast<LootCoreData*>(target);
    if (!copy) return;
    copy->set_forward(forward());
    copy->rotation = rotation;
    copy->etype = etype;
    copy->configID = configID;
    copy->set_position(position());
    copy->param = param;
    copy->traceEid = traceEid;
    copy->targetPos = targetPos;
}

void FollowCoreData::Copy(BaseCoreData* target) const {
    if (auto* copy = CopyInto<FollowCoreData>(target)) copy->belongID = belongID;
}

void BulletCoreData::Copy(BaseCoreData* target) const {
    auto* copy = CopyInto<BulletCoreData>(target);
    if (!copy) return;
    copy->belongID = belongID;
    copy->skillID = skillID;
    copy->skillLvl = skillLvl;
    copy->skillData = skillData ? Make<AoiSkillData>() : nullptr;
    if (skillData) skillData->Copy(copy->skillData.get());
}

}
