#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "resources/FlxValue.h"

namespace Orvane {

class DefalutParser;
class EntityData;

// Values that entities look up in the tables. They are read when first asked for and kept until ClearAll.
class EntityTables {
public:
    static void ClearAll();    // called when the game ends

    // Defaults for magic ids and models that can't be loaded; 0: none.
    static int32_t GetDefaultMagicID();
    static int32_t GetDefaultMountID();
    static int32_t GetDefaultBossID();
    static int32_t GetDefaultModelID(int32_t entityType);
    static int32_t GetDefaultModelIDByPath(std::string_view path);
    static std::string GetProfShortName(int32_t prof);
    // The motion file for a player of that profession on a mount or throne; `model` is the mount's row in "model".
    static std::string GetRiderMotionPath(const FlxMap& model, int32_t prof);

    // Things to wear: rows of "magical_list".
    static const std::vector<FlxMap>* GetMagicList(int32_t showType, int32_t profession);    // null: there are none
    static int32_t GetRandomMagic(const std::vector<FlxMap>* magicList);    // the id of a random one; 0 without a list
    static std::vector<int32_t> GetPlayerRandomMagicList(int32_t prof);
    static std::vector<int32_t> GetPetRandomMagicList();

    static float GetReversionDuration();    // seconds between two recoveries of hp
    static const std::vector<std::string>& GetSinglePhaseDamageList();
    // The properties of this kind of entity whose changes are told to scripts; null: none.
    static const std::vector<std::string>* GetPropNotifyDic(int32_t entityType);

    // Sets the properties that a monster's row has, except those that the server sends (`force`: all). It stops when
    // `goesOn` returns false, since a listener of one property may end the transformation for which they are set.
    static void ParseMonsterProp(const FlxMap& monsterCfg, EntityData* entitydata, bool force, bool isBuffMonster,
                                 const std::function<bool()>& goesOn = nullptr);
    static DefalutParser& monsterPropParser();

    // The row of "initiative_skill_level" for a skill of "expression_skill". All parts of a combo have the levels of
    // its first part.
    static FlxMap GetGestSkill(int32_t exprId, int32_t skillLvl);
    // Gives changeSkill the levels of skillID, unless it has levels.
    static void AddGestSkill(int32_t skillID, int32_t changeSkill);
    // The name of a skill's motion for the entity with this id; on a mount that fights it is another one. `skill` is a
    // row of "expression_skill".
    static std::string GetSkillOnMountNameById(int64_t id, const FlxMap& skill);
};

}
