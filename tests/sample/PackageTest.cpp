#include <gtest/gtest.h>

#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/bundles/Bundle.h"
#include "engine/objects/TextAsset.h"
#include "pack/PackageWriter.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/ConfigHelper.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"
#include "scene/ChunkScene.h"
#include "script/ScriptState.h"
#include "scriptapi/ClientTypes.h"
#include "support/Cdn.h"
#include "support/Client.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
// The packed sample, as the client finds it after its start.
struct PackageTest : testing::Test {
    LogWatch log;
    void SetUp() override {
        AddClientTypes();
        ASSERT_TRUE(PackageWriter("sample", App::packagePath).Write()) << log.text;
        StartClient();
        bool isReady = false;
        GlobalContext::verMgr->WaitInit(
            [&] { GlobalContext::assetBundleManager->Init(true, [&] { isReady = true; }); });
        RunUntil([&] { return isReady; });
        log.text.clear();
    }
    void TearDown() override { Frame::Quit(); }

    static AssetBundleDataReader& manifest() { return *GlobalContext::assetBundleManager->depInfoReader(); }
    static bool Has(const std::string& path) {
        return manifest().GetAssetBundleData(GlobalContext::resMgr->GetConvertAddressName(path)) != nullptr;
    }
    static std::map<std::string, std::string> TextsOf(const std::string& label) {
        auto load = ResourceHelper::resLoader->LoadTextAssetsAsync(label);
        RunUntil([&] { return load.IsDone(); });
        std::map<std::string, std::string> texts;
        for (auto& text : load.await_resume()) texts[text->name] = text->text();
        return texts;
    }
};
}

TEST_F(PackageTest, LoadsEveryBundleByTheManifest) {
    size_t asked = 0, loaded = 0;
    auto load = [&](const BundleRecord& record) {
        ++asked;
        EXPECT_TRUE(GlobalContext::verMgr->IsFileInApp(record->name(), record->md5())) << record->name();
        GlobalContext::assetBundleManager->Load(record, 1,
                                                [&](Ref<AssetBundleInfo> bundle) { loaded += bundle ? 1 : 1000; });
    };
    for (auto& [key, record] : manifest().infoMap) load(manifest().Share(record));
    for (auto& record : {manifest().lua, manifest().luaConfig, manifest().distributestream, manifest().msgConfig,
                         manifest().proto, manifest().shader, manifest().config, manifest().buildInShader})
        load(record);
    RunUntil([&] { return loaded >= asked; });
    EXPECT_EQ(loaded, asked);
    for (auto* path : {"Font/WRYH.ttf", "CharacterSet/characters.txt", "Levels/LevelsACreate.scene"})
        EXPECT_TRUE(Has(path)) << path;
    EXPECT_EQ(log.text, "");
}

TEST_F(PackageTest, HasTablesThatLeadToTheFirstSceneAndTheHero) {
    auto load = StreamManager::Instance()->LoadAllConfigTextAssets();
    RunUntil([&] { return load.IsDone(); });
    for (int64_t level : {1001, 1002}) {
        FlxMap scene =
            ConfigHelper::GetFlxConfig("scene", ConfigHelper::GetFlxConfig("world", level)["sceneId"].AsLong());
        EXPECT_TRUE(Has("Worlds/" + std::string(scene["sceneName"].AsString()) + ".scene"));
    }
    FlxMap player = ConfigHelper::GetFlxConfig("player", 1);
    for (auto* column : {"modelId", "loginModel"})
        EXPECT_TRUE(Has(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", player[column].AsLong()))));
    EXPECT_EQ(log.text, "");
}

TEST_F(PackageTest, HasTheSceneryOfTheValleyInAChunkFile) {
    auto load = ResourceHelper::LoadResourceAsync<TextAsset>("Config/scene/WorldDusk.bytes");
    RunUntil([&] { return load.IsDone(); });
    auto scenery = ChunkScene::LoadScene(load.await_resume()->text());
    EXPECT_EQ(scenery->name, "WorldDusk");
    EXPECT_EQ(scenery->tree.count, int32_t(scenery->items.size()));
    std::map<std::string, int> pieces;
    for (auto& item : scenery->items) {
        ++pieces[item.parent + "/" + item.name];
        EXPECT_TRUE(Has(item.prefab)) << item.prefab;
        Bounds box{item.center, item.extents};
        EXPECT_TRUE(box.Contains(item.pos + UP) && box.size().y > 3 && box.size().x < 30) << item.name;
    }
    EXPECT_EQ(pieces["map/low/prefab/castle"], 1);
    EXPECT_EQ(pieces["map/low/prefab/forest/fir"], 50);
    EXPECT_EQ(log.text, "");
}

TEST_F(PackageTest, HasScriptsThatCompile) {
    auto state = Make<ScriptState>();
    for (auto* label : {"lua", "config_lua"}) {
        auto texts = TextsOf(label);
        EXPECT_FALSE(texts.empty());
        for (auto& [name, text] : texts)
            EXPECT_NO_THROW(state->Call([&](lua_State* lua) {
                if (luaL_loadbuffer(lua, text.data(), text.size(), name.c_str()) != LUA_OK) lua_error(lua);
            })) << name;
    }
    EXPECT_TRUE(TextsOf("lua").contains("Main.lua"));
    EXPECT_TRUE(TextsOf("cs_proto").contains("common"));
    EXPECT_TRUE(TextsOf("config_msg_cn").contains("main"));
}
