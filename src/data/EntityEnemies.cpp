#include <algorithm>

#include "base/Enum.h"
#include "base/Text.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/FightKinds.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "resources/ParamConfigHelper.h"

// EntityData and its subclasses: who is an enemy of whom.
namespace Orvane {

namespace {
    bool TakesNoSide(EntityData* entity) { return entity->camp() == Camp::None; }
    bool IsInSafeArea(EntityData* entity) { return entity->coreProp->GetIntProp("isSafeArea", true) == 1; }
    // Both have the same id in this property (0: in no group).
    bool Share(const char* group, EntityData* a, EntityData* b) {
        int64_t id = a->coreProp->GetLongProp(group);
        return id != 0 && id == b->coreProp->GetLongProp(group);
    }
    bool IsPet(EntityData* entity) { return entity->coreData->etype == EntityType::PET; }
    bool IsBullet(EntityData* entity) {
        int32_t type = entity->coreData->etype;
        return type == EntityType::BULLET || type == EntityType::HERO_BULLET;
    }
    // Pets and bullets are nobody's enemies; their owners can be.
    bool CanBeEnemy(EntityData* target) {
        return target && !TakesNoSide(target) && !IsPet(target) && !IsBullet(target);
    }
    int64_t OwnerOf(EntityData* entity) {    // 0: it isn't a pet or bullet, or is gone
        if (auto* pet = dynamic_cast<PetData*>(entity)) return pet->belongID();
        auto* bullet = dynamic_cast<BulletData*>(entity);
        return bullet ? bullet->belongID() : 0;
    }
    // Wrong data may let pets and bullets own each other: the question who is an enemy would never end.
    bool IsOwnedInCircle(EntityData* entity) {
        std::vector<int64_t> owners;
        for (int64_t owner = OwnerOf(entity); owner != 0; owner = OwnerOf(SceneHelper::GetEntityData(owner))) {
            if (std::ranges::count(owners, owner)) return true;
            owners.push_back(owner);
        }
        return false;
    }
    bool IsOwnersEnemy(int64_t ownerId, EntityData* target) {
        if (!CanBeEnemy(target) || target->id() == ownerId) return false;
        EntityData* owner = SceneHelper::GetEntityData(ownerId);
        return owner && !IsOwnedInCircle(owner) && owner->IsEnemy(target);
    }
}

bool BulletData::IsEnemy(EntityData* target) { return IsOwnersEnemy(belongID(), target); }
bool PetData::IsEnemy(EntityData* target) {
    return target && !IsInSafeArea(target) && IsOwnersEnemy(belongID(), target);
}

bool DeputyData::IsEnemy(EntityData* target) {
    return CanBeEnemy(target) && !TakesNoSide(this) && target->id() != mID && !IsInSafeArea(target) &&
           camp() != target->camp();
}

bool MonsterData::IsEnemy(EntityData* target) {
    if (!CanBeEnemy(target) || TakesNoSide(this)) return false;
    bool isNpc = target->coreData->etype == EntityType::NPC;
    if ((camp() == Camp::Yan || camp() == Camp::Huang) && !isNpc) return camp() != target->camp();
    return !isNpc && !Share("gangId", this, target) && camp() != target->camp() && !Share("teamId", this, target);
}

bool OutlookFightData::IsEnemy(EntityData* target) {
    bool isOneToo = CanBeEnemy(target) && target->coreData->etype == EntityType::OUTLOOK_FIGHT;
    return isOneToo && !TakesNoSide(this) && camp() != target->camp();
}

bool PlayerData::IsEnemy(EntityData* target) {
    if (!CanBeEnemy(target) || TakesNoSide(this) || target->id() == mID || Share("teamId", this, target)) return false;
    bool isSameGang = Share("gangId", this, target), isOtherCamp = camp() != target->camp();
    auto isSpecial = [](EntityData* data) {
        return PkMode(data->coreProp->GetIntProp("pkMode", true)) == PkMode::Special;
    };
    if (isSpecial(this) && isSpecial(target))
        return target->coreData->etype != EntityType::NPC && isOtherCamp && !IsInSafeArea(target);
    if (PlayerData* player = target->AsPlayer()) return IsEnemyPlayer(*player, isSameGang);
    return target->coreData->etype == EntityType::MONSTER && isOtherCamp && !isSameGang;
}

bool PlayerData::IsEnemyPlayer(PlayerData& target, bool isSameGang) {
    int32_t openLevel = ParamConfigHelper::GetInt("pkOpenLevel", 0);
    if (IsInSafeArea(&target)) return false;
    if (coreProp->GetIntProp("level", true) <= openLevel || target.coreProp->GetIntProp("level", true) <= openLevel)
        return false;
    if (std::find(mFightBackList.begin(), mFightBackList.end(), target.id()) != mFightBackList.end())
        return !isSameGang;
    if (coreProp->GetIntProp("evil", true) >= ParamConfigHelper::GetInt("evilValueThreshold", 0)) return false;
    auto mode = PkMode(coreProp->GetIntProp("pkMode", true));
    switch (mode) {
        case PkMode::Peace: return false;
        case PkMode::Kill: return !isSameGang;
        case PkMode::Family: return !isSameGang && PkMode(target.coreProp->GetIntProp("pkMode", true)) != PkMode::Peace;
        default: LogHelper::Warning(Format("checkIsEnemy: unknow pkMode = {0}", NameOf(mode))); return false;
    }
}

}
