#pragma once
#include "resources/ResLoaderInterface.h"

namespace Orvane {

// Loads from the bundles that the manifest lists.
class AssetBundleResLoader : public ResLoaderInterface {
public:
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) override;
    Asset<Resource> LoadResource(const std::string& path, Bundle::Kind kind) override;
    bool Release(const std::string& assetPath) override;

    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t priority) override;
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string assetName, Vector3 position, Quaternion rotation,
                                               Transform* parent) override;
    Task<Ref<SceneObject>> LoadGoNoInstanceAsync(std::string path, Delegate<void(SceneObject*)> callback) override;
    SceneObject* LoadGameObject(const std::string& path) override;    // throws: there are only the asynchronous forms
    bool ReleaseGameObject(SceneObject* obj) override;

    Task<TextAssets> LoadTextAssetsAsync(std::string labelValue) override;
    Task<TextAssets> LoadTextAssetsAsync(std::string labelValue, Delegate<void(TextAssets)> callback) override;
    TextAssets LoadTextAssets(const std::string& labelValue) override;    // throws

    Asset<Sprite> LoadSubSprite(const std::string& path, const std::string& subName) override;    // throws
    Task<Asset<Sprite>> LoadSubSpriteAsync(std::string path, std::string subName,
                                           Delegate<void(Asset<Sprite>)> callback) override;
    Task<> LoadSpritesAsync(std::string path, Delegate<void(Sprites)> callback) override;    // silent on failure
    Task<Sprites> LoadTextureSprites(std::string label, Delegate<void(Sprites)> callback) override;

    // Also caches the shaders of the same bundle.
    Task<Asset<ShaderVariants>> LoadShaderVariantCollectionAsync() override;
    Asset<Shader> LoaderShader(const std::string& shaderPath) override;

    Task<Ref<Scene>> LoadSceneAsync(std::string assetPath, SceneMode loadSceneMode) override;
    void InitResLoader(bool isFull, Delegate<void()> completeCallback) override;
    Task<std::string> PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback,
                                        bool isUIPreload) override;
    bool IsResExist(const std::string& assetPath) override;
    bool ForceUnloadAsset(const std::string& bundleName) override;
    void SaveLoadErrorRes() override {}

    Task<std::vector<Asset<Resource>>> LoadUIAsync(std::string packageName);    // all that a UI package has
    bool ReleaseUI(const std::string& packageName);
    int32_t GetAssetRefCount(const std::string& assetPath);
};

}
