#include "entities/StateNames.h"

#include <algorithm>
#include <array>

#include "core/LogHelper.h"

namespace Orvane {

namespace {
    constexpr std::array<const char*, 22> NAMES{
        "Stand",   "Run",        "Skill", "Rigidity", "RigiditySlight", "Float",  "Fly",  "FloorDown",
        "Climbup", "Die",        "Stun",  "Frozen",   "Sprint",         "Appear", "Show", "DisAppear",
        "Collect", "Meditation", "Emoji", "Jump",     "DanceId",        "Stand"};
}

std::string StateNames::GetStateName(int32_t id) {
    if (id >= 1 && size_t(id) <= NAMES.size()) return NAMES[size_t(id) - 1];
    LogHelper::Error("State.GetStateName() can't find id = " + std::to_string(id));
    return NAMES[0];
}

int32_t StateNames::GetStateID(std::string_view name) {
    auto found = std::ranges::find(NAMES, name);
    return found == NAMES.end() ? 0 : int32_t(found - NAMES.begin()) + 1;
}

}
