#include "entities/EntityUtil.h"

#include <unordered_map>

#include "base/Text.h"
#include "data/ArithParser.h"
#include "data/EntityData.h"
#include "data/PropData.h"
#include "resources/ParamConfigHelper.h"
#include "scene/SceneHelper.h"

namespace Orvane {

namespace {
    auto& propNotify = *new std::unordered_map<int32_t, std::vector<std::string>>;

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

}
