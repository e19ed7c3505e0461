#pragma once
#include <deque>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Task.h"
#include "core/VxSingleton.h"
#include "engine/objects/Asset.h"
#include "resources/FileType.h"
#include "resources/ShaderType.h"

namespace Orvane {
class Font;
class Shader;
class TextAsset;
enum class SceneMode;
}

namespace Orvane::inline Game {

// The names by which assets are found, the shaders, what is prepared at the start, and some lists and switches that
// other services use.
class ResLoaderMgr : public VxSingleton<ResLoaderMgr> {
public:
    static constexpr const char* SCENE_EXTENSION = ".scene";
    static constexpr const char* CatalogNameKey = "catelog_name";

    int32_t preDownLoadType = FileType::CREATEPLAYER;    // what the background download begins with
    int32_t subPackageType = -1;                         // for what is put on the list of pre-downloads
    int32_t maxLoadAssetCount = 1;                       // entities' models that a frame begins to load
    bool mLoadFromStreamingAssetsFirst = false;          // an audit: what came with the package counts
    bool IsNewLoadAssetFlag() const { return mNewLoadAssetFlag == 1; }

    // The scripts and their tables by name. They are kept here, since the script host is made anew at each login.
    std::unordered_map<std::string, Asset<TextAsset>> luaCaches, luaConfigCaches;

    void Init() override;
    void Uninit() override { ReleaseAll(false); }
    void DoClean() override;

    // The key under which the manifest knows an asset: "Font/WRYH.ttf" is "font/wryh=u".
    const std::string& GetConvertAddressName(std::string_view assetName);

    // Shaders. Null when there is none.
    static std::string GetShader(ShaderType type);    // its path, or ""
    Asset<Shader> GetShaderAsset(ShaderType type) { return LoadShader(GetShader(type)); }
    Asset<Shader> GetShaderByPath(const std::string& shaderPath);
    Asset<Shader> LoadShader(const std::string& shaderPath);
    void CacheShader(const Asset<Shader>& shader);

    // Compiles shaders and draws glyphs before they are first seen, so that no frame has to wait for them.
    bool shaderloaded = false, fontTextureWarmedUp = false;
    Task<> WarmUpShaderVariants();
    void WarmUpFontTexture();

    // Sub-packages and what is downloaded before it is needed: files of bundles.
    void SetmSubpackageResDicValue(const std::string& path);
    int64_t GetSubpackSize() const;    // MiB; throws when the manifest lacks one
    void SetPreDownDicValue(const std::string& path);
    void WritePreDownFile() const;    // for the role's profession, into the working folder

    // Handles of loaded assets, by path. Calling a handle releases its asset.
    using LoadHandle = Delegate<void()>;
    void InitAddressable(const Delegate<void()>& completeCallback) { completeCallback(); }    // it needs no start
    LoadHandle LoadScene(const std::string& sceneName, SceneMode loadSceneMode);
    void AddCacheHandle(const std::string& assetPath, LoadHandle loadHandle) {
        mCacheHandleMap[assetPath].push_back(std::move(loadHandle));
    }
    bool Release(const std::string& assetPath);    // the oldest
    void Release(const LoadHandle& handle);
    bool ReleaseInstance(SceneObject* obj);
    void ReleaseInstance(const LoadHandle& handle) { Release(handle); }
    void ReleaseAll(bool isKeepIndispensableRes);    // and the shaders
    void ReleaseAllConfig();
    bool IsIndispensableRes(const std::string& assetPath) const { return mIndispensableResList.Has(assetPath); }

    void SetCatalogName(const std::string& catalogName);
    static void LoadLocalScene(std::string_view sceneAssetName);                 // one of the package
    static std::optional<std::string> GetNoAssetsPath(std::string_view path);    // from its folder "Assets" on
    // Below the data folder.
    static std::vector<std::string> GetAllFilePaths(const std::string& dir, bool containsSub);

private:
    Task<> LoadFontTexture();
    template <class F> void ReleaseHandles(F&& isWanted);

    // The results of GetConvertAddressName.
    std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> mAddressNameDic;
    std::unordered_map<std::string, Asset<Shader>> mShaderDict;    // by name
    OrderedMap<std::string, std::deque<LoadHandle>> mCacheHandleMap;
    OrderedMap<std::string, bool> mIndispensableResList;
    OrderedMap<std::string, std::string> mSubpackageResDic, mPredownResDic;
    int32_t downSort = 0;    // of the last pre-download
    int32_t mNewLoadAssetFlag = 1;
    Asset<Font> mWRYHFont;      // held, with its texture
    int32_t mCleanCount = 0;    // of DoClean: a preparation that was begun before the last one stops
};

}
