#include <algorithm>
#include <array>
#include <cmath>

#include "base/Borrowed.h"
#include "components/VxAttack.h"
#include "components/VxModel.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/DamageHelper.h"
#include "data/EntityHandlers.h"
#include "data/OutLookData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "engine/objects/SceneObject.h"
#include "entities/ActionBoxes.h"
#include "entities/EntityUtil.h"
#include "entities/FightEntity.h"

namespace Orvane {

namespace {
    enum class SelectType : int32_t { NONE, ALL, ENEMY, TEAM, SELF, SELF_TEAM };
    constexpr float MIN_SEARCH_RADIUS = 15;

    // The search radius and angle are the second and third number of "triggerDistance".
    float SearchRadius(const FlxMap& skill) { return skill["triggerDistance"].AsVector()[1].AsFloat(); }
    float SearchAngle(const FlxMap& skill) { return skill["triggerDistance"].AsVector()[2].AsFloat(); }

    EntityData* OwnerOf(PosData* pos) {
        auto* core = dynamic_cast<BaseCoreData*>(pos->parent());
        return core ? dynamic_cast<EntityData*>(core->parent()) : nullptr;
    }

    // Keeps the `count` ids nearest to the hero, nearest first. Entities without data count as far away.
    void KeepNearest(std::vector<int64_t>& ids, size_t count) {
        struct Found {
            float distance;
            size_t index;
            int64_t id;
        };
        std::array<Found, FightEntity::MAX_ATTACK_NUM> found;
        for (size_t i = 0; i < ids.size(); ++i) {
            EntityData* data = SceneHelper::GetEntityData(ids[i]);
            found[i] = {data ? data->GetPosData()->toHeroDis : INFINITY, i, ids[i]};
        }
        std::sort(found.begin(), found.begin() + ids.size(), [](const Found& a, const Found& b) {
            return std::tie(a.distance, a.index) < std::tie(b.distance, b.index);
        });
        ids.resize(count);
        for (size_t i = 0; i < count; ++i) ids[i] = found[i].id;
    }
}

std::shared_ptr<const ActionBoxes> FightEntity::CurrentBoxes() const {
    return EntityUtil::GetActionBoxes(mActionModel, mMotionConfig, mEntityData->outlook->rideModelId());
}

void FightEntity::OnMotionKey(int64_t type, int32_t index) {
    FightData* data = mFightData;
    if (mMotionConfig.length() == 0 || !data) return;
    switch (KeyFrameType(type)) {
        case KeyFrameType::CHECK_BOX: {
            auto boxes = CurrentBoxes();
            if (mIsNetwork() || size_t(index) >= boxes->checks.size()) return;
            const CheckBoxStruct& box = boxes->checks[size_t(index)];
            ActiveCheckBox(box, index, mMotionConfig["isCheckOneTime"].AsBool());
            GenTargetList(*data->aoiSkillData);
            data->skillHandler->skillData = data->aoiSkillData;
            return OnCheckBox(box, index);
        }
        case KeyFrameType::HIT_BOX: {
            auto boxes = CurrentBoxes();
            if (IsLocalFight() && size_t(index) < boxes->hits.size()) ActiveAttackBox(boxes->hits[size_t(index)]);
            return;
        }
        case KeyFrameType::BULLET: return ShootBullet(index);
        case KeyFrameType::RECORD_NEXT: return UseAutoNextSkill();
        default: return BaseEntity::OnMotionKey(type, index);
    }
}

void FightEntity::ActiveCheckBox(const CheckBoxStruct& box, int32_t step, bool isCheckOneTime) {
    CheckBoxStruct active = box;
    if (box.targetCheck) {
        if (mNeerTargetID < 0 && mSkillConfig.length() != 0)
            if (PosData* found = GetNeerTarget(SearchRadius(mSkillConfig), SearchAngle(mSkillConfig), true))
                mNeerTargetID = found->id();
        if (mNeerTargetID > 0) {
            Transform* target = GetTargetTransform();
            if (!target) return;
            float scale = transform() ? transform()->lossyScale().z : 1;    // the box is scaled with the model
            active.hitBoxCenter.z = Distance(position(), target->position()) / (scale > 0 ? scale : 1);
        }
    }
    mAttack->ActiveBox(active, isCheckOneTime && step != 0);
}

void FightEntity::GenTargetList(AoiSkillData& record) {
    record.targetList.clear();
    record.reqList.clear();
    FightData* owner = GetFightData();
    if (mSkillConfig.length() == 0 || !owner || !mFightData) return;
    HitBoxData& attackBox = *mFightData->coreData->attackBox;
    attackBox.SetBound(mAttack->bound());
    PlayerData* player = owner->AsPlayer();
    Borrowed around(mAround);
    auto type = SelectType(mSkillConfig["selectType"].AsInt());
    switch (type) {
        case SelectType::NONE:
        case SelectType::ENEMY:
            mFightData->GetAttackList(std::max(SearchRadius(mSkillConfig), MIN_SEARCH_RADIUS), false, *around,
                                      &attackBox);
            break;
        case SelectType::ALL: *around = mFightData->GetAllAround(0); break;
        case SelectType::TEAM:
        case SelectType::SELF_TEAM:
            if (!player) return;
            *around = player->GetAroundTeam();
            if (type == SelectType::SELF_TEAM) around->push_back(owner->GetPosData());
            break;
        case SelectType::SELF: *around = {owner->GetPosData()}; break;
        default: return;
    }

    record.skillID = mSkillConfig["id"].AsInt();
    record.seed = DamageHelper::randomseed();
    record.pos = position();
    record.forward = forward();
    for (PosData* pos : *around) {
        EntityData* target = OwnerOf(pos);
        if (!target || target->isForbid() || !attackBox.IsCollide(target->coreData->behitBox->GetBound())) continue;
        int64_t id = target->id();
        if (mAttack->IsWork(id)) continue;
        record.targetList.push_back(id);
        if (PropData& props = *target->propertyData(); target->AsFight() && props.IsNeedReq() && props.CanReq()) {
            record.reqList.push_back(id);    // asks the server to send this target's properties with its reply
            props.SetReqTime();
        }
        if (record.targetList.size() == MAX_ATTACK_NUM) break;
    }

    int32_t quantity = mSkillConfig["targetQuantity"].AsInt();
    if (quantity <= 0 || record.targetList.size() <= size_t(quantity)) return;
    KeepNearest(record.targetList, size_t(quantity));
    if (mNeerTargetID != -1 && !std::ranges::count(record.targetList, mNeerTargetID))
        record.targetList.back() = mNeerTargetID;
}

PosData* FightEntity::GetNeerTarget(float searchRadius, float searchAngle, bool isCheckHide) {
    if (!mFightData) return nullptr;
    Vector3 own = position(), ahead = forward();
    PosData *nearest = nullptr, *inFront = nullptr;
    float nearestDistance = INFINITY, frontDistance = INFINITY;
    Borrowed around(mAround);
    mFightData->GetAttackList(0, isCheckHide, *around);
    for (PosData* target : *around) {
        Vector3 way = target->GetPos() - own;
        float distance = Distance(EntityUtil::GetPositionIgnoreY(way), {});
        if (distance > searchRadius) continue;
        if (distance < nearestDistance) {
            nearest = target;
            nearestDistance = distance;
        }
        if (distance < frontDistance && AngleBetween(ahead, way) < searchAngle / 2) {
            inFront = target;
            frontDistance = distance;
        }
    }
    return inFront ? inFront : nearest;
}

Transform* FightEntity::GetTargetTransform() {
    if (!mFightData) return nullptr;
    int64_t id = 0;
    EntityData* locked = mNeerTargetID > 0 ? SceneHelper::GetEntityData(mNeerTargetID) : nullptr;
    if (locked && locked->AsFight() && !locked->IsHideState()) {
        id = mNeerTargetID;
    } else if (!mIsNetwork() && mSkillConfig.length() != 0) {
        PosData* found = GetNeerTarget(SearchRadius(mSkillConfig), SearchAngle(mSkillConfig), true);
        if (found) id = found->id();
    }
    if (id == 0 && mType != EntityType::HERO) {    // the hero's own list is meant for the server
        auto& command = mFightData->skillHandler->skillData;
        auto& targets = (command ? command : mFightData->aoiSkillData)->targetList;
        if (!targets.empty()) id = targets[0];
    }
    auto* view = id != 0 ? SceneHelper::GetObjectById<BaseEntity>(id) : nullptr;
    return view ? view->transform() : nullptr;
}

void FightEntity::ShootBullet(int32_t index) {
    if (mType != EntityType::HERO && !(SceneHelper::CanShowEffect() && SceneHelper::CanShowPlayerEffect())) return;
    FlxMap row = mMotionConfig["bullet"].AsVector()[index].AsMap();
    if (row.length() == 0 || mSkillConfig.length() == 0) return;
    BulletStruct bullet(row);
    Transform* anchor = transform();
    Vector3 offset = bullet.relativePos;
    Transform* other = bullet.findWeekBuddy ? GetWeekBuddyTransform()
                       : bullet.targetCheck ? GetTargetTransform()
                                            : nullptr;
    if (other) {
        anchor = other;
        offset = {};
    }
    if (!anchor) return;

    auto core = Make<BulletCoreData>();
    core->configID = bullet.bulletId;
    core->etype = mType == EntityType::HERO ? EntityType::HERO_BULLET : EntityType::BULLET;
    core->belongID = id();
    core->skillID = mSkillConfig["id"].AsInt();
    core->skillLvl = mFightData->aoiSkillData->skillLvl;
    core->skillData = Make<AoiSkillData>();
    mFightData->aoiSkillData->Copy(core->skillData.get());
    core->set_position(anchor->TransformPoint(offset));
    core->rotation = anchor->rotation() * FromEuler(bullet.relativeRot);
    CreateBullet(core);
}

void FightEntity::CreateBullet(const std::shared_ptr<BulletCoreData>& core) {
    // AddCreateData creates the bullet at once, in SINGLE mode; then it is given this entity's mode.
    EntityMode own = mode();
    mFightData->createHandler->AddCreateData(core);
    if (EntityData* bullet = SceneHelper::GetEntityData(core->id())) bullet->SetMode(own);
    else core->mode = own;
}

}
