#include "script/LuaHotUpdateHelper.h"

#include <filesystem>

#include <gtest/gtest.h>

#include "base/File.h"
#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/system/App.h"
#include "script/LuaManager.h"

using namespace Orvane;

TEST(LuaHotUpdateHelper, TellsOfChangedFilesWhileItsKeyIsHeld) {
    Input::Attach();
    App::dataPath = testing::TempDir() + "hotUpdate";
    std::string file = App::dataPath + "/Lua/ui/Login.lua.txt";
    ASSERT_TRUE(WriteFile(file, "") && WriteFile(App::dataPath + "/Lua/notes.txt", ""));
    std::string heard;
    auto change = [&](int seconds) {
        std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + std::chrono::seconds(seconds));
        Frame::Run(0.1);
    };
    LuaManager host;
    GlobalContext::luaManager = &host;
    host.luaHotUpdate = [&](std::string path) { heard += path + ";"; };
    SceneObject::Create("scripts")->AddComponent<LuaHotUpdateHelper>();
    Frame::Run(0.1);
    change(5);
    change(5);
    EXPECT_EQ(heard, "");
    Input::SetKey(KeyCode::L, true);
    Frame::Run(0.1, 3);
    EXPECT_EQ(heard, file + ";");
    change(5);
    EXPECT_EQ(heard, file + ";" + file + ";");
    RemoveFolder(App::dataPath);
}
