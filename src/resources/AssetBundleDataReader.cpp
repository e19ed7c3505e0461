#include "resources/AssetBundleDataReader.h"

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "resources/AssetBundleManager.h"

namespace Orvane {

namespace {
    // Downloads are written where their names say, so no name may lead out of the resource root.
    bool IsUsable(std::string_view name) {
        if (IsSafeName(name)) return true;
        LogHelper::Error("The manifest has a bundle whose name is no path below the resources: " + std::string(name));
        return false;
    }
}

std::vector<int32_t> AssetBundleData::dependencies() const {
    FlxVector ids = fileInfo["depends"].AsVector();
    std::vector<int32_t> dependencies(size_t(ids.length()));
    for (int32_t i = 0; i < ids.length(); ++i) dependencies[size_t(i)] = ids[i].AsInt();
    return dependencies;
}

void AssetBundleDataReader::Init(std::string bytes) {
    mManifest = std::make_shared<Manifest>();
    mManifest->table = FlxValue::Parse(std::move(bytes));
    if (mManifest->table.IsNull()) return;
    const FlxMap root = mManifest->table.AsMap();

    const FlxVector resources = root["resources"].AsVector(), patches = root["patches"].AsVector();
    const size_t count = size_t(resources.length());
    auto& records = mManifest->records;
    records.reserve(count + size_t(patches.length()) + 16);    // 16: `read` adds one or two each time
    struct Keys {
        std::string_view key;
        uint32_t hash;
        int32_t id;
    };
    std::vector<Keys> found;    // by which each record is found
    found.reserve(count);
    FlxColumn names("name"), keys("key"), ids("id");
    for (int32_t i = 0; i < resources.length(); ++i) {
        FlxMap row = resources.Peek(i).AsMap();
        const FlxText name = names.Peek(row).AsString();
        if (!IsUsable(name)) continue;
        FlxText key = keys.Peek(row).AsString();
        if (key.empty()) key = name;
        found.push_back({key, Records::HashOf(key), ids.Peek(row).AsInt()});
        records.emplace_back(std::move(row), name);
    }
    mOrdinaryCount = records.size();
    // Only now, and one map after the other: each stays in the processor's cache while it is filled.
    infoMap.reserve(count);
    for (size_t i = 0; i < mOrdinaryCount; ++i) infoMap.Set(found[i].key, &records[i], found[i].hash);
    mById.reserve(count + 2);    // 2: the shaders
    for (size_t i = 0; i < mOrdinaryCount; ++i)
        if (found[i].id > 0) mById.Set(found[i].id, &records[i]);
    for (int32_t i = 0; i < patches.length(); ++i) {
        AssetBundleData* data = &records.emplace_back(patches.Peek(i).AsMap());
        if (IsUsable(data->name())) patchMap.Set(data->name(), data);
    }

    auto read = [&](const char* key) {
        AssetBundleData* data = &records.emplace_back(root.Peek(root.KeyIndex(key)).AsMap());
        return Share(data->fileInfo.length() == 0 || IsUsable(data->name()) ? data : &records.emplace_back(FlxMap()));
    };
    lua = read("lua");
    luaConfig = read("luaConfig");
    distributestream = read("distributestream");
    msgConfig = read("msgConfig");
    proto = read("proto");
    shader = read("shader");
    config = read("config");
    buildInShader = read("buildInShader");
    for (auto& data : {shader, buildInShader}) mById.Set(data->id(), data.get());    // others depend on them
}

const AssetBundleDataReader::Records& AssetBundleDataReader::ByName() const {
    std::call_once(mHasNames, [this] {
        mByName.reserve(mOrdinaryCount);
        for (size_t i = 0; i < mOrdinaryCount; ++i) mByName.Set(mManifest->records[i].name(), &mManifest->records[i]);
    });
    return mByName;
}

BundleRecord AssetBundleDataReader::FindRole(std::string_view bundleName) const {
    for (auto& data : {shader, lua, luaConfig, distributestream, msgConfig, proto, config, buildInShader})
        if (data && !bundleName.empty() && data->name() == bundleName) return data;
    return nullptr;
}

bool AssetBundleDataReader::IsAssetBundleExist(std::string_view bundleName) const {
    return ByName().Has(bundleName) || FindRole(bundleName);
}

BundleRecord AssetBundleDataReader::GetAssetBundleData(std::string_view addressKey) const {
    if (auto* data = infoMap.Find(addressKey)) return Share(*data);
    if (auto* data = mFindsNames ? ByName().Find(addressKey) : nullptr) return Share(*data);
    if (addressKey == luaName) return lua;
    if (addressKey == luaConfigName) return luaConfig;
    if (Contains(addressKey, "distributestream")) return distributestream;
    if (addressKey == msgConfigName) return msgConfig;
    if (addressKey == protoName) return proto;
    if (addressKey == shaderName) return shader;
    if (addressKey == configName) return config;
    if (Contains(addressKey, buildInShaderName)) return buildInShader;
    return nullptr;
}

BundleRecord AssetBundleDataReader::GetAssetBundleDataByBundleId(int32_t id, std::string_view bundleName) const {
    if (auto* data = id > 0 ? mById.Find(id) : nullptr) return Share(*data);
    return FindRole(bundleName);
}

BundleRecord AssetBundleDataReader::GetAssetBundleDataByLabelValue(std::string_view labelValue) {
    auto reader = GlobalContext::assetBundleManager->depInfoReader();
    if (!reader) return nullptr;
    if (labelValue == "config") return reader->config;
    if (labelValue == "config_msg_cn") return reader->msgConfig;
    if (labelValue == "cs_proto" || labelValue == "lua_proto") return reader->proto;
    if (Contains(labelValue, "distributestream")) return reader->distributestream;
    if (labelValue == "config_lua") return reader->luaConfig;
    if (labelValue == "lua") return reader->lua;
    return nullptr;
}

}
