#include "resources/AssetBundleResLoader.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/ShaderVariants.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/DynamicAtlasMgr.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

namespace {
    // The bundle of an asset, by its path or its record, once it is loaded with all that it needs. Null when it can't
    // be had.
    template <class What> Task<Ref<AssetBundleInfo>> LoadBundle(What what, int32_t priority = 0) {
        auto bundle = co_await Answer<Ref<AssetBundleInfo>>(
            [&](auto answer) { GlobalContext::assetBundleManager->Load(what, priority, answer); });
        while (bundle && GlobalContext::assetBundleManager->LacksOthers(*bundle)) co_await NextFrame();
        co_return bundle;
    }

    template <class T> Task<std::vector<Asset<T>>> LoadAll(Ref<AssetBundleInfo> bundle) {
        std::vector<Asset<T>> all;
        for (auto& asset : co_await bundle->mainObjectsAsync())
            if (auto one = asset.template As<T>()) all.push_back(one);
        co_return all;
    }

    [[noreturn]] void NotImplemented() {
        throw std::runtime_error("not implemented: bundles are only loaded asynchronously");
    }
    std::string PathOfUI(const std::string& packageName) {
        return "ui/" + packageName + "/" + packageName + "_fui.bytes";
    }
}

// Assets.

Task<Asset<Resource>> AssetBundleResLoader::LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) {
    auto bundle = co_await LoadBundle(path, priority);
    if (!bundle) co_return Asset<Resource>();
    bundle->Retain();
    co_return co_await bundle->GetObjectAsync(path, kind);
}

Asset<Resource> AssetBundleResLoader::LoadResource(const std::string& path, Bundle::Kind kind) {
    auto asset = std::make_shared<Asset<Resource>>();
    GlobalContext::assetBundleManager->Load(path, [=, caller = std::weak_ptr(asset)](Ref<AssetBundleInfo> bundle) {
        if (!bundle) return;
        bundle->Retain();
        if (auto wanted = caller.lock()) *wanted = bundle->GetObject(path, kind);
    });
    return *asset;
}

bool AssetBundleResLoader::Release(const std::string& assetPath) {
    AssetBundleInfo* bundle =
        assetPath.empty() ? nullptr : GlobalContext::assetBundleManager->FindBundleInfo(assetPath);
    if (bundle) bundle->Release();
    return bundle;
}

int32_t AssetBundleResLoader::GetAssetRefCount(const std::string& assetPath) {
    return GlobalContext::assetBundleManager->GetAssetBundleRefCount(assetPath);
}

bool AssetBundleResLoader::IsResExist(const std::string& assetPath) {
    auto& reader = GlobalContext::assetBundleManager->depInfoReader();
    auto record = reader ? reader->GetAssetBundleData(assetPath) : nullptr;
    return record && !record->name().empty();
}

Task<std::string> AssetBundleResLoader::PreLoadCacheAsync(std::string path, Delegate<void(std::string)> callback,
                                                          bool isUIPreload) {
    auto bundle = co_await LoadBundle(path);
    if (!bundle) co_return "";
    if (isUIPreload) bundle->AlwaysRetain();
    bundle->PreLoadRetain();
    callback(path);
    co_return path;
}

bool AssetBundleResLoader::ForceUnloadAsset(const std::string& bundleName) {
    GlobalContext::assetBundleManager->RemoveBundle(bundleName);
    return true;
}

void AssetBundleResLoader::InitResLoader(bool isFull, Delegate<void()> completeCallback) {
    GlobalContext::assetBundleManager->Init(isFull, std::move(completeCallback));
}

// Objects and scenes.

Task<Ref<SceneObject>> AssetBundleResLoader::LoadGameObjectAsync(std::string path,
                                                                 Delegate<void(SceneObject*)> callback,
                                                                 int32_t priority) {
    Ref<SceneObject> instance;
    if (auto bundle = co_await LoadBundle(path, priority)) {
        auto source = co_await bundle->GetObjectAsync<Template>(path);
        if (co_await IsForNobody(callback)) co_return instance;
        if (bundle) instance = bundle->Instantiate(source);
    }
    callback(instance.get());
    co_return instance;
}

Task<Ref<SceneObject>> AssetBundleResLoader::LoadGameObjectAsync(std::string assetName, Vector3 position,
                                                                 Quaternion rotation, Transform* parent) {
    Ref<Transform> place = parent;
    Ref<SceneObject> instance = co_await LoadGameObjectAsync(std::move(assetName), {}, 0);
    if (co_await IsForNobody(nullptr)) Destroy(std::exchange(instance, {}));
    if (!instance) co_return instance;
    if (place) instance->transform.SetParent(place.get());
    instance->transform.set_position(position);
    instance->transform.set_rotation(rotation);
    co_return instance;
}

Task<Ref<SceneObject>> AssetBundleResLoader::LoadGoNoInstanceAsync(std::string path,
                                                                   Delegate<void(SceneObject*)> callback) {
    return LoadGameObjectAsync(std::move(path), std::move(callback), 0);
}

SceneObject* AssetBundleResLoader::LoadGameObject(const std::string&) { NotImplemented(); }

bool AssetBundleResLoader::ReleaseGameObject(SceneObject* obj) {
    Destroy(obj);
    return obj;
}

Task<Ref<Scene>> AssetBundleResLoader::LoadSceneAsync(std::string assetPath, SceneMode loadSceneMode) {
    auto bundle = co_await LoadBundle(assetPath);
    if (!bundle) co_return Ref<Scene>();
    bundle->Retain();
    Ref<Scene> scene;
    for (bool isAgain = true; isAgain && bundle;) {
        Ref<Bundle> read = bundle->bundle;
        scene = co_await Scenes::LoadAsync("Assets/Scene/" + assetPath, loadSceneMode);
        isAgain = !scene && bundle && co_await bundle->IsReplaced(read);    // it was damaged
    }
    if (!scene && bundle) bundle->Release();
    co_return scene;
}

