#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "resources/FlxValue.h"

namespace Orvane {

class DefalutParser;
class EntityData;

// What entities look up in the tables.
class EntityUtil {
public:
    static float GetReversionDuration();    // seconds between two recoveries of hp
    // The properties that scripts hear of; null when there are none.
    static const std::vector<std::string>* GetPropNotifyDic(int32_t entityType);

    // What a monster's row says of its properties, in so far as they are not the server's.
    static void ParseMonsterProp(const FlxMap& monsterCfg, EntityData* entitydata, bool force, bool isBuffMonster);
    static DefalutParser& monsterPropParser();

    // The row of "initiative_skill_level" for a skill of "expression_skill"; all parts and steps of a combo have the levels
    // of its first.
    static FlxMap GetGestSkill(int32_t exprId, int32_t skillLvl);
    static void AddGestSkill(int32_t skillID, int32_t changeSkill);    // a skill without levels gets those of another

private:
    static void LoadPropNotifyData();

    static inline float mReversionDuration = 0;
};

}
