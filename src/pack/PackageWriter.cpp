#include "pack/PackageWriter.h"

#include <algorithm>
#include <memory>
#include <set>
#include <stdexcept>

#include "base/File.h"
#include "base/Json.h"
#include "base/JsonFile.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "pack/HudArchive.h"
#include "pack/SceneryTaker.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/FileType.h"
#include "resources/FlxValue.h"
#include "resources/PublishFile.h"
#include "resources/ResLoaderMgr.h"
#include "script/Lua.h"

namespace Orvane {

namespace {
    using Reader = AssetBundleDataReader;
    constexpr std::pair<std::string_view, std::string_view> ROLES[] = {
        {Reader::luaName, "lua"},
        {Reader::luaConfigName, "luaConfig"},
        {Reader::distributestreamName, "distributestream"},
        {Reader::msgConfigName, "msgConfig"},
        {Reader::protoName, "proto"},
        {Reader::shaderName, "shader"},
        {Reader::configName, "config"},
        {Reader::buildInShaderName, "buildInShader"}};

    constexpr std::string_view HUD_ARCHIVE = "Assets/Res/UI/Hud/assets_all.bytes";
    constexpr std::string_view CHUNK_BUNDLE = "res_scenery_assets_all.bundle";    // beside the tables' own

    // Shaders are asked for as resources, also by each other and by materials.
    void MoveShaders(BundleFile::Source& source) {
        constexpr std::string_view FROM = "Assets/Shader/", TO = "Assets/Res/Shader/";
        bool isShader = source.path.starts_with(FROM);
        if (isShader) source.path.replace(0, FROM.size(), TO);
        if (isShader || source.path.ends_with(".mat")) source.content = Replace(source.content, FROM, TO);
    }

    // {"124": "a text", "--": "a comment"}: the client goes without the texts of a file that it can't read.
    void CheckTexts(const BundleFile::Source& source) {
        if (!source.path.starts_with("Assets/Msg/") || !source.path.ends_with(".json")) return;
        std::set<std::string> codes;
        for (auto& [code, text] : Json::Members(source.content))
            if (isdigit(uint8_t(code[0])) && !codes.insert(code).second)
                throw std::runtime_error("the code " + code + " stands twice");
    }

    void CheckScript(const BundleFile::Source& source) {
        if (!source.path.ends_with(".lua.txt")) return;
        std::unique_ptr<lua_State, decltype(&lua_close)> lua(luaL_newstate(), lua_close);
        const std::string& code = source.content;
        if (luaL_loadbufferx(lua.get(), code.data(), code.size(), "=line", "t") != LUA_OK)
            throw std::runtime_error(lua_tostring(lua.get(), -1));    // "line:12: 'end' expected"
    }

    void MakeTable(BundleFile::Source& source) {
        if (!Contains(source.path, "/Config/") || !source.path.ends_with(".json")) return;
        source.content = FlxValue::Write(Json::Parse(source.content));
        source.path.replace(source.path.size() - 5, 5, ".bytes");
    }

    void Save(const std::string& path, std::string_view content) {
        if (!WriteFile(path, content)) throw std::runtime_error(path + " can't be written.");
    }

