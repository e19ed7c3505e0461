/*
 * Answers who is near an entity: targets to attack, fighters of one side or both, or team mates.
 * The searches walk the ids that the asker's PosData lists for a radius, and each applies its own
 * filters to the entities found. The returned vectors hold plain pointers that don't keep the
 * entities alive.
 */
#include "context/SceneHelper.h"
#include "data/BaseCoreData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"

// EntityData: finds the entities around.
namespace Orvane {

namespace {
    // Ids without entity data are skipped. A return inside the callback passes over just that
    // entity, and the walk goes on.
    template <class Each> void ForAround(EntityData& asker, float radius, Each&& each) {
        auto& ids = asker.GetPosData()->GetAroundList(radius);
        for (size_t i = 0; i < ids.size(); ++i)
            if (EntityData* found = SceneHelper::GetEntityData(ids[i])) each(*found);
    }

    // Entities in SINGLE mode (simulated here) and in MULT mode (the server's) don't see each other; the hero sees
    // both.
    bool IsInWorldOf(EntityData& asker, EntityData& target, bool isHeros) {
        // isHeros counts only when the modes differ and the asker isn't in SINGLE mode.
        if (asker.GetMode() == target.GetMode()) return true;
        return asker.IsSingleMode() ? target.coreData->etype == EntityType::HERO : isHeros;
    }
}

std::vector<PosData*> EntityData::GetAllAround(float radius) {
    std::vector<PosData*> found;
    ForAround(*this, radius, [&](EntityData& target) {
        if (!target.isForbid()) found.push_back(target.GetPosData());
    });
    return found;
}

std::vector<PosData*> EntityData::GetAttackList(float radius, bool checkHide) {
    std::vector<PosData*> found;
    GetAttackList(radius, checkHide, found);
    return found;
}

// Appends to found without clearing it, so the results of several searches can be gathered in one
// list. Here the hero's bullets see both modes as the hero does; in GetArounds they don't.
void EntityData::GetAttackList(float radius, bool checkHide, std::vector<PosData*>& found, const HitBoxData* box) {
    bool isHeros = coreData->etype == EntityType::HERO || coreData->etype == EntityType::HERO_BULLET;
    ForAround(*this, radius, [&](EntityData& target) {
        if (box && !box->IsCollide(target.coreData->behitBox->GetBound())) return;
        if (target.isForbid() || !IsInWorldOf(*this, target, isHeros) || (checkHide && target.IsHideState())) return;
        if (target.AsFight() && target.IsSoulState()) return;
        // A player with isPhase or isStory at 1 is no target; the return leaves the callback, not
        // just the inner loop.
        if (target.coreData->etype == EntityType::PLAYER)
            for (const char* own : {"isPhase", "isStory"})
                if (target.coreProp->GetIntProp(own, true) == 1) return;
        if (IsEnemy(&target)) found.push_back(target.GetPosData());
    });
}

std::vector<FightData*> FightData::GetArounds(float radius, int32_t type, bool checkHide) {
    std::vector<FightData*> found;
    ForAround(*this, radius, [&](EntityData& target) {
        FightData* fight = target.AsFight();
        if (!fight || fight->IsSoulState() || !IsInWorldOf(*this, target, coreData->etype == EntityType::HERO)) return;
        // Type 0 takes both sides, 2 only enemies, any other value only those who aren't: with
        // type 1 an enemy gives true != false and is left out.
        if (type != 0 && IsEnemy(fight) != (type == 2)) return;
        if (type == 2 && checkHide && fight->IsHideState()) return;
        found.push_back(fight);
    });
    return found;
}

bool PlayerData::IsTeamMember(EntityData* target) {
    if (!target) return false;
    int64_t team = coreProp->GetLongProp("teamId");
    // Team 0 means no team, so two players without one don't match, but a player always matches
    // himself.
    return target->id() == mID || (team != 0 && team == target->coreProp->GetLongProp("teamId"));
}

std::vector<FightData*> PlayerData::GetAroundTeam(float radius) {
    std::vector<FightData*> found;
    int64_t team = coreProp->GetLongProp("teamId");
    if (team == 0) return found;
    ForAround(*this, radius, [&](EntityData& target) {
        PlayerData* player = target.AsPlayer();
        if (player && player->coreProp->GetLongProp("teamId") == team) found.push_back(player);
    });
    return found;
}

std::vector<PosData*> PlayerData::GetAroundTeam() {
    std::vector<PosData*> found;
    for (FightData* player : GetAroundTeam(0)) found.push_back(player->GetPosData());
    return found;
}

}
