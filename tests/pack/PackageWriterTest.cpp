#include "pack/PackageWriter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/File.h"
#include "engine/bundles/Bundle.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
// A game with a town that stays loaded, and a field; both have a rock as scenery.
struct PackageWriterTest : testing::Test {
    std::string place = JoinPath(testing::TempDir(), testing::UnitTest::GetInstance()->current_test_info()->name());
    std::string output = place + "/packed";
    PackageWriterTest() {
        Log::isOnConsole = false;
        RemoveFolder(place);
        const std::string scene =
            R"({"objects": [{"name": "map", "children": [{"name": "low", "children": [{"template": "Assets/rock.prefab"}]}]}]})";
        Add("pack.json", R"({"package": {"folder": "Windows", "resVersion": 1}, "bundles": {
            "Windows/lua_assets_all.bundle": [], "Windows/res_config_lua_assets_all.bundle": [],
            "Windows/res_config_msg_assets_all.bundle": ["Assets/Msg/*"], "Windows/res_proto_assets_all.bundle": [],
            "Windows/res_shader_assets_all.bundle": [], "Windows/orvane_builtinshaders.bundle": [],
            "Windows/res_config_distributestream_assets_all.bundle": [],
            "Windows/res_config_assets_all.bundle": ["Assets/Res/Config/*"], "Windows/*.bundle": ["Assets/*"]}})");
        Add("Assets/Msg/main.json", R"({"--": "a comment", "12": "twelve", "--": "another"})");
        Add("Assets/Res/Config/config.json", R"({"isNewSceneChunk": true})");
        Add("Assets/Res/Config/scene.json", R"({"1": {"scenePath": "Assets/Scene/Town.scene", "isLoading": 1},
                                                "2": {"scenePath": "Assets/Scene/Field.scene", "isLoading": 0}})");
        Add("Assets/rock.prefab", R"({"name": "rock"})");
        Add("Assets/Scene/Town.scene", scene);
        Add("Assets/Scene/Field.scene", scene);
    }
    void Add(const std::string& path, std::string_view content) { WriteFile(place + "/game/" + path, content); }
};
}

TEST_F(PackageWriterTest, ScenesThatStayLoadedKeepTheirScenery) {
    ASSERT_TRUE(PackageWriter(place + "/game", output).Write());
    Bundle* scenery = Bundle::LoadFile(output + "/Windows/res_scenery_assets_all.bundle");
    ASSERT_TRUE(scenery);
    EXPECT_EQ(scenery->AssetNames(), std::vector<std::string>{"Assets/Res/Config/scene/Field.bytes"});
}

TEST_F(PackageWriterTest, SaysWhereTextsAndScriptsAreWrong) {
    struct {
        std::string path, content, complaint;
    } cases[] = {
        {"Assets/Main.lua.txt", "if true then\nedn", "line:2: "},
        {"Assets/Msg/main.json", "{\"12\": \"twelve\"\n\"13\": \"thirteen\"}",
         "at line 2: a comma or a closing bracket is missing before \"13\""},
        {"Assets/Msg/main.json", "{\"12\": “twelve”}", "at line 1: “twelve” is no number, no text in straight quotes"},
        {"Assets/Msg/main.json", R"({"12": "twelve", "12": "again"})", "the code 12 stands twice"},
    };
    for (auto& c : cases) {
        RemoveFile(place + "/game/Assets/Main.lua.txt");
        Add(c.path, c.content);
        try {
            PackageWriter(place + "/game", output).Write();
            ADD_FAILURE() << c.content;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(),
                        testing::AllOf(testing::HasSubstr(c.path + ": "), testing::HasSubstr(c.complaint)));
        }
    }
}
