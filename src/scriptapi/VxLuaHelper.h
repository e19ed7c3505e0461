#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "engine/Asset.h"

namespace Orvane {

class HUDTitleInfo;
class HudSettings;
class Shader;
class UIFont;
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

    // The HUD's shaders, fonts and settings. The callback isn't called when there is no such thing.
    static Asset<Shader> LoadShader(const std::string& path);    // null while it isn't loaded yet
    static void LoadShaderForHud(std::string key, Delegate<void(Asset<Shader>)> callback);
    static void LoadUIFont(std::string key,
                           Delegate<void(UIFont*)> callback);    // of a template; here it is called with null
    static void LoadHudSetting(std::string key, Delegate<void(Asset<HudSettings>, std::vector<Ref<UIFont>>)> callback);
    // Moves quads of a title; those without an emote go down by half their height.
    static void HudSetOffset(HUDTitleInfo* hudObject, int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY);

    static void PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback,
                                  bool isUIPreload);    // an asset's bundle
};

}
