#pragma once
#include <cstdint>

namespace Orvane::inline Game {

// What a bundle is for; one bundle may have several of these.
struct FileType {
    static constexpr int32_t NONE = 0;
    static constexpr int32_t SCENE = 1;
    static constexpr int32_t ESS = 2;    // ESS and CORE are there before the scripts start
    static constexpr int32_t CORE = 4;
    static constexpr int32_t CREATEPLAYER = 8;    // downloaded first in the background: needed to make a role
    static constexpr int32_t ESSGAME = 16;        // downloaded next

    static constexpr bool Has(int32_t type, int32_t flag) { return (type & flag) == flag; }
};

}
