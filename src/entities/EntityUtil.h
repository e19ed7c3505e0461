#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace Orvane {

class DefalutParser;
class EntityData;
class FlxMap;

// What entities look up in the tables.
class EntityUtil {
public:
    static float GetReversionDuration();     // seconds between two recoveries of hp
    // The properties that scripts hear of; null when there are none.
    static const std::vector<std::string>* GetPropNotifyDic(int32_t entityType);

    // What a monster's row says of its properties, in so far as they are not the server's.
    static void ParseMonsterProp(const FlxMap& monsterCfg, EntityData* entitydata, bool force, bool isBuffMonster);
    static DefalutParser& monsterPropParser();

private:
    static void LoadPropNotifyData();

    static inline float mReversionDuration = 0;
};

}
