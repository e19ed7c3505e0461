#pragma once
#include <string>

namespace Orvane {

// How far a player gets on the way into the game.
enum class GamePoint { Activation = 100, DownLoadMd5, DownLoadServer, UpdateFile, UpdateFileOver, ShowSdk, LoginSdk };

// Tells the application's own web server of those points.
class HttpHelper {
public:
    static void PostSendPoint(GamePoint loginType, const std::string& playerId, const std::string& account);

    // A launcher may hand an open id over on the command line, as "x=1,ID=abc". It serves whoever has no account yet.
    static std::string GetDownPageOpenId(const std::string& account, GamePoint loginType);
    static void DecodeDownPageOpenId(const std::string& strInfo);

    static inline int32_t reqId = 10000000;    // of the last post
    static inline std::string& outSendOpenId = *new std::string("0");
};

}
