#pragma once
#include <map>
#include <memory>
#include <string>

#include "base/Value.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BaseCoreData;

enum class SkillTriggerType : int32_t { OnSkillStart, OnSkillEnd, OnHit, OnBeHit, OnLoop };

// What a skill does beyond its table columns, while it is cast. Each kind is a subclass that registers its reactions in
// mDicNotify.
class SpecialSkillData : public VxData {
public:
    SpecialSkillData(const std::shared_ptr<BaseCoreData>& core, Value config);

    void Trigger(SkillTriggerType type, VxData* data) {
        if (auto found = mDicNotify.find(type); found != mDicNotify.end()) found->second(data);
    }

    Ref<BaseCoreData> mCoreData;    // core record of the entity that casts it
    Value mConfigData;              // the parameters of the skill's row
    std::map<SkillTriggerType, OnDataNotify> mDicNotify;
    double mLastLoopTime = 0;
};

class SkillFactory {
public:
    using Kind = std::shared_ptr<SpecialSkillData> (*)(const std::shared_ptr<BaseCoreData>& core, Value config);

    // Makes the kind that the row's "specialSkillClass" names. Null if the row has no special skill.
    static std::shared_ptr<SpecialSkillData> CreateSkill(const std::shared_ptr<BaseCoreData>& core, const FlxMap& row);

    static inline auto& kinds = *new std::map<std::string, Kind, std::less<>>;    // by name: "Dash" makes a DashData
};

}
