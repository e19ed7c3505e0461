#pragma once
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// Commands about cooldowns.
class SkillCDData : public VxData {
public:
    SkillCDData() : VxData(DataDefine::SkillCD, true, false) {}
};

}
