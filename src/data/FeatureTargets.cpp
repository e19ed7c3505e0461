#include <algorithm>

#include "context/SceneHelper.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/FeatureData.h"
#include "data/FightKinds.h"
#include "data/PlayerData.h"

// FeatureData::GetTargets: the entities that a condition or an effect of a feature is about.
namespace Orvane {

namespace {
    FightData* OwnerOf(FightData* pet) {
        auto* data = dynamic_cast<PetData*>(pet);
        return data ? FighterOf(SceneHelper::GetEntityData(data->belongID())) : nullptr;
    }
    FightList One(FightData* data) { return data ? FightList{data} : FightList(); }
    FightList AnyOf(const FightList& list) {
        return list.empty() ? list : One(list[size_t(RandomHelper::RandomInt(int32_t(list.size()), 0))]);
    }
    FightList TeamOf(FightData* data, float area) {
        PlayerData* player = PlayerOf(data);
        return player ? player->GetAroundTeam(area) : FightList();
    }
    template <class Is> FightList Those(const std::vector<PosData*>& around, Is&& is) {
        FightList found;
        for (PosData* pos : around)
            if (FightData* data = FighterOf(SceneHelper::GetEntityData(pos->id())); data && is(data))
                found.push_back(data);
        return found;
    }
    template <class Is> FightList Those(const FightList* list, Is&& is) {
        FightList found;
        if (list) std::copy_if(list->begin(), list->end(), std::back_inserter(found), is);
        return found;
    }
}

FightList FeatureData::GetTargets(EffectTargetType type, FightData* self, FightData* target, int32_t area,
                                  const FightList* targetList) {
    using enum EffectTargetType;
    float radius = float(area);
    auto isPlayer = [](FightData* data) { return data->AsPlayer() != nullptr; };
    auto isMonster = [](FightData* data) { return data->coreData->etype == EntityType::MONSTER; };
    switch (type) {
        case SELF: return One(self);
        case TARGET: return targetList ? *targetList : One(target);
        case TEAM: return TeamOf(self, radius);
        case ALL_ATTACK: return self->GetArounds(radius, 2, false);
        case RANDOM_ATTACK: return AnyOf(Those(self->GetAttackList(radius, true), [](FightData*) { return true; }));
        case SELF_TEAM: {
            FightList team = TeamOf(self, radius);
            if (std::find(team.begin(), team.end(), self) == team.end()) team.push_back(self);
            return team;
        }
        case TARGET_OWNER: return One(OwnerOf(self));
        case TARGET_OWNER_TEAM: return TeamOf(OwnerOf(self), radius);
        case TARGET_ENEMY: return Those(targetList, [&](FightData* data) { return self->IsEnemy(data); });
        case TARGER_TEAM: {
            PlayerData* player = self->AsPlayer();
            return Those(targetList, [&](FightData* data) { return player && player->IsTeamMember(data); });
        }
        case SELF_PET:
            for (FightData* data : isPlayer(self) ? self->GetAroundFriend(radius) : FightList())
                if (OwnerOf(data) == self) return One(data);
            return {};
        case ALL_PLAYER: return Those(self->GetAttackList(radius, true), isPlayer);
        case RANDOM_ATTACK_PLAYER: return AnyOf(Those(self->GetAttackList(radius, true), isPlayer));
        case ALL_MONSTER: return Those(self->GetAllAround(radius), isMonster);
        case RANDOM_MONSTER:
            return AnyOf(
                Those(self->GetAllAround(radius), [&](FightData* data) { return data != self && isMonster(data); }));
        default: return {};
    }
}

}
