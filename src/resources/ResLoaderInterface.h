#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "base/Vector.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/TextAsset.h"

namespace Orvane {

class Scene;
class SceneObject;
class Shader;
class ShaderVariants;
class Sprite;
class Transform;
enum class SceneMode;

// Groups of texts; their names are what a loader is asked for.
enum class ResourceLabel {
    none,
    config,
    config_msg_cn,
    ui_loading,
    ui_login,
    cs_proto,
    lua_proto,
    shader,
    lua,
    config_lua
};

// Loads the game's content, wherever it lies. Assets go by their paths ("Font/WRYH.ttf"). What can't be loaded is null
// or empty, with the reason in the log. Every task ends, and its callback is called just before, with the same result;
// three callbacks are not called when there is nothing.
class ResLoaderInterface {
public:
    virtual ~ResLoaderInterface() = default;

    // Each holds its bundle until it is released. ResourceHelper has them with the asset's type.
    virtual Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) = 0;
    virtual Asset<Resource> LoadResource(const std::string& path, Bundle::Kind kind) = 0;    // null: not loaded yet
    virtual bool Release(const std::string& assetPath) = 0;

    // New objects in the scene, which hold their bundles themselves.
    virtual Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                                       int32_t priority) = 0;
    virtual Task<Ref<SceneObject>> LoadGameObjectAsync(std::string assetName, Vector3 position, Quaternion rotation,
                                                       Transform* parent) = 0;
    virtual Task<Ref<SceneObject>> LoadGoNoInstanceAsync(std::string path, Delegate<void(SceneObject*)> callback) = 0;
    virtual SceneObject* LoadGameObject(const std::string& path) = 0;
    virtual bool ReleaseGameObject(SceneObject* obj) = 0;

    using TextAssets = std::vector<Asset<TextAsset>>;
    virtual Task<TextAssets> LoadTextAssetsAsync(std::string labelValue) = 0;
    // The callback isn't called for a group that the manifest doesn't have.
    virtual Task<TextAssets> LoadTextAssetsAsync(std::string labelValue, Delegate<void(TextAssets)> callback) = 0;
    virtual TextAssets LoadTextAssets(const std::string& labelValue) = 0;

    using Sprites = std::vector<Asset<Sprite>>;
    virtual Asset<Sprite> LoadSubSprite(const std::string& path, const std::string& subName) = 0;
    virtual Task<Asset<Sprite>> LoadSubSpriteAsync(std::string path, std::string subName,
                                                   Delegate<void(Asset<Sprite>)> callback) = 0;
    // The callback isn't called when the bundle can't be loaded.
    virtual Task<> LoadSpritesAsync(std::string path, Delegate<void(Sprites)> callback) = 0;
    virtual Task<Sprites> LoadTextureSprites(std::string label, Delegate<void(Sprites)> callback) = 0;

    virtual Task<Asset<ShaderVariants>> LoadShaderVariantCollectionAsync() = 0;
    virtual Asset<Shader> LoaderShader(const std::string& shaderPath) = 0;    // null before the shader bundle is loaded

    virtual Task<Ref<Scene>> LoadSceneAsync(std::string assetPath, SceneMode loadSceneMode) = 0;
    virtual void InitResLoader(bool isFull, Delegate<void()> completeCallback) = 0;
    // The callback isn't called when the bundle can't be loaded.
    virtual Task<std::string> PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback,
                                                bool isUIPreload) = 0;
    virtual bool IsResExist(const std::string& assetPath) = 0;    // by its address
    virtual bool ForceUnloadAsset(const std::string& bundleName) = 0;
    virtual void SaveLoadErrorRes() = 0;
};

}
