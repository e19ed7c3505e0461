#pragma once
#include <cstdint>
#include <string>

namespace Orvane {

class OutLookData;
class PlayerModel;

// Sets the parts (body, head, weapons) of a player's model from its outlook. Parts are rows of "model"; 0: the model's
// own part, or no weapon.
struct AvatarParts {
    // Changes the parts that differ from those of the model. True if a weapon was changed.
    static bool Update(PlayerModel& model, const OutLookData& outlook);
    static std::string GetPathByModelId(int32_t modelId);    // "" without such a row
};

}
