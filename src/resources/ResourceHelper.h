#pragma once
#include <memory>
#include <string>

#include "resources/ResLoaderInterface.h"

namespace Orvane {

// Loads what the game needs by path ("Font/WRYH.ttf"). What can't be loaded is null or empty. Every task ends, and its
// callback is called just before, with the same result.
//     if (auto font = co_await ResourceHelper::LoadResourceAsync<Font>("Font/WRYH.ttf")) ...
class ResourceHelper {
public:
    static void Init();
    static inline std::unique_ptr<ResLoaderInterface> resLoader;    // set for good when the client starts

    // An asset holds its bundle until Release is called as often. It is released when all who asked for it have gone.
    template <class T> static Task<Asset<T>> LoadResourceAsync(std::string path, Delegate<void(Asset<T>)> callback = {},
                                                               int32_t priority = 0) {
        Asset<T> asset = (co_await resLoader->LoadResourceAsync(path, priority, Bundle::Is<T>)).template As<T>();
        if (asset && co_await IsForNobody(callback)) Release(path);
        callback(asset);
        co_return asset;
    }
    template <class T> static Asset<T> LoadResource(const std::string& path) {    // null while it isn't loaded yet
        return resLoader->LoadResource(path, Bundle::Is<T>).template As<T>();
    }
    static bool Release(const std::string& assetPath);

    // A new object in the scene. It isn't made when all who asked for it have gone.
    static Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback = {},
                                                      int32_t priority = 0);
    static Task<Ref<SceneObject>> LoadGoNoInstanceAsync(std::string path, Delegate<void(SceneObject*)> callback = {});
    static SceneObject* LoadGameObject(const std::string& path);
    static bool ReleaseGameObject(SceneObject* obj);
    static bool ReleaseScene(Ref<Scene> scene);               // unloads it, and releases its asset
    static std::string ScenePath(const std::string& name);    // of that asset

    static Task<std::string> LoadTxtAsync(std::string sPath);
    static std::string LoadTxt(const std::string& sPath);
    static Value GetJsonData(const std::string& sPath);         // none when it is missing; throws when it is no JSON
    static ValueMap ParseJsonFile(const std::string& sFile);    // empty on failure, which is logged
    static void ReadBinary(std::string path, Delegate<void(Bytes)> callback);    // not called when it can't be read
    static Task<Asset<Shader>> LoaderShaderAsync(std::string shaderPath);
    static Task<ResLoaderInterface::Sprites> LoadTextureSprites(std::string labelOrPath);
    static Task<> PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback, bool isUIPreload);
};

}
