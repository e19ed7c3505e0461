#pragma once
#include <algorithm>

#include "data/FightData.h"

namespace Orvane {

class PlayerData : public FightData {
public:
    using FightData::FightData;

    void OnCreate() override;
    void Init() override;
    void UpdatePropData() override;
    bool isShowEffect() const override { return mIsShowEffect; }
    void set_isShowEffect(bool isShown) override { ChangeShowEffect(mIsShowEffect, isShown); }
    PlayerData* AsPlayer() override { return this; }
    bool IsEnemy(EntityData* target) override;

    void AddFightBack(int64_t id) { Add(mFightBackList, id); }
    void RemoveFightBack(int64_t id) { std::erase(mFightBackList, id); }
    void AddBeFightBack(int64_t id) { Add(mBeFightBackList, id); }
    void RemoveBeFightBack(int64_t id) { std::erase(mBeFightBackList, id); }

    bool IsTeamMember(EntityData* target);                  // true for itself, too
    std::vector<FightData*> GetAroundTeam(float radius);    // players of its team around it; empty without a team
    std::vector<PosData*> GetAroundTeam();

    bool isRide = false, isMagicFightMount = false;    // isMagicFightMount: the mount fights, too
    bool isThrone = false;
    std::vector<int64_t> mFightBackList;      // players that have attacked it, which it may attack in any PK mode
    std::vector<int64_t> mBeFightBackList;    // players that it has attacked, which may attack it
    // Property "isPhase"; while it is 1, nobody can attack the player.
    Ref<PropBaseData> phaseData;
    bool mIsShowEffect = true;

private:
    static void Add(std::vector<int64_t>& list, int64_t id) {
        if (std::find(list.begin(), list.end(), id) == list.end()) list.push_back(id);
    }
    bool IsEnemyPlayer(PlayerData& target, bool isSameGang);
};

}
