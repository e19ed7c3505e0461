#pragma once
#include <map>
#include <memory>

#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BaseCoreData;

enum class SkillTriggerType : int32_t { OnSkillStart, OnSkillEnd, OnHit, OnBeHit, OnLoop };

// What a skill does beyond the usual, while it is cast.
class SpecialSkillData : public VxData {
public:
    SpecialSkillData() : VxData(DataDefine::SpecialSkill) {}

    void Trigger(SkillTriggerType type, VxData* data) {
        if (auto found = mDicNotify.find(type); found != mDicNotify.end()) found->second(data);
    }

    std::map<SkillTriggerType, OnDataNotify> mDicNotify;
};

class SkillFactory {
public:
    // Null when the row has no special skill.
    static std::shared_ptr<SpecialSkillData> CreateSkill(const std::shared_ptr<BaseCoreData>&, const FlxMap&) { return nullptr; }
};

}
