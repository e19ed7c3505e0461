#pragma once
#include <cstdint>
#include <string>

namespace Orvane {

// How to reach the servers in this login; the scripts set it as a whole.
struct ConnectParams {
    std::string loginServer;
    int32_t loginServerPort = 0;
    std::string logicServer;
    int32_t logicServerPort = 0;
    std::string user;
    std::string serverId;                    // a decimal number
    std::string serverName;
    std::string rolename;
    int32_t prof = 0;                        // the role's profession; 0: not known yet
    int32_t sceneId = 0;
    std::string masterId;
};

class ConnectHelper {
public:
    static inline ConnectParams connectParams;
};

}