    // The path by which the game asks for it.
    std::string Address(std::string_view path) {
        for (std::string_view root : {"Assets/Res/", "Assets/Scene/"})
            if (path.starts_with(root)) path.remove_prefix(root.size());
        return ResLoaderMgr::Instance()->GetConvertAddressName(path);
    }
}

PackageWriter::PackageWriter(std::string folder, std::string output)
    : mFolder(std::move(folder)), mOutput(std::move(output)), mPacker(mFolder, mOutput) {
    mPacker.prepare = [this](BundleFile::Source& source) {
        MoveShaders(source);
        try {
            CheckTexts(source);
            CheckScript(source);
            MakeTable(source);
        } catch (const std::exception& error) { throw std::runtime_error(source.path + ": " + error.what()); }
        if (source.path == HUD_ARCHIVE) source.content = MakeHudArchive(JoinPath(mFolder, FolderOf(source.path)));
    };
    std::string config = JoinPath(mFolder, "Assets/Res/Config/config.json");
    if (FileExists(config) && ReadJsonFile(config)["isNewSceneChunk"].ToBool())
        mPacker.finish = [this](BundleFile::Source& source) {
            if (source.path.ends_with(".scene") && !StaysLoaded(source.path)) TakeScenery(source);
        };
}

// The client reads no chunk file for such a scene.
bool PackageWriter::StaysLoaded(const std::string& scene) const {
    const std::string file = JoinPath(mFolder, "Assets/Res/Config/scene.json");
    const Value table = FileExists(file) ? ReadJsonFile(file) : Value();
    return std::ranges::any_of(table.map(), [&](auto& row) {
        return row.second["scenePath"].text() == scene && row.second["isLoading"].ToInt() == 1;
    });
}

bool PackageWriter::Write() {
    Value package = ReadJsonFile(JoinPath(mFolder, "pack.json"))["package"];
    mPlace = package["folder"].text() + "/";
    mVersion = package["resVersion"].ToInt();
    auto target = SafeJoin(mOutput, mPlace);
    if (mPlace == "/" || !target || mVersion < 1)
        throw std::runtime_error("pack.json: \"package\" needs a folder and a resVersion");

    RemoveFolder(*target);    // with the bundles of files that are no more
    mPacker.WriteBundles();
    if (!mChunkFiles.empty()) mPacker.WriteBundle(mPlace + std::string(CHUNK_BUNDLE), mChunkFiles);
    std::string manifest = FlxValue::Write(MakeManifest()), files;
    for (auto* name : {"_res_init_version.bytes", "_res_version.bytes"})
        Save(*target + std::to_string(mVersion) + name, manifest);
    for (auto& file : ListFiles(*target, true))
        files += file.substr(target->size()) + "," + CommonHelper::GetFileMD5(file).value() + "\n";
    Save(*target + "record.txt", files);
    const ValueList bare = package["bare"].list();
    for (auto* key : {"folder", "bare"}) package.EditMap().Remove(key);
    Save(*target + "publish.txt", Json::Write(package));
    for (auto& folder : bare) {
        std::string place = SafeJoin(mOutput, folder.text()).value();
        Save(place + "/publish.txt", Json::Write(package));
        Save(place + "/record.txt", "");
    }
    return mPacker.CheckBundles();
}

void PackageWriter::TakeScenery(BundleFile::Source& scene) {
    Value source = Json::Parse(scene.content);
    if (!SceneryTaker::HasAny(source)) return;
    std::string name = FileNameOf(scene.path);
    SceneryTaker taker(name.substr(0, name.rfind('.')));
    mPacker.ShowScene(scene.path, [&](const SceneObject& root) { taker.Take(source, root); });
    scene.content = Json::Write(source);
    mChunkFiles.push_back(
        {{Format("Assets/Res/Config/scene/{0}.bytes", taker.scene.name), {}, {}}, taker.scene.Write()});
}

// A bundle's id is its place among all, from 1 on.
Value PackageWriter::MakeManifest() {
    auto& bundles = mPacker.packed();
    for (size_t i = 0; i < bundles.size(); ++i)
        if (bundles[i].name.starts_with(mPlace))
            for (auto& path : bundles[i].paths) mBundleOfAsset[ToLower(path)] = int32_t(i) + 1;

    Value manifest = Value::Map({{"resources", Value::List()}, {"patches", Value::List()}});
    for (size_t i = 0; i < bundles.size(); ++i) {
        if (!bundles[i].name.starts_with(mPlace)) continue;
        Value record = RecordOf(bundles[i], int32_t(i) + 1);
        const std::string& file = record["name"].text();
        auto role = std::ranges::find_if(ROLES, [&](auto& role) {
            return role.first == Reader::buildInShaderName ? file.ends_with(role.first) : file == role.first;
        });
        if (role != std::end(ROLES)) {
            record.Set("type", FileType::CORE);
            manifest.Set(role->second, record);
            continue;
        }
        for (auto& path : bundles[i].paths) {
            record.Set("key", Address(path));
            record.Set("type", path.starts_with("Assets/Scene/") ? FileType::SCENE | FileType::ESSGAME : FileType::ESS);
            manifest.EditMap()["resources"].Add(record);
        }
    }
    std::string missing;
    for (auto& [file, role] : ROLES)
        if (!manifest.Has(role)) missing += "\n  " + mPlace + std::string(file);
    if (!missing.empty()) throw std::runtime_error("pack.json: the game needs these bundles, too:" + missing);
    return manifest;
}

Value PackageWriter::RecordOf(const Packer::Packed& bundle, int32_t id) const {
    std::string content = ReadFile(JoinPath(mOutput, bundle.name)).value();
    Value depends = Value::List();
    for (auto& need : bundle.needs) {
        auto found = mBundleOfAsset.find(ToLower(need.substr(0, need.find('#'))));
        bool isNew = found != mBundleOfAsset.end() && found->second != id &&
                     !std::ranges::count(depends.list(), Value(found->second));
        if (isNew) depends.Add(found->second);
    }
    return Value::Map({{"name", bundle.name.substr(mPlace.size())},
                       {"id", id},
                       {"depends", depends},
                       {"ver", mVersion},
                       {"size", int64_t(content.size())},
                       {"md5", CommonHelper::GetMD5Code(ToBytes(content), content.size())}});
}

}
