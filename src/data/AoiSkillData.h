#pragma once
#include <vector>

#include "base/Vector.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// The skill cast in progress; the server is told what stands here.
class AoiSkillData : public VxData {
public:
    AoiSkillData() : VxData(DataDefine::AoiSkill, true, false) {}

    void Copy(AoiSkillData* target) const {    // without reqList and bullet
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

    int32_t skillID = 0, skillLvl = 0, skillType = 0;
    int32_t seed = 0;       // of its random numbers
    int32_t canMove = 0;    // other than 0: its caster may move meanwhile
    std::vector<int64_t> targetList;
    std::vector<int64_t> reqList;    // targets whose properties the server is to send again
    Vector3 pos, forward;            // of the caster when it began
    int32_t step = 0;                // the check box
    int32_t bullet = 0;
};

}
