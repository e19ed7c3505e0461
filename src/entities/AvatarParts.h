#pragma once
#include <cstdint>
#include <string>

namespace Orvane {

class OutLookData;
class PlayerModel;

// The pieces that an avatar shows, as models of the table "model"; 0: its own piece, or no weapon.
struct AvatarParts {
    // Gives the model the pieces of the outlook, as far as they differ from what it has. True: a weapon was changed.
    static bool Update(PlayerModel& model, const OutLookData& outlook);
    static std::string GetPathByModelId(int32_t modelId);    // "" without such a row
};

}
