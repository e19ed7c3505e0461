#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Value.h"
#include "base/Vector.h"
#include "engine/objects/Asset.h"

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

// Functions for scripts: login, entering and leaving the game, files, and loading assets.
class VxLuaHelper {
public:
    static int64_t GetTimeTick();    // milliseconds since 1970, UTC
    // Half the time of a round trip to the server, in milliseconds; 0 without a server.
    static int32_t GetDelayTime();

    static void DoSchemeLoginGame();    // starts the login after the SDK has accepted the player
    static void DoSchemeEnterGame();    // enters the game with the role in the connection's parameters
    static void DoSchemeChangeScene(int32_t sceneId, float x, float y, float z, int32_t type);
    static void DownloadMissingFiles();      // downloads in the background
    static int32_t GetCreatePlayerProf();    // the profession that is suggested for a new role
    static void DeleteLoadingUICamera();     // called when the first windows aren't needed any more

    static void SetConnectParam(const ConnectParams& params);
    static ConnectParams GetConnectParam();
    static void ShowMsgPanel(const std::string& text, const Delegate<void()>& action,
                             const Delegate<void()>& cancelAction, const std::string& okStr,
                             const std::string& cancelStr);    // see CommonHelper::ShowMsgPanel
    static void Relogin();
    static void ReStart();    // restarts the client in the next frame
    static void Reconnect();
    static void Disconnect();

    // Makes the argument of VxLuaCore.SendData.
    static std::shared_ptr<VxKeyValue> CreateKVData(std::string key, Value value);
    static bool IsDebugMode();
    static bool IsLuaProfileEnabled();
    static bool isMD5CheckSerMode();
    // Starts a test inside the game, see CaseManager.
    static void RunCase(const std::string& className, const std::string& param);
    static void StopCase();

    // Files, only in the folders that scripts have access to; other paths are a script error. Failures are logged.
    static void MakeSureDirExists(const std::string& path);
    static void WriteText(const std::string& path, const std::string& text);
    static std::string ReadText(const std::string& path);    // a path or a URL; returns only when all of it is read
    static void DeleteFile(const std::string& path);         // doesn't log failures
    static bool DeleteDirectory(const std::string& dirPath);
    static bool ClearDirectory(const std::string& dirPath, bool makeSureExists);
    static std::string GetMD5(const std::string& content);    // in capital letters
    static std::string GetPathInAppUpdatePath(const std::string& foloderPath, const std::string& name);
    static bool CheckUpdateFileIsExists(const std::string& foloderPath, const std::string& name);
    // Writes a PNG file into the folder of updates. Throws if it can't be written.
    static void WriteTexture2D(const std::string& folderPath, const std::string& fileName,
                               const Asset<Texture2D>& texture);
    static Asset<Texture2D> GetLogoTexture(const std::string& texturePath);    // null: there is none
    static void GetLoginBgTextureAsync(const std::string& texturePath, Delegate<void(Asset<Texture2D>)> callback);

    // Loads an asset's bundle in advance.
    static void PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback, bool isUIPreload);

    // Tables as JSON. No value if there is no such table, or it isn't loaded yet.
    static std::optional<std::string> GetConfigText(const std::string& fileName);
    static std::optional<std::string> GetDistConfig(const std::string& key);    // `key` is the table's path
    static void HttpPost(int32_t id, std::string url, const ValueMap& paramTable);

    // The HUD's shaders, fonts and settings. The callback isn't called if the asset can't be loaded.
    static Asset<Shader> LoadShader(const std::string& path);    // null until it is loaded
    static void LoadShaderForHud(std::string key, Delegate<void(Asset<Shader>)> callback);
    // The font of a template; the callback is called with null if the template has none.
    static void LoadUIFont(std::string key, Delegate<void(UIFont*)> callback);
    static void LoadHudSetting(std::string key, Delegate<void(Asset<HudSettings>, std::vector<Ref<UIFont>>)> callback);
    // Moves quads of a title. Quads without an emote are also moved down by half their height.
    static void HudSetOffset(HUDTitleInfo* hudObject, int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY);

    // True if the first point is further to the right than the second, compared by x, in the direction of the main
    // camera's right.
    static bool PointIsRight(float x, float y, float z, float x1, float y1, float z1);
    // Returns the box around `rt` in the coordinates of `scrollRt`, and writes its corners in the world to
    // `worldCorners`.
    static Bounds GetScrollBound(Transform* scrollRt, RectTransform* rt,
                                 const std::shared_ptr<ScriptTable>& worldCorners);
};

}
