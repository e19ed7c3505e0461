#pragma once
#include <cstdint>
#include <string>

namespace Orvane {

class OutLookData;
class PlayerModel;

// The pieces that an avatar shows, as models of the table "model"; 0: its own piece, or no weapon.
struct AvatarParts {
    int32_t headID = 0, bodyID = 0, leftWeaponID = 0, rightWeaponID = 0;

    bool Update(PlayerModel& model, const OutLookData& outlook);    // changes what differs; true: a weapon did
    static std::string GetPathByModelId(int32_t modelId);           // "" without such a row
};

}
