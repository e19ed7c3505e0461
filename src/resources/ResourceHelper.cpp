#include "resources/ResourceHelper.h"

#include "base/Json.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/VxCoroutine.h"
#include "engine/drawing/Shader.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Scenes.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

void ResourceHelper::Init() {
    if (!resLoader) resLoader = std::make_unique<AssetBundleResLoader>();
}
bool ResourceHelper::Release(const std::string& assetPath) { return resLoader->Release(assetPath); }

Task<Ref<SceneObject>> ResourceHelper::LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                                           int32_t priority) {
    return resLoader->LoadGameObjectAsync(std::move(path), std::move(callback), priority);
}
Task<Ref<SceneObject>> ResourceHelper::LoadGoNoInstanceAsync(std::string path, Delegate<void(SceneObject*)> callback) {
    return resLoader->LoadGoNoInstanceAsync(std::move(path), std::move(callback));
}
SceneObject* ResourceHelper::LoadGameObject(const std::string& path) { return resLoader->LoadGameObject(path); }
bool ResourceHelper::ReleaseGameObject(SceneObject* obj) { return resLoader->ReleaseGameObject(obj); }

bool ResourceHelper::ReleaseScene(Ref<Scene> scene) {
    const std::string name = scene->name;
    Scenes::UnloadAsync(scene);
    if (Contains(name, "loading")) return false;
    return Release(ScenePath(name));
}

std::string ResourceHelper::ScenePath(const std::string& name) {
    return (Contains(name, "World") ? "Worlds/" : "Levels/") + name + ResLoaderMgr::SCENE_EXTENSION;
}

Task<std::string> ResourceHelper::LoadTxtAsync(std::string sPath) {
    auto text = co_await LoadResourceAsync<TextAsset>(std::move(sPath));
    co_return text ? text->text() : "";
}

std::string ResourceHelper::LoadTxt(const std::string& sPath) {
    auto text = LoadResource<TextAsset>(sPath);
    return text ? text->text() : "";
}

Value ResourceHelper::GetJsonData(const std::string& sPath) {
    std::string text = LoadTxt(sPath);
    return text.empty() ? Value() : Json::Parse(text);
}

ValueMap ResourceHelper::ParseJsonFile(const std::string& sFile) {
    try {
        Value json = GetJsonData(sFile);
        if (!json.IsMap()) throw std::runtime_error("it holds no JSON object");
        return json.map();
    } catch (...) {
        LogHelper::Error(Format("JsonHelper: ParseJsonFile {0} error ", sFile));
        LogHelper::Exception(std::current_exception());
        return {};
    }
}

void ResourceHelper::ReadBinary(std::string path, Delegate<void(Bytes)> callback) {
    if (GlobalContext::resMgr) VxCoroutine::Execute([=] { return CommonHelper::ReadBytes(path, callback); });
}

Task<Asset<Shader>> ResourceHelper::LoaderShaderAsync(std::string shaderPath) {
    if (auto known = GlobalContext::resMgr->GetShaderByPath(shaderPath)) co_return known;
    co_return co_await LoadResourceAsync<Shader>(std::move(shaderPath));
}

Task<ResLoaderInterface::Sprites> ResourceHelper::LoadTextureSprites(std::string labelOrPath) {
    return resLoader->LoadTextureSprites(std::move(labelOrPath), {});
}

Task<> ResourceHelper::PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback, bool isUIPreload) {
    co_await resLoader->PreLoadCacheAsync(std::move(path), std::move(callback), isUIPreload);
}

}
