#include "entities/EntityUtil.h"

#include <map>
#include <unordered_map>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/ArithParser.h"
#include "data/EntityData.h"
#include "data/PropData.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"
#include "scene/SceneHelper.h"

namespace Orvane {

namespace {
    auto& propNotify = *new std::unordered_map<int32_t, std::vector<std::string>>;

    // By skill and level.
    std::map<std::pair<int32_t, int32_t>, FlxMap>& GestSkills() {
        static auto& skills = *new std::map<std::pair<int32_t, int32_t>, FlxMap>;
        if (!skills.empty()) return skills;
        FlxMap rows = ConfigHelper::GetFlxConfigValue("initiative_skill_level").AsMap();
        for (int32_t i = 0; i < rows.length(); ++i) {
            FlxMap row = rows.ValueAt(i).AsMap();
            if (row.length() == 0) continue;
            int32_t id = row["exprId"].AsInt(), level = row["level"].AsInt();
            if (skills.emplace(std::pair(id, level), row).second) continue;
            LogHelper::Warning(
                Format("gest_skill.txt  have same id & lvl key = {0}_{1}, it's error ! please check it !!", id, level));
        }
        return skills;
    }

    // A number as it stands, a formula by its result.
    Value NumberOf(const FlxValue& cell) {
        Value value = cell.ToValue();
        if (!value.IsText() || ParseNumber<double>(value.text())) return value;
        return EntityUtil::monsterPropParser().Parse(value.text());
    }
}

float EntityUtil::GetReversionDuration() {
    if (mReversionDuration == 0) mReversionDuration = ParamConfigHelper::GetFloat("reversionDuration");
    return mReversionDuration;
}

// "0-monsterProps-0": the second kind's are in the parameter "monsterProps".
void EntityUtil::LoadPropNotifyData() {
    int32_t type = 0;
    for (auto& key : Split(ParamConfigHelper::GetString("entityPropNotify"), "-")) {
        ++type;
        if (key != "0") propNotify[type] = Split(ParamConfigHelper::GetString(key), "-");
    }
}

const std::vector<std::string>* EntityUtil::GetPropNotifyDic(int32_t entityType) {
    if (propNotify.empty()) LoadPropNotifyData();
    auto found = propNotify.find(entityType);
    return found == propNotify.end() ? nullptr : &found->second;
}

DefalutParser& EntityUtil::monsterPropParser() {
    static auto& parser = *new DefalutParser;
    return parser;
}

void EntityUtil::ParseMonsterProp(const FlxMap& monsterCfg, EntityData* entitydata, bool force, bool isBuffMonster) {
    if (!entitydata || monsterCfg.length() == 0) return;
    bool isSingle = entitydata->IsSingleMode();
    if (!force && !isSingle && !SceneHelper::IsOldAysnMode()) return;
    auto props = entitydata->mCurProp;
    int32_t level = monsterCfg["monsterLevel"].AsInt();
    props->SetProp("monsterType", monsterCfg["monsterType"].AsInt());
    props->SetProp("level", isBuffMonster ? SceneHelper::GetHeroLvl(level) : level);
    if (!isSingle) return;
    props->SetProp("hpMax", monsterCfg["isUseFormula"].AsBool() ? NumberOf(monsterCfg["base_hpMax"]) : Value(10000));
    props->SetProp("speed", NumberOf(monsterCfg["base_speed"]));
    props->SetProp("hp", props->GetLongProp("hpMax"));
}

FlxMap EntityUtil::GetGestSkill(int32_t exprId, int32_t skillLvl) {
    FlxMap row = ConfigHelper::GetFlxConfig("expression_skill", exprId);
    if (row.length() == 0) return row;
    int32_t id = row["id"].AsInt();
    for (auto* head : {"headInputSkill", "headPartSkill"})
        if (int32_t first = row[head].AsInt(); first > 0) id = first;
    auto skill = GestSkills().find({id, skillLvl});
    return skill == GestSkills().end() ? FlxMap() : skill->second;
}

void EntityUtil::AddGestSkill(int32_t skillID, int32_t changeSkill) {
    auto& skills = GestSkills();
    if (skills.contains({changeSkill, 1})) return;
    for (int32_t level = 1; level <= 10; ++level)
        if (auto skill = skills.find({skillID, level}); skill != skills.end())
            skills[{changeSkill, level}] = skill->second;
}

}
