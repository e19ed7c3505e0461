#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Orvane {

// The names of the entities' states (EntityState) in the tables. The throne has that of standing.
class StateNames {
public:
    static std::string GetStateName(int32_t id);         // an unknown id is logged, and stands
    static int32_t GetStateID(std::string_view name);    // 0: there is no such state
};

}
