#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace Orvane {

// Texts that the player may need at any time, also before the texts of the language are there, or when they are
// damaged. The package may bring its own in "Msg/notices": {"110": "a text", "awaitLogin": "another"}.
struct Notices {
    // The text of the language, else that of the package, else `otherwise`.
    static std::string Get(int32_t msgCode, std::string_view otherwise = {});
    static std::string Get(std::string_view name);    // for texts without a code
};

}
