#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Value.h"
#include "base/Vector.h"
#include "engine/Asset.h"

namespace Orvane {

class HUDTitleInfo;
class HudSettings;
class RectTransform;
class ScriptTable;
class Shader;
class Texture2D;
class Transform;
class UIFont;
struct ConnectParams;
struct VxKeyValue;

// What the scripts call: the ways through the login into the game, and back; files and what the game loads.
class VxLuaHelper {
public:
    static int64_t GetTimeTick();     // milliseconds since 1970, UTC
    static int32_t GetDelayTime();    // half a round trip to the server, in milliseconds; 0 without one

    static void DoSchemeLoginGame();    // the login, once the channel's SDK has let the player in
    static void DoSchemeEnterGame();    // the game, with the role of the connection's parameters
    static void DoSchemeChangeScene(int32_t sceneId, float x, float y, float z, int32_t type);
    static void DownloadMissingFiles();      // in the background
    static int32_t GetCreatePlayerProf();    // the profession that is proposed for a new role
    static void DeleteLoadingUICamera();     // the first windows are done with

    static void SetConnectParam(const ConnectParams& params);
    static ConnectParams GetConnectParam();
    static void ShowMsgPanel(const std::string& text, const Delegate<void()>& action,
                             const Delegate<void()>& cancelAction, const std::string& okStr,
                             const std::string& cancelStr);    // CommonHelper's
    static void Relogin();
    static void ReStart();    // in the next frame
    static void Reconnect();
    static void Disconnect();

    static std::shared_ptr<VxKeyValue> CreateKVData(std::string key, Value value);    // for VxLuaCore.SendData
    static bool IsDebugMode();
    static bool IsLuaProfileEnabled();
    static bool isMD5CheckSerMode();
    static void RunCase(const std::string& className, const std::string& param);    // a test inside the game
    static void StopCase();

    // Files, in the folders that scripts have access to; others are a script error. What can't be done is logged.
    static void MakeSureDirExists(const std::string& path);
    static void WriteText(const std::string& path, const std::string& text);
    static std::string ReadText(const std::string& path);    // or of a URL, which keeps the caller waiting
    static void DeleteFile(const std::string& path);         // silent
    static bool DeleteDirectory(const std::string& dirPath);
    static bool ClearDirectory(const std::string& dirPath, bool makeSureExists);
    static std::string GetMD5(const std::string& content);    // upper-case
    static std::string GetPathInAppUpdatePath(const std::string& foloderPath, const std::string& name);
    static bool CheckUpdateFileIsExists(const std::string& foloderPath, const std::string& name);
    // A PNG in the folder of updates. Throws when it can't be written.
    static void WriteTexture2D(const std::string& folderPath, const std::string& fileName,
                               const Asset<Texture2D>& texture);
    static Asset<Texture2D> GetLogoTexture(const std::string& texturePath);    // null when there is none
    static void GetLoginBgTextureAsync(const std::string& texturePath, Delegate<void(Asset<Texture2D>)> callback);

    static void PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback,
                                  bool isUIPreload);    // an asset's bundle

    // Tables, as JSON. Nothing when there is no such table, or it isn't loaded yet.
    static std::optional<std::string> GetConfigText(const std::string& fileName);
    static std::optional<std::string> GetDistConfig(const std::string& key);    // by its path
    static void HttpPost(int32_t id, std::string url, const ValueMap& paramTable);

    // The HUD's shaders, fonts and settings. The callback isn't called when there is no such thing.
    static Asset<Shader> LoadShader(const std::string& path);    // null while it isn't loaded yet
    static void LoadShaderForHud(std::string key, Delegate<void(Asset<Shader>)> callback);
    static void LoadUIFont(std::string key,
                           Delegate<void(UIFont*)> callback);    // of a template; here it is called with null
    static void LoadHudSetting(std::string key, Delegate<void(Asset<HudSettings>, std::vector<Ref<UIFont>>)> callback);
    // Moves quads of a title; those without an emote go down by half their height.
    static void HudSetOffset(HUDTitleInfo* hudObject, int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY);

    // Of two points of the world, whether the first lies further along the x axis, as far as the main camera's right says.
    static bool PointIsRight(float x, float y, float z, float x1, float y1, float z1);
    // The box around `rt` in the space of `scrollRt`. The table gets the corners in the world.
    static Bounds GetScrollBound(Transform* scrollRt, RectTransform* rt,
                                 const std::shared_ptr<ScriptTable>& worldCorners);
};

}
