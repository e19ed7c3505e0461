#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "data/LoadedConfig.h"
#include "resources/FlxValue.h"

namespace Orvane::inline Config {

// These classes serve only the binary tables. The client reads rows by their columns' names, as in row["modelId"]:
// a new column needs a place in sample/columns.txt, and nothing else.

struct EntityConfig : VxConfig {    // the columns that the tables of all kinds of entities have
    int32_t configId = 0, modelId = 0;
    std::string name;
    std::vector<std::string> preloadMountSkills;
    FIELDS(EntityConfig, configId, modelId, name, preloadMountSkills)
};

struct PlayerConfig : EntityConfig {    // table "player", by profession
    int32_t normalSkillId = 0;
    std::vector<int32_t> keyboardSkillIds;
    float base_speed = 0, quickRunSpeed = 0;
    int32_t sex = 0;
    FIELDS_AFTER(EntityConfig, PlayerConfig, normalSkillId, keyboardSkillIds, base_speed, quickRunSpeed, sex)
};

struct MonsterType {
    enum : int32_t { NORMAL = 1, POWER = 2, BOSS = 3, SPECIAL = 4 };
};

struct MonsterConfig : EntityConfig {    // table "monster"
    int32_t monsterType = 0;             // a MonsterType
    int32_t fixType = 0;                 // row of "monster_fix"
    std::string base_speed;
    std::vector<int32_t> skillIds, featureId;
    bool isEndure = false;          // keeps its stance when it is hit
    int32_t showProbability = 0;    // chance in percent that it plays its show motion while it stands
    bool isUseAppearMotion = false;
    bool isUseFormula = false;    // without the server: "hpMax" is calculated from base_hpMax
    int32_t fixDamage = 0;        // above 0: every hit takes exactly this many hp
    int32_t appearEffectID = 0;
    float dieFlyRate = 0;    // chance that the dead body is thrown away
    int32_t monsterLevel = 0;
    int32_t clientConsumeHp = 0;    // without the server: hp that a hit takes, in 10,000ths of "hpMax"; 0 means 5
    std::string base_routRate, base_block, base_blockImmunity, base_tenacity, base_routImmunity, base_dodgeRate,
        base_absorb, base_crit, base_eleAtk, base_absorbImmunity, base_revengeImmunity, base_revenge, base_sunder,
        base_damageReduction, base_damagePlus, base_critDamage, base_eleDef, base_atk, base_hpMax, base_critRate,
        base_dodge, base_critImmunity, base_hit, base_reversion, base_def;    // numbers or formulas
    float awayRecover = 0, awayRecoverInterval = 0;
    int32_t monsterCamp = -1;    // -1 or 0: the camp of the monsters
    FIELDS_AFTER(EntityConfig, MonsterConfig, monsterType, fixType, base_speed, skillIds, featureId, isEndure,
                 showProbability, isUseAppearMotion, isUseFormula, fixDamage, appearEffectID, dieFlyRate, monsterLevel,
                 clientConsumeHp, base_routRate, base_block, base_blockImmunity, base_tenacity, base_routImmunity,
                 base_dodgeRate, base_absorb, base_crit, base_eleAtk, base_absorbImmunity, base_revengeImmunity,
                 base_revenge, base_sunder, base_damageReduction, base_damagePlus, base_critDamage, base_eleDef,
                 base_atk, base_hpMax, base_critRate, base_dodge, base_critImmunity, base_hit, base_reversion, base_def,
                 awayRecover, awayRecoverInterval, monsterCamp)
};

struct NpcConfig : EntityConfig {    // table "npc"
    int32_t showProbability = 0;
    FIELDS_AFTER(EntityConfig, NpcConfig, showProbability)
};

struct PetConfig : EntityConfig {    // table "pet_base"
    int32_t id = 0, normalSkill = 0, skillId = 0, showProbability = 0, base_speed = 0;
    bool isChild = false;    // a child: walks behind its owner in another way than a pet
    FIELDS_AFTER(EntityConfig, PetConfig, id, normalSkill, skillId, showProbability, base_speed, isChild)
};

struct DeputyConfig : EntityConfig {    // table "deputy"
    int32_t normalSkillId = 0;
    std::vector<int32_t> skillIds;
    FIELDS_AFTER(EntityConfig, DeputyConfig, normalSkillId, skillIds)
};

enum class DoodadType : int32_t {
    Default = 0,
    AirBlock = 1,
    Teleporter = 2,
    Campfire = 3,
    CrusderOrb = 4,
    PrvArea = 5,
    JumpBlock = 6
};

struct DoodadConfig : EntityConfig {    // table "doodad"
    DoodadType doodadType{};
    std::vector<float> obstructCenter, obstructSize;    // for an AirBlock: the box that nobody can walk through
    FIELDS_AFTER(EntityConfig, DoodadConfig, doodadType, obstructCenter, obstructSize)
};

struct PlantConfig : EntityConfig {    // table "plant"
    FIELDS_AFTER(EntityConfig, PlantConfig)
};

struct DropConfig : EntityConfig {    // table "goods_type"
    int32_t goodsId = 0;
    FIELDS_AFTER(EntityConfig, DropConfig, goodsId)
};

struct LootConfig : EntityConfig {    // table "loot_type"
    int32_t effectId = 0;             // row of "effect", shown when it disappears
    int32_t effectModelid = 0;        // row of "effect", shown once it has reached the ground
    float duration = 0;               // seconds that it lies there
    bool isFlyModel = false;          // it flies to the player who collects it
    FIELDS_AFTER(EntityConfig, LootConfig, effectId, effectModelid, duration, isFlyModel)
};

struct PlayerLvConfig : VxConfig {    // table "level_attribute"
    int32_t level = 0, base_hpMax = 0, base_atk = 0, base_def = 0, base_sunder = 0;
    FIELDS(PlayerLvConfig, level, base_hpMax, base_atk, base_def, base_sunder)
};

struct ModelConfig : LoadedConfig {    // table "model"
    int32_t modelId = 0;
    std::string modelName;
    float modelScale = 0;
    std::string modelPath, motionPath;    // paths of the assets, made from the next three fields
    std::string path, modelPrefabName, motionPrefabName;
    std::vector<float> beHitEffectPosition, lifePosition;
    Vector3 behitPos, lifePos;    // the same as vectors
    int32_t soundId = 0;
    int32_t isHideWeaponEff = 0;
    void OnLoaded(const Value& data) override;
    FIELDS(ModelConfig, modelId, modelName, modelScale, modelPath, motionPath, path, modelPrefabName, motionPrefabName,
           beHitEffectPosition, lifePosition, behitPos, lifePos, soundId, isHideWeaponEff)
};

struct MagicType {
    enum : int32_t {
        FASHION = 10,
        WEAPON = 11,
        MAGIC = 12,
        FOOT_ARR = 13,
        GOD = 14,
        FOOT = 15,
        WING = 16,
        PET = 20,
        RIDE = 21,
        DEFENSE = 22,
        GUARDIAN_SPIRIT = 23,
        GUARD = 98
    };
};

struct MagicalConfig : VxConfig {    // table "magical_list": what players wear, what they ride and what follows them
    int32_t id = 0;
    int32_t showType = 0;      // the place where it is worn, a MagicType
    int32_t exprType = 0;      // 2: it follows its owner
    int32_t profession = 0;    // 0: any
    int32_t model1 = 0;        // head, left weapon, pet or mount
    int32_t model2 = 0;        // body or right weapon
    int32_t effectId1 = 0, effectId2 = 0;
    int32_t multipleNumber = 0;
    std::vector<int32_t> passengerModel;
    bool isMagicFightMount = false;    // the mount fights, too, while it is ridden
    FIELDS(MagicalConfig, id, showType, exprType, profession, model1, model2, effectId1, effectId2, multipleNumber,
           passengerModel, isMagicFightMount)
};

struct MonsterFixConfig : VxConfig {
    int32_t typeId = 0;
    std::vector<int32_t> levelRange;    // first and last level
    int32_t fixOne = 0, fixTwo = 0, fixThree = 0, fixFour = 0, fixFive = 0;
    FIELDS(MonsterFixConfig, typeId, levelRange, fixOne, fixTwo, fixThree, fixFour, fixFive)
};

struct MonsterFixListConfig : LoadedConfig {    // table "monster_fix"
    // Key: level + 100,000 * type; the first row of a key counts.
    std::map<int32_t, std::shared_ptr<const MonsterFixConfig>> fixDic;
    // The row for the level of the world (type 1), of the hero (type 2) or of the team (others). May be null.
    const MonsterFixConfig* GetFixData(int32_t fixType, int32_t worlLvl, int32_t heroLvl, int32_t teamLvl) const;
    void OnLoaded(const Value& data) override;
    FIELDS(MonsterFixListConfig)
};

enum class EquipPartType : int32_t { Weapon = 1, Clothes = 2 };

struct ArtifactConfig : VxConfig {
    int32_t id = 0;
    std::string name;
    EquipPartType subType{};
    int32_t rightWeaponId = 0, leftWeaponId = 0, headModelId = 0, bodyModelId = 0;
    FIELDS(ArtifactConfig, id, name, subType, rightWeaponId, leftWeaponId, headModelId, bodyModelId)
};

struct BossBaseConfig : VxConfig {
    int32_t id = 0, maxFatigue = 0;
    FIELDS(BossBaseConfig, id, maxFatigue)
};

// The config row that an entity was made from, whichever table it comes from.
struct EntityFlxMap {
    FlxMap config;
    int32_t configId = 0, modelId = 0;
    std::string name;
    std::vector<std::string> preloadMountSkills;
};

}
