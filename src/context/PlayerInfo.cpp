#include "context/PlayerInfo.h"

namespace Orvane {

PlayerInfo& PlayerInfo::player() {
    static auto& player = *new PlayerInfo;
    return player;
}

void PlayerInfo::Clear() {
    PlayerInfo none;
    none.petMagicList = std::move(petMagicList);
    none.petConfigID = petConfigID;
    none.gangName = std::move(gangName);
    none.vip = vip;
    none.rechange = rechange;
    *this = std::move(none);
}

void PlayerInfo::UpdateProps(const ValueMap& lists) {
    for (auto& [key, value] : lists) {
        if (value.IsNone()) continue;
        mProps.Set(key, value);
        if (key == "level") level = value.ToInt();
        else if (key == "name") name = value.ToText();
        else if (key == "gangName") gangName = value.ToText();
        else if (key == "vip") vip = value.ToInt();
        else if (key == "recharge") rechange = value.ToLong();
    }
}

}
