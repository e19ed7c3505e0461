#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.h"

namespace Orvane {

// Addresses and account of a login. Scripts replace the whole record.
struct ConnectParams {
    static ConnectParams& current();

    std::string loginServer = "127.0.0.1";
    int32_t loginServerPort = 8001;
    std::string logicServer = "127.0.0.1";
    int32_t logicServerPort = 8888;
    std::string user = "user";
    std::string serverId = "1";    // a decimal number
    std::string serverName = "测试服";
    std::string rolename = "rolename";
    int32_t prof = 1;    // the profession of a role to create
    int32_t sceneId = 999;
    std::string masterId = "0";    // above 0: the server into which serverId was merged

    std::string GetDoor() const;    // the name under which the login server knows the logic server
    void Log() const;

    FIELDS(ConnectParams, loginServer, loginServerPort, logicServer, logicServerPort, user, serverId, serverName,
           rolename, prof, sceneId, masterId)
};

}
