#pragma once
#include <unordered_map>

#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

enum class CDHandleType : int32_t { END, START, SPEED, CLEAR, SET_CD };

// The last command about cooldowns. Listeners are called at once for each.
class SkillCDData : public VxData {
public:
    SkillCDData() : VxData(DataDefine::SkillCD, true, false) {}

    void SpeedUp(float speed, CDHandleType type) { Tell(skillId, speed, type); }
    void Change(int32_t skillId, CDHandleType type) { Tell(skillId, speed, type); }
    void SetCD(int32_t skillId, float cd) { Tell(skillId, cd, CDHandleType::SET_CD); }
    void UpdateWillCdData(int32_t skillId, bool isWill) { _willCdData[skillId] = isWill; }

    float speed = 0;    // for SET_CD the cooldown in seconds
    int32_t skillId = 0;
    CDHandleType cdType{};
    std::unordered_map<int32_t, bool> _willCdData;    // true: the skill's cooldown is about to begin

private:
    void Tell(int32_t id, float value, CDHandleType type) {
        skillId = id;
        speed = value;
        cdType = type;
        DirtyData();
    }
};

}
