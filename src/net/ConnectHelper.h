#pragma once
#include <cstdint>
#include <string>

#include "base/Fields.h"

namespace Orvane {

// Addresses and account of a login. Scripts replace the whole record.
struct ConnectParams {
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

// Opens the connections of a login. Does nothing while GlobalConstant::IS_NETWORK is off.
class ConnectHelper {
public:
    static inline ConnectParams connectParams;

    static void ConnectLogin();
    static void ConnectLogic();
    static void ShowNetworkError();                              // tells the application that the connection is lost
    static bool IsTimeOut(double lastTime, int32_t overTime);    // since a Clock::Stopwatch(), in seconds
};

}
