#include "data/EntityTables.h"

#include <map>
#include <unordered_map>

#include "base/Text.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "core/MathHelper.h"
#include "core/RandomHelper.h"
#include "data/ArithParser.h"
#include "data/EntityConfig.h"
#include "data/EntityData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    auto& propNotify = *new std::unordered_map<int32_t, std::vector<std::string>>;

    auto& skills = *new std::map<std::pair<int32_t, int32_t>, FlxMap>;    // by skill id and level
    auto& defaultModels = *new std::unordered_map<int32_t, int32_t>;      // by EntityType
    int32_t defaultMagicID = 0, defaultMountID = 0, defaultBossID = 0;
    float reversionDuration = 0;
    auto& magicLists = *new std::unordered_map<int32_t, std::vector<FlxMap>>;    // by MagicType * 100 + profession
    auto& singlePhaseDamage = *new std::vector<std::string>;

    int32_t Known(int32_t& value, const char* parameter) {
        return value != 0 ? value : value = ParamConfigHelper::GetInt(parameter, 0);
    }

    std::map<std::pair<int32_t, int32_t>, FlxMap>& GestSkills() {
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

    // The parameter "entityPropNotify" names one parameter for each EntityType, as in "0-monsterProps-0"; that
    // parameter lists the properties. 0: none.
    void LoadPropNotifyData() {
        int32_t type = 0;
        for (auto& key : Split(ParamConfigHelper::GetString("entityPropNotify"), "-")) {
            ++type;
            if (key != "0") propNotify[type] = Split(ParamConfigHelper::GetString(key), "-");
        }
    }

    // A number is returned as it is, a formula is calculated.
    Value NumberOf(const FlxValue& cell) {
        Value value = cell.ToValue();
        if (value.IsText()) {
            std::string text = value.text();
            if (auto whole = ParseNumber<int64_t>(text)) value = *whole;
            else if (auto real = ParseNumber<double>(text)) value = *real;
            else value = EntityTables::monsterPropParser().Parse(text);
        }
        return MathHelper::NarrowNumber(std::move(value));
    }
}

void EntityTables::ClearAll() {
    reversionDuration = 0;
    defaultMagicID = defaultMountID = defaultBossID = 0;
    defaultModels.clear();
    skills.clear();
    magicLists.clear();
    propNotify.clear();
    singlePhaseDamage.clear();
}

int32_t EntityTables::GetDefaultMagicID() { return Known(defaultMagicID, "defaultMagicID"); }
int32_t EntityTables::GetDefaultMountID() { return Known(defaultMountID, "defaultMountID"); }
int32_t EntityTables::GetDefaultBossID() { return Known(defaultBossID, "defaultBossID"); }

int32_t EntityTables::GetDefaultModelID(int32_t entityType) {
    if (defaultModels.empty()) {
        int32_t type = 0;
        for (auto& id : Split(ParamConfigHelper::GetString("defaultModelIDs"), "-")) {
            ++type;
            if (auto model = ParseNumber<int32_t>(id)) defaultModels[type] = *model;
        }
    }
    auto found = defaultModels.find(entityType);
    return found == defaultModels.end() ? 0 : found->second;
}

int32_t EntityTables::GetDefaultModelIDByPath(std::string_view path) {
    if (Contains(path, "boss")) return GetDefaultBossID();
    if (Contains(path, "monster")) return GetDefaultModelID(EntityType::MONSTER);
    if (Contains(path, "npc")) return GetDefaultModelID(EntityType::NPC);
    if (Contains(path, "magic")) return GetDefaultMagicID();
    if (Contains(path, "doodad")) return GetDefaultModelID(EntityType::DOODAD);
    if (Contains(path, "pet")) return GetDefaultModelID(EntityType::PET);
    if (Contains(path, "mount")) return GetDefaultMountID();
    return GetDefaultModelID(EntityType::LOOK);
}

std::string EntityTables::GetProfShortName(int32_t prof) {
    std::vector<std::string> names = Split(ParamConfigHelper::GetString("profMark"), "-");
    return prof >= 1 && size_t(prof) <= names.size() ? names[size_t(prof) - 1] : "";
}

std::string EntityTables::GetRiderMotionPath(const FlxMap& model, int32_t prof) {
    return Format("{0}/{1}_{2}", model["path"].AsString(), GetProfShortName(prof),
                  model["motionPrefabName"].AsString());
}

const std::vector<std::string>& EntityTables::GetSinglePhaseDamageList() {
    if (singlePhaseDamage.empty())
        singlePhaseDamage = Split(ParamConfigHelper::GetString("singlePhaseDamageList"), "-");
    return singlePhaseDamage;
}

