#pragma once
#include <mutex>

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
    bool isNull() const { return mManifest->table.IsNull(); }    // it lists nothing, not even fixed records
    // Makes the index by file name, unless somebody has asked for it before. May be called on another thread.
    void PrepareNames() const { ByName(); }

    // Null when there is none.
    BundleRecord GetAssetBundleData(std::string_view addressKey) const;    // by key, then by file name
    BundleRecord GetAssetBundleDataByBundleId(int32_t id, std::string_view bundleName) const;
    static BundleRecord GetAssetBundleDataByLabelValue(std::string_view labelValue);    // in the current manifest
    bool IsAssetBundleExist(std::string_view bundleName) const;
    void ClearInfoNameMap() { mFindsNames = false; }    // bundles are found by their keys alone

    // Their keys and records live as long as the reader; Share gives a record that outlives it.
    using Records = RecordMap<std::string_view, AssetBundleData*>;
    Records infoMap;     // ordinary bundles in the manifest's order, by address key
    Records patchMap;    // patch archives, by file name
    BundleRecord Share(AssetBundleData* record) const { return {mManifest, record}; }
    BundleRecord lua, luaConfig, distributestream, msgConfig, proto, shader, config, buildInShader;

private:
    struct Manifest {
        FlxValue table;
        std::vector<AssetBundleData> records;    // all of them, over the table's bytes; never moved
    };

    BundleRecord FindRole(std::string_view bundleName) const;    // of those eight
    const Records& ByName() const;                               // ordinary bundles, by file name

    std::shared_ptr<Manifest> mManifest;
    size_t mOrdinaryCount = 0;    // the manifest's first records are the ordinary bundles
    mutable Records mByName;
    mutable std::once_flag mHasNames;    // mByName is filled
    RecordMap<int32_t, AssetBundleData*> mById;
    bool mFindsNames = true;
};

}