// Texts.

namespace {
    // Null: the manifest has no such group of texts.
    BundleRecord FindTexts(const std::string& label) {
        // The look-up also finds "distributestream" by a text that merely contains it.
        if (label != "distributestream" && Contains(label, "distributestream")) return nullptr;
        auto record = AssetBundleDataReader::GetAssetBundleDataByLabelValue(label);
        return record && !record->name().empty() ? record : nullptr;
    }
}

Task<ResLoaderInterface::TextAssets> AssetBundleResLoader::LoadTextAssetsAsync(std::string labelValue) {
    auto bundle = co_await LoadBundle(FindTexts(labelValue));
    if (!bundle) co_return TextAssets();
    if (labelValue == "lua" || labelValue == "config_lua") {    // for good: they are read again and again
        bundle->Retain();
        bundle->Retain();
    }
    co_return co_await LoadAll<TextAsset>(bundle);
}

Task<ResLoaderInterface::TextAssets> AssetBundleResLoader::LoadTextAssetsAsync(std::string labelValue,
                                                                               Delegate<void(TextAssets)> callback) {
    const bool isKnown = bool(FindTexts(labelValue));
    auto texts = co_await LoadTextAssetsAsync(std::move(labelValue));
    if (isKnown) callback(texts);
    co_return texts;
}

ResLoaderInterface::TextAssets AssetBundleResLoader::LoadTextAssets(const std::string&) { NotImplemented(); }

// Pictures.

Asset<Sprite> AssetBundleResLoader::LoadSubSprite(const std::string&, const std::string&) { NotImplemented(); }

Task<Asset<Sprite>> AssetBundleResLoader::LoadSubSpriteAsync(std::string path, std::string subName,
                                                             Delegate<void(Asset<Sprite>)> callback) {
    const std::string key = path + "/" + subName;
    const bool isLoose = Contains(path, "TextureTogether");    // single textures, put together while the game runs
    auto& atlas = GlobalContext::dynamicAtlasMgr;
    Asset<Sprite> sprite;
    if (isLoose && atlas->isExistsTexture(key)) {
        sprite = atlas->GetDynamicSprite(key);
    } else if (auto bundle = co_await LoadBundle(path)) {
        bundle->Retain();
        if (!isLoose) {
            sprite = co_await bundle->GetChildData<Sprite>(subName);
        } else if (auto texture = co_await bundle->GetObjectAsync<Texture2D>(key)) {
            atlas->SetTexture(texture, key);
            sprite = atlas->GetDynamicSprite(key);
        } else {
            LogHelper::Warning("err icon path ==========> " + key);
        }
    }
    callback(sprite);
    co_return sprite;
}

Task<> AssetBundleResLoader::LoadSpritesAsync(std::string path, Delegate<void(Sprites)> callback) {
    auto bundle = co_await LoadBundle(path);
    if (!bundle) co_return LogHelper::Error("LoadSpritesAsync ==========================" + path);
    bundle->Retain();
    callback(co_await LoadAll<Sprite>(bundle));
}

Task<ResLoaderInterface::Sprites> AssetBundleResLoader::LoadTextureSprites(std::string label,
                                                                           Delegate<void(Sprites)> callback) {
    Sprites sprites;
    if (auto bundle = co_await LoadBundle(label)) {
        bundle->Retain();
        sprites = co_await LoadAll<Sprite>(bundle);
    } else {
        LogHelper::Warning("==========================assetbundle is null:" + label);
    }
    callback(sprites);
    co_return sprites;
}

Task<std::vector<Asset<Resource>>> AssetBundleResLoader::LoadUIAsync(std::string packageName) {
    auto bundle = co_await LoadBundle(PathOfUI(packageName));
    if (!bundle) co_return std::vector<Asset<Resource>>();
    bundle->Retain();
    co_return co_await bundle->mainObjectsAsync();
}

bool AssetBundleResLoader::ReleaseUI(const std::string& packageName) {
    auto record = GlobalContext::assetBundleManager->FindRecord(PathOfUI(packageName));
    if (record) GlobalContext::assetBundleManager->RemoveBundle(ToLower(record->name()));
    return true;
}

// Shaders.

Task<Asset<ShaderVariants>> AssetBundleResLoader::LoadShaderVariantCollectionAsync() {
    auto& reader = GlobalContext::assetBundleManager->depInfoReader();
    auto bundle = co_await LoadBundle(reader ? reader->shader : nullptr);
    Asset<ShaderVariants> variants;
    if (!bundle) co_return variants;
    bundle->Retain();
    for (auto& asset : co_await bundle->mainObjectsAsync()) {
        if (auto shader = asset.As<Shader>()) GlobalContext::resMgr->CacheShader(shader);
        else if (!variants) variants = asset.As<ShaderVariants>();
    }
    co_return variants;
}

Asset<Shader> AssetBundleResLoader::LoaderShader(const std::string& shaderPath) {
    auto& reader = GlobalContext::assetBundleManager->depInfoReader();
    AssetBundleInfo* bundle = reader && reader->shader
                                  ? GlobalContext::assetBundleManager->GetBundleInfo(ToLower(reader->shader->name()))
                                  : nullptr;
    if (!bundle) return {};
    auto shader = bundle->GetObject<Shader>(shaderPath);
    if (!shader) LogHelper::Error("can't get shaderAsset path:" + shaderPath);
    return shader;
}

}
