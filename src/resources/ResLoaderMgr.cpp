#include "resources/ResLoaderMgr.h"

#include <cwctype>
#include <filesystem>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ResourceDefine.h"
#include "engine/drawing/ShaderVariants.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/App.h"
#include "engine/system/Settings.h"
#include "engine/system/Waits.h"
#include "engine/widgets/Font.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/ResourceHelper.h"

namespace Orvane::inline Game {

namespace {
    constexpr double COMPILE_SECONDS = 0.008;    // of a frame, for shaders; the loading window goes on moving meanwhile
    constexpr std::pair<std::string_view, std::string_view> EXTENSIONS[] = {
        {".png", "=a"},      {".jpg", "=b"},     {".mat", "=c"},
        {".fbx", "=d"},      {".txt", "=e"},     {".bytes", "=f"},
        {".asset", "=g"},    {".exr", "=h"},     {ResLoaderMgr::SCENE_EXTENSION, "=i"},
        {".shader", "=j"},   {".font", "=k"},    {".shadervariants", "=l"},
        {".cginc", "=m"},    {".hlsl", "=n"},    {".prefab", "=o"},
        {".mp3", "=p"},      {".anim", "=q"},    {".controller", "=r"},
        {".lighting", "=s"}, {".cubemap", "=t"}, {".ttf", "=u"},
        {".tga", "=v"},      {".xml", "=w"},     {".mp4", "=az"}};

    // Addresses are in lower case in every alphabet.
    std::string LowerAll(std::string_view path) {
        static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        if (!unicode) return ToLower(path);
        std::u32string chars = ToChars(path);
        for (char32_t& c : chars) c = char32_t(towlower_l(wint_t(c), unicode));
        return FromChars(chars);
    }

    Task<> ReleaseOnceLoaded(std::shared_ptr<Task<Ref<Scene>>> scene) {
        if (auto loaded = co_await *scene) ResourceHelper::ReleaseScene(loaded);
    }

