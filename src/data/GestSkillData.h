#pragma once
#include <algorithm>
#include <unordered_map>

#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// What buffs have changed about gesture skills. It has no listeners: the hero asks when it casts.
class GestSkillData : public VxData {
public:
    GestSkillData() : VxData(DataDefine::GestSkill, true, false) {}

    void AddTypePower(int32_t type, float value) { mTypeSkillPower[type] += value; }
    void RemoveTypePower(int32_t type, float value) { Lower(mTypeSkillPower, type, value); }
    void AddSkillPower(int32_t gestSkill, float value) { mSkillPower[gestSkill] += value; }
    void RemoveSkillPower(int32_t gestSkill, float value) { Lower(mSkillPower, gestSkill, value); }

    void ChangeSkill(int32_t gestSkill, int32_t skillID);    // skillID is cast in place of gestSkill
    void RemoveSkill(int32_t gestSkill);
    int32_t GetSkill(int32_t gestSkill) const;    // -1: nothing replaces it
    void AddCDSkill(int32_t gestSkill, int32_t skillID) { mCdSkill[gestSkill] = skillID; }
    int32_t GetCDSkill(int32_t gestSkill);    // returns the skill and forgets it; -1 if there is none

    std::unordered_map<int32_t, float> mSkillPower, mTypeSkillPower;
    std::unordered_map<int32_t, int32_t> mSKillChange;
    // Replaced skill, whose cooldown begins when its replacement is cast.
    std::unordered_map<int32_t, int32_t> mCdSkill;

private:
    static void Lower(std::unordered_map<int32_t, float>& powers, int32_t key, float value) {
        if (auto power = powers.find(key); power != powers.end()) power->second = std::max(power->second - value, 0.0f);
    }
};

}
