#pragma once
#include <string>

namespace Orvane {

// Steps from the start of the client to the login, with the numbers that the web server knows.
enum class GamePoint {
    Activation = 100,
    DownLoadMd5 = 101,
    DownLoadServer = 102,
    UpdateFile = 103,
    UpdateFileOver = 104,
    ShowSdk = 105,
    LoginSdk = 106
};

// Reports each of these steps to the application's web server.
class HttpHelper {
public:
    static void PostSendPoint(GamePoint loginType, const std::string& playerId, const std::string& account);

    // A launcher may hand an open id over on the command line, as "x=1,ID=abc". It is used while there is no account.
    static std::string GetDownPageOpenId(const std::string& account, GamePoint loginType);
    static void DecodeDownPageOpenId(const std::string& strInfo);

    static inline int32_t reqId = 10000000;    // of the last post
    static inline std::string& outSendOpenId = *new std::string("0");
};

}
