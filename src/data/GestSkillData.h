#pragma once
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// What buffs have changed about gesture skills.
class GestSkillData : public VxData {
public:
    GestSkillData() : VxData(DataDefine::GestSkill, true, false) {}
};

}
