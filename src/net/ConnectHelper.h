#pragma once
#include <cstdint>

namespace Orvane {

// Opens the connections of a login. Does nothing while GlobalConstant::IS_NETWORK is off.
class ConnectHelper {
public:
    static void ConnectLogin();
    static void ConnectLogic();
    static void ShowNetworkError();                              // tells the application that the connection is lost
    static bool IsTimeOut(double lastTime, int32_t overTime);    // since a Clock::Stopwatch(), in seconds
};

}
