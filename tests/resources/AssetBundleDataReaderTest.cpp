#include "resources/AssetBundleDataReader.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "context/GlobalContext.h"
#include "resources/AssetBundleManager.h"

using namespace Orvane;

namespace {
void Install(const char* json) {
    GlobalContext::assetBundleManager = AssetBundleManager::Instance();
    GlobalContext::assetBundleManager->InitVersionInfo(FlxValue::Write(Json::Parse(json)));
}
std::string NameOf(const BundleRecord& record) { return record ? std::string(record->name()) : "none"; }
}

TEST(AssetBundleDataReader, FindsBundlesByEachOfTheirNames) {
    Install(R"({
        "resources": [{"key": "ui/a", "name": "a.bundle", "id": 1, "depends": [2, 9], "type": 6, "md5": "0A"},
                      {"key": "a.bundle", "name": "b.bundle", "id": 2},
                      {"key": "evil", "name": "../evil"}, {"key": "nameless"}, {"name": "keyless"}],
        "patches": [{"name": "1_2_patch.7z"}],
        "lua": {"name": "lua_assets_all.bundle"}, "shader": {"name": "res_shader_assets_all.bundle", "id": 9},
        "distributestream": {"name": "streams"}})");
    auto reader = GlobalContext::assetBundleManager->depInfoReader();

    struct {
        const char *key, *name;
    } byKey[] = {{"ui/a", "a.bundle"},
                 {"a.bundle", "b.bundle"},
                 {"b.bundle", "b.bundle"},
                 {"keyless", "keyless"},
                 {"evil", "none"},
                 {"", "none"},
                 {"res_shader_assets_all.bundle", "res_shader_assets_all.bundle"},
                 {"config/distributestream/7", "streams"},
                 {"UI/A", "none"},
                 {"1_2_patch.7z", "none"},
                 {"res_config_assets_all.bundle", ""}};
    for (auto& c : byKey) EXPECT_EQ(NameOf(reader->GetAssetBundleData(c.key)), c.name) << c.key;

    struct {
        int id;
        const char *file, *name;
    } byId[] = {{2, "", "b.bundle"},
                {9, "", "res_shader_assets_all.bundle"},
                {0, "res_shader_assets_all.bundle", "res_shader_assets_all.bundle"},
                {0, "b.bundle", "none"},
                {7, "", "none"}};
    for (auto& c : byId)
        EXPECT_EQ(NameOf(reader->GetAssetBundleDataByBundleId(c.id, c.file)), c.name) << c.id << c.file;

    struct {
        const char *label, *name;
    } byLabel[] = {{"lua", "lua_assets_all.bundle"}, {"distributestream", "streams"}, {"shader", "none"}};
    for (auto& c : byLabel) EXPECT_EQ(NameOf(reader->GetAssetBundleDataByLabelValue(c.label)), c.name) << c.label;

    auto a = reader->GetAssetBundleData("ui/a");
    EXPECT_EQ(a->dependencies(), (std::vector<int32_t>{2, 9}));
    EXPECT_TRUE(a->isCore() && a->isEss());
    EXPECT_FALSE(a->isCreatePlayer() || a->isEssGame());
    EXPECT_TRUE(reader->IsAssetBundleExist("streams"));
    EXPECT_FALSE(reader->IsAssetBundleExist("1_2_patch.7z") || reader->IsAssetBundleExist("../evil") ||
                 reader->IsAssetBundleExist(""));
    reader->ClearInfoNameMap();
    EXPECT_EQ(NameOf(reader->GetAssetBundleData("b.bundle")), "none");

    Install("null");
    EXPECT_EQ(a->md5(), "0A");    // it keeps its manifest
    reader = GlobalContext::assetBundleManager->depInfoReader();
    EXPECT_EQ(NameOf(reader->GetAssetBundleData("lua_assets_all.bundle")), "none");
    EXPECT_EQ(NameOf(reader->GetAssetBundleDataByBundleId(0, "lua_assets_all.bundle")), "none");
    EXPECT_THROW(GlobalContext::assetBundleManager->InitVersionInfo("damaged"), std::runtime_error);
    EXPECT_EQ(GlobalContext::assetBundleManager->depInfoReader(), reader);
}
