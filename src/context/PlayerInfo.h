#pragma once
#include <string>
#include <vector>

#include "base/Life.h"
#include "base/Value.h"

namespace Orvane {

// The logged-in player.
class PlayerInfo : public Living {
public:
    static PlayerInfo& player();

    void Clear();    // before another role; keeps what belongs to the account
    void UpdateProp(std::string_view key, Value val) { mProps.Set(key, std::move(val)); }
    void UpdateProps(const ValueMap& lists);    // some of them are fields here, too
    const ValueMap& props() const { return mProps; }

    int64_t playerId = 0, entityId = 0;
    std::string name;
    int32_t prof = 0, level = 0;
    int64_t petEntityId = 0;
    std::vector<int32_t> petMagicList;    // outfit of the pet
    int64_t petConfigID = 0;
    int32_t mapId = 0;
    float mapX = 0, mapY = 0, mapZ = 0;
    int64_t timestamp = 0, registTime = 0;
    int64_t dungeonId = 0;
    std::string gangName;
    int32_t vip = 0;
    int64_t rechange = 0;    // total of all payments
    int32_t weaponId = 0;
    std::vector<int32_t> magicalList, features;
    ValueMap mProps;
};

}
