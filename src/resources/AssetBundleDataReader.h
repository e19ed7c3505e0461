#pragma once
#include "resources/RecordMap.h"

namespace Orvane {

// The manifest of one resource version: which bundles there are, and what is known of each.
class AssetBundleDataReader {
public:
    // The files of the bundles that have a role of their own.
    static constexpr std::string_view luaName = "lua_assets_all.bundle";
    static constexpr std::string_view luaConfigName = "res_config_lua_assets_all.bundle";
    static constexpr std::string_view distributestreamName = "res_config_distributestream_assets_all.bundle";
    static constexpr std::string_view msgConfigName = "res_config_msg_assets_all.bundle";
    static constexpr std::string_view protoName = "res_proto_assets_all.bundle";
    static constexpr std::string_view shaderName = "res_shader_assets_all.bundle";
    static constexpr std::string_view configName = "res_config_assets_all.bundle";
    static constexpr std::string_view buildInShaderName = "builtinshaders.bundle";    // with something before it
    static constexpr std::string_view fontName = "res_font_assets_all.bundle";

    void Init(std::string bytes);    // once; throws when they are damaged

    // Null when there is none.
    BundleRecord GetAssetBundleData(std::string_view addressKey) const;    // by key, then by file name
    BundleRecord GetAssetBundleDataByBundleId(int32_t id, std::string_view bundleName) const;
    static BundleRecord GetAssetBundleDataByLabelValue(std::string_view labelValue);    // in the current manifest
    bool IsAssetBundleExist(std::string_view bundleName) const;
    void ClearInfoNameMap() { mFindsNames = false; }    // bundles are found by their keys alone

    // Their keys lie in the bytes of the manifest.
    RecordMap<std::string_view> infoMap;     // ordinary bundles in its order, by address key
    RecordMap<std::string_view> patchMap;    // patch archives, by file name
    BundleRecord lua, luaConfig, distributestream, msgConfig, proto, shader, config, buildInShader;

private:
    BundleRecord FindRole(std::string_view bundleName) const;    // of those eight
    BundleRecord Share(AssetBundleData* record) const { return {mRecords, record}; }

    FlxValue mManifest;
    std::shared_ptr<std::vector<AssetBundleData>> mRecords;    // all of them; never moved
    RecordMap<std::string_view, AssetBundleData*> mByName;     // ordinary bundles, by file name
    RecordMap<int32_t, AssetBundleData*> mById;
    bool mFindsNames = true;
};

}
