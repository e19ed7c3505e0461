#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Orvane {

// The names that the tables use for states (EntityState). The throne has the name of standing.
class StateNames {
public:
    static std::string GetStateName(int32_t id);         // an unknown id is logged and gives the name of standing
    static int32_t GetStateID(std::string_view name);    // 0: there is no such state
};

}