    std::string Convert(std::string_view path) {
        std::string_view name = path.substr(path.find_last_of("/\\") + 1);
        if (size_t dot = name.rfind('.'); dot != name.npos)
            for (auto& [extension, code] : EXTENSIONS)
                if (name.substr(dot) == extension)
                    return LowerAll(Replace(path, extension, code));    // also where it stands before
        return LowerAll(path);
    }
}

const std::string& ResLoaderMgr::GetConvertAddressName(std::string_view assetName) {
    auto known = mAddressNameDic.find(assetName);
    if (known == mAddressNameDic.end()) known = mAddressNameDic.emplace(assetName, Convert(assetName)).first;
    return known->second;
}

void ResLoaderMgr::Init() {
    ResourceDefine::Init();
    ResourceHelper::Init();
}

void ResLoaderMgr::DoClean() {
    ++mCleanCount;
    fontTextureWarmedUp = shaderloaded = false;
    ReleaseAll(true);
}

// Shaders.

std::string ResLoaderMgr::GetShader(ShaderType type) {
    switch (type) {
        case ShaderType::Color: return ResourceDefine::colorShader;
        case ShaderType::Texture: return ResourceDefine::textureShader;
        case ShaderType::TextureForceTransparent: return ResourceDefine::textureForceTransparentShader;
        case ShaderType::Rim: return ResourceDefine::rimShader;
        case ShaderType::TransparentXray: return ResourceDefine::transparentXrayShader;
        case ShaderType::Xray: return ResourceDefine::xrayShader;
        case ShaderType::UIPlayer: return ResourceDefine::uiPlayerShader;
        case ShaderType::VxPlayer: return ResourceDefine::vxPlayerShader;
        case ShaderType::VxPlayerUltimate: return ResourceDefine::vxPlayerUltimateShader;
        case ShaderType::VxCharacter: return ResourceDefine::vxCharacterShader;
        case ShaderType::VxCharacterTransparent: return ResourceDefine::vxCharacterTransparentShader;
        case ShaderType::VxCharacterCubemap: return ResourceDefine::vxCharacterCubemapShader;
        case ShaderType::VxCharacterCubemapXray: return ResourceDefine::cubemapXrayShader;
        default: return "";
    }
}

void ResLoaderMgr::CacheShader(const Asset<Shader>& shader) { mShaderDict[shader->name] = shader; }

Asset<Shader> ResLoaderMgr::GetShaderByPath(const std::string& shaderPath) {
    if (auto* name = ResourceDefine::shaderNameDefines.Find(shaderPath))
        if (auto known = mShaderDict.find(*name); known != mShaderDict.end() && known->second) return known->second;
    return LoadShader(shaderPath);
}

Asset<Shader> ResLoaderMgr::LoadShader(const std::string& shaderPath) {
    auto shader = ResourceHelper::resLoader->LoaderShader(shaderPath);
    if (!shader) return shader;
    if (!ResourceDefine::shaderNameDefines.Has(shaderPath))
        ResourceDefine::shaderNameDefines[shaderPath] = shader->name;
    auto& known = mShaderDict[shader->name];
    if (!known) known = shader;
    return known;
}

// Warming up.

Task<> ResLoaderMgr::WarmUpShaderVariants() {
    if (shaderloaded) co_return;
    const int32_t cleanCount = mCleanCount;
    auto variants = co_await ResourceHelper::resLoader->LoadShaderVariantCollectionAsync();
    if (cleanCount != mCleanCount) co_return;
    double begin = Clock::Stopwatch();
    for (size_t i = 0; variants && i < variants->variants.size(); ++i) {
        if (Clock::Stopwatch() - begin >= COMPILE_SECONDS) {
            co_await NextFrame();
            if (cleanCount != mCleanCount) co_return;
            begin = Clock::Stopwatch();
        }
        variants->variants[i].Compile();
    }
    shaderloaded = true;
}

void ResLoaderMgr::WarmUpFontTexture() {
    if (!fontTextureWarmedUp) LoadFontTexture();
}

Task<> ResLoaderMgr::LoadFontTexture() {
    const int32_t cleanCount = mCleanCount;
    auto fontLoad = ResourceHelper::LoadResourceAsync<Font>(ResourceDefine::mainFontPath);
    auto charactersLoad = ResourceHelper::LoadResourceAsync<TextAsset>(ResourceDefine::characterSetPath);
    auto font = co_await fontLoad;
    auto characters = co_await charactersLoad;
    if (cleanCount != mCleanCount) co_return;
    if (font) mWRYHFont = font;
    if (font && characters) font->RequestCharacters(characters->text(), GlobalConstant::WARMUP_FONT_SIZE);
    fontTextureWarmedUp = true;    // without the font, too: the login waits for it
}

// Sub-packages and pre-downloads.

void ResLoaderMgr::SetmSubpackageResDicValue(const std::string& path) { mSubpackageResDic[path] = path; }

int64_t ResLoaderMgr::GetSubpackSize() const {
    int64_t size = 0;
    auto& manifest = GlobalContext::assetBundleManager->depInfoReader();
    for (auto& [key, path] : mSubpackageResDic) {
        auto record = manifest ? manifest->GetAssetBundleData(key) : nullptr;
        if (!record) throw std::runtime_error("the manifest lacks the sub-package " + key);
        size += record->size();
    }
    return size / 1048576;
}

void ResLoaderMgr::SetPreDownDicValue(const std::string& path) {
    if (!mPredownResDic.Has(path)) mPredownResDic[path] = Format("{0}_{1}", subPackageType, ++downSort);
}

void ResLoaderMgr::WritePreDownFile() const {
    std::string text;
    for (auto& [key, value] : mPredownResDic) text += key + "," + value + "\n";
    std::string path =
        Format("{0}/subpack/predown_{1}.txt", std::filesystem::current_path().string(), ConnectParams::current().prof);
    if (!WriteFile(path, text)) throw std::runtime_error("can not write " + path);
}

// Handles.

ResLoaderMgr::LoadHandle ResLoaderMgr::LoadScene(const std::string& sceneName, SceneMode loadSceneMode) {
    auto scene =
        std::make_shared<Task<Ref<Scene>>>(ResourceHelper::resLoader->LoadSceneAsync(sceneName, loadSceneMode));
    return [scene] { ReleaseOnceLoaded(scene); };
}

bool ResLoaderMgr::Release(const std::string& assetPath) {
    auto* handles = mCacheHandleMap.Find(assetPath);
    if (!handles || handles->empty()) return false;
    LoadHandle oldest = std::move(handles->front());
    handles->pop_front();
    if (handles->empty()) mCacheHandleMap.Remove(assetPath);
    Release(oldest);
    return true;
}

void ResLoaderMgr::Release(const LoadHandle& handle) {
    try {
        handle();
    } catch (const std::exception& error) {
        LogHelper::Error(std::string("An asset can't be released: ") + error.what());
    }
}

bool ResLoaderMgr::ReleaseInstance(SceneObject* obj) { return ResourceHelper::ReleaseGameObject(obj); }

template <class F> void ResLoaderMgr::ReleaseHandles(F&& isWanted) {
    auto all = std::exchange(mCacheHandleMap, {});
    for (auto& [path, handles] : all) {
        if (!isWanted(path)) mCacheHandleMap[path] = std::move(handles);
        else
            for (auto& handle : handles) Release(handle);
    }
}

void ResLoaderMgr::ReleaseAll(bool isKeepIndispensableRes) {
    ReleaseHandles([&](auto& path) { return !isKeepIndispensableRes || !IsIndispensableRes(path); });
    mShaderDict.clear();
}

void ResLoaderMgr::ReleaseAllConfig() {
    ReleaseHandles([](auto& path) { return Contains(path, "config"); });
}

// Other.

void ResLoaderMgr::SetCatalogName(const std::string& catalogName) {
    Settings::SetText(CatalogNameKey, catalogName);
    Settings::Save();
}

void ResLoaderMgr::LoadLocalScene(std::string_view sceneAssetName) {
    std::string extension = "_" + std::string(SCENE_EXTENSION + 1);
    Scenes::Load(Replace(FileNameOf(sceneAssetName), extension, ""));
}

std::optional<std::string> ResLoaderMgr::GetNoAssetsPath(std::string_view path) {
    auto parts = Split(path, "/");
    auto assets = std::ranges::find(parts, "Assets");
    if (assets == parts.end()) return std::nullopt;
    return Join({assets, parts.end()}, "/");
}

std::vector<std::string> ResLoaderMgr::GetAllFilePaths(const std::string& dir, bool containsSub) {
    if (!dir.empty() && !SafeJoin(App::dataPath, dir)) return {};
    auto files = ListFiles(App::dataPath + "/" + dir, containsSub);
    std::erase_if(files, [](auto& file) { return file.ends_with("meta"); });
    return files;
}

}
