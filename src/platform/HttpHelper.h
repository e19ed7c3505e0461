#pragma once
#include <string>

namespace Orvane {

// Steps of the way into the game.
enum class GamePoint { Activation = 100, DownLoadMd5, DownLoadServer, UpdateFile, UpdateFileOver, ShowSdk, LoginSdk };

// Reports those steps to the application's web server.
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
