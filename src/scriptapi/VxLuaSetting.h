#pragma once
#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>

namespace Orvane {

// Abilities of this client. Scripts ask for them to choose between an old and a new way to do something.
class VxLuaSetting {
public:
    static constexpr const char* settings[] = {"USE_NEW_ONDATA", "USE_CUSTOM_OUTLINE", "USE_HAIR_SCREEN",
                                               "SCENE_MASK",     "CONFIG_TEXT_ASSET",  "LOAD_NPC_VOICE_ASYNC"};

    static bool IsOn(const std::optional<std::string>& setting) {
        if (!setting) throw std::runtime_error("the setting has no name");
        return std::ranges::find(settings, *setting) != std::end(settings);
    }
};

}
