#pragma once
#include <cstdint>
#include <string>

#include "base/Delegate.h"

namespace Orvane {

struct ConnectParams;

// What the scripts call: the ways through the login into the game, and back.
class VxLuaHelper {
public:
    static void DoSchemeLoginGame();    // the login, once the channel's SDK has let the player in
    static void DoSchemeEnterGame();    // the game, with the role of the connection's parameters
    static void DoSchemeChangeScene(int32_t sceneId, float x, float y, float z, int32_t type);
    static int32_t GetCreatePlayerProf();    // the profession that is proposed for a new role

    static void SetConnectParam(const ConnectParams& params);
    static ConnectParams GetConnectParam();
    static void Relogin();
    static void ReStart();    // in the next frame
    static void Reconnect();
    static void Disconnect();

    static void PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback,
                                  bool isUIPreload);    // an asset's bundle
};

}
