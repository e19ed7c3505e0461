#include "data/GestSkillData.h"

#include "data/EntityTables.h"

namespace Orvane {

void GestSkillData::ChangeSkill(int32_t gestSkill, int32_t skillID) {
    mSKillChange[gestSkill] = skillID;
    EntityTables::AddGestSkill(gestSkill, skillID);
}

void GestSkillData::RemoveSkill(int32_t gestSkill) {
    mSKillChange.erase(gestSkill);
    mCdSkill.erase(gestSkill);
}

int32_t GestSkillData::GetSkill(int32_t gestSkill) const {
    auto skill = mSKillChange.find(gestSkill);
    return skill == mSKillChange.end() ? -1 : skill->second;
}

int32_t GestSkillData::GetCDSkill(int32_t gestSkill) {
    auto taken = mCdSkill.extract(gestSkill);
    return taken ? taken.mapped() : -1;
}

}
