#include "data/SpecialSkillData.h"

#include "base/Json.h"
#include "data/BaseCoreData.h"

namespace Orvane {

SpecialSkillData::SpecialSkillData(const std::shared_ptr<BaseCoreData>& core, Value config)
    : VxData(DataDefine::SpecialSkill), mCoreData(core.get()), mConfigData(std::move(config)) {}

std::shared_ptr<SpecialSkillData> SkillFactory::CreateSkill(const std::shared_ptr<BaseCoreData>& core,
                                                            const FlxMap& row) {
    std::string_view text = row["specialSkillData"].AsString();
    Value config;
    if (!core || text.empty() || !Json::TryParse(text, config)) return nullptr;
    auto kind = kinds.find(row["specialSkillClass"].AsString());
    return kind == kinds.end() ? nullptr : kind->second(core, std::move(config));
}

}
