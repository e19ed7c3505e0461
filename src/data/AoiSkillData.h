#pragma once
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

class FightData;

// The skill that an entity is casting. Requests to the server are filled from it.
class AoiSkillData : public VxData {
public:
    AoiSkillData() : VxData(DataDefine::AoiSkill, true, false) {}

    void Copy(AoiSkillData* target) const {    // all but reqList and bullet
        if (!target) return;
        target->canMove = canMove;
        target->skillID = skillID;
        target->skillLvl = skillLvl;
        target->skillType = skillType;
        target->seed = seed;
        target->pos = pos;
        target->forward = forward;
        target->step = step;
        target->targetList = targetList;
    }

    void Send() const;    // asks the server for the cast; leaves out targets that exist only in this client
    // Asks the server for the properties of the attacker and the targets, if they are out of date. Puts the targets
    // that exist into targetList.
    void QueryTargets(const std::vector<int32_t>& targets, FightData& attacker);

    int32_t skillID = 0, skillLvl = 0, skillType = 0;
    int32_t seed = 0;       // random number of the cast, sent with the request
    int32_t canMove = 0;    // not 0: the caster may move while it casts
    std::vector<int64_t> targetList;
    std::vector<int64_t> reqList;    // targets whose properties the server is to send again
    Vector3 pos, forward;            // where the caster stood when the cast began
    int32_t step = 0;                // number of the check box that was reached last, from 1
    int32_t bullet = 0;
};

}