const std::vector<FlxMap>* EntityTables::GetMagicList(int32_t showType, int32_t profession) {
    if (magicLists.empty()) {
        FlxMap rows = ConfigHelper::GetFlxConfigValue("magical_list").AsMap();
        for (int32_t i = 0; i < rows.length(); ++i) {
            FlxMap row = rows.ValueAt(i).AsMap();
            if (row.length() != 0) magicLists[row["showType"].AsInt() * 100 + row["profession"].AsInt()].push_back(row);
        }
    }
    auto found = magicLists.find(showType * 100 + profession);
    return found == magicLists.end() ? nullptr : &found->second;
}

int32_t EntityTables::GetRandomMagic(const std::vector<FlxMap>* magicList) {
    if (!magicList) return 0;
    return (*magicList)[size_t(RandomHelper::RandomInt(int32_t(magicList->size()), 0))]["id"].AsInt();
}

std::vector<int32_t> EntityTables::GetPlayerRandomMagicList(int32_t prof) {
    std::vector<int32_t> list;
    for (int32_t showType : {MagicType::FASHION, MagicType::WEAPON, MagicType::WING})
        list.push_back(GetRandomMagic(GetMagicList(showType, prof)));
    for (int32_t showType : {MagicType::FOOT, MagicType::GOD, MagicType::FOOT_ARR, MagicType::MAGIC, MagicType::DEFENSE,
                             MagicType::RIDE, MagicType::GUARD})
        list.push_back(GetRandomMagic(GetMagicList(showType, 0)));
    return list;
}

std::vector<int32_t> EntityTables::GetPetRandomMagicList() { return {GetRandomMagic(GetMagicList(MagicType::PET, 0))}; }

float EntityTables::GetReversionDuration() {
    if (reversionDuration == 0) reversionDuration = ParamConfigHelper::GetFloat("reversionDuration");
    return reversionDuration;
}

const std::vector<std::string>* EntityTables::GetPropNotifyDic(int32_t entityType) {
    if (propNotify.empty()) LoadPropNotifyData();
    auto found = propNotify.find(entityType);
    return found == propNotify.end() ? nullptr : &found->second;
}

DefalutParser& EntityTables::monsterPropParser() {
    static auto& parser = *new DefalutParser;
    return parser;
}

void EntityTables::ParseMonsterProp(const FlxMap& monsterCfg, EntityData* entitydata, bool force, bool isBuffMonster,
                                    const std::function<bool()>& goesOn) {
    if (!entitydata || monsterCfg.length() == 0) return;
    bool isSingle = entitydata->IsSingleMode();
    if (!force && !isSingle && !SceneHelper::IsOldAysnMode()) return;
    auto props = entitydata->mCurProp;
    int32_t level = monsterCfg["monsterLevel"].AsInt();
    auto set = [&](const char* name, Value value) {
        if (!goesOn || goesOn()) props->SetProp(name, std::move(value));
    };
    set("monsterType", monsterCfg["monsterType"].AsInt());
    set("level", isBuffMonster ? SceneHelper::GetHeroLvl(level) : level);
    if (!isSingle) return;
    set("hpMax", monsterCfg["isUseFormula"].AsBool() ? NumberOf(monsterCfg["base_hpMax"]) : Value(10000));
    set("speed", NumberOf(monsterCfg["base_speed"]));
    set("hp", props->GetLongProp("hpMax"));
}

FlxMap EntityTables::GetGestSkill(int32_t exprId, int32_t skillLvl) {
    FlxMap row = ConfigHelper::GetFlxConfig("expression_skill", exprId);
    if (row.length() == 0) return row;
    int32_t id = row["id"].AsInt();
    for (auto* head : {"headInputSkill", "headPartSkill"})
        if (int32_t first = row[head].AsInt(); first > 0) id = first;
    auto skill = GestSkills().find({id, skillLvl});
    return skill == GestSkills().end() ? FlxMap() : skill->second;
}

void EntityTables::AddGestSkill(int32_t skillID, int32_t changeSkill) {
    auto& skills = GestSkills();
    if (skills.contains({changeSkill, 1})) return;
    for (int32_t level = 1; level <= 10; ++level)
        if (auto skill = skills.find({skillID, level}); skill != skills.end())
            skills[{changeSkill, level}] = skill->second;
}

std::string EntityTables::GetSkillOnMountNameById(int64_t id, const FlxMap& skill) {
    PlayerData* player = PlayerOf(SceneHelper::GetEntityData(id));
    std::string name =
        player && player->isRide && player->isMagicFightMount ? skill["actionNameOnMount"].AsString() : FlxText("", 0);
    if (name.empty()) name = skill["actionName"].AsString();
    return name;
}

}
