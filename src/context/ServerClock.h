#pragma once
#include <cstdint>

namespace Orvane {

// The game server's time since 1970: what it said last, and what has passed since. By this device's clock until it has
// said anything, and without a server.
class ServerClock {
public:
    static void Set(int64_t milliseconds);    // 0: not known
    static int64_t Seconds();
    static int64_t Milliseconds();
};

}
