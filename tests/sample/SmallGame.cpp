#include "SmallGame.h"

#include <stdexcept>

#include "base/File.h"
#include "engine/system/App.h"

namespace Orvane {

namespace {
    constexpr const char* FROM_SAMPLE[] = {"Web",
                                           "Assets/Msg",
                                           "Assets/Proto",
                                           "Assets/LuaConfig",
                                           "Assets/Res/Config",
                                           "Assets/Res/Loading",
                                           "Assets/Res/Font",
                                           "Assets/Res/CharacterSet",
                                           "Assets/Resources"};

    constexpr const char* SCENE = R"({"objects": [
        {"name": "Main Camera", "tag": "MainCamera", "Camera": {"cullingMask": 0}},
        {"name": "UICamera", "layer": "UI", "position": [0, 1000, 0],
         "Camera": {"orthographic": true, "near": -1000, "far": 1000, "depth": 5, "clearFlags": "Depth", "cullingMask": 32},
         "children": [{"name": "PopupLayer", "layer": "UI", "GraphicRaycaster": {},
                       "Canvas": {"renderMode": "Camera", "worldCamera": "UICamera", "sortingOrder": 10}}]}]})";
    constexpr const char* FIGURE =
        R"({"name": "hero", "layer": "Entity", "CapsuleCollider": {"center": [0, 0.9, 0], "radius": 0.35, "height": 1.8},
            "children": [{"name": "figure", "tag": "Player", "layer": "Entity", "Animator": {}}]})";
    constexpr const char* MOTION = R"({"name": "motion", "Animator": {}})";

    constexpr const char* MAIN_SCRIPT = R"(
local Helper = Orvane.VxLuaHelper
local Login = require "Login"
local hears = {
    [6] = Login.ChooseRole, [10] = Login.Refused, [124] = Login.Closed,
    [11] = function(reason)
        local reconnect = reason == -100 and Helper.Reconnect or Helper.Relogin
        Helper.ShowMsgPanel("The connection was lost", reconnect, Helper.Relogin, "Reconnect", "Back to the login")
    end,
    [111] = function(node) if node[2] == "InitLoad" then Login.Begin() end end,
}
function GetOnDataTable() return {} end
function Orvane.VxLuaCore.onEvent(id, ...) if hears[id] then hears[id](...) end end
)";

    constexpr std::pair<const char*, const char*> OWN[] = {
        {"Lua/Main.lua.txt", MAIN_SCRIPT},
        {"Scene/Levels/LevelsACreate.scene", SCENE},
        {"Scene/Worlds/WorldDusk.scene", SCENE},
        {"Res/Model/Hero/hero.prefab", FIGURE},
        {"Res/Model/Hero/motion.prefab", MOTION},
        {"Res/Model/Archer/archer.prefab", FIGURE},
        {"Res/Model/Archer/motion.prefab", MOTION},
        {"Res/Config/distributestream/1001.json", "{}"},
        {"Res/Config/distributestream/1002.json", "{}"},
        {"Shader/game.shadervariants", R"({"variants": []})"},
    };

    std::string Read(const std::string& path) {
        if (auto text = ReadFile(path)) return *text;
        throw std::runtime_error(path + " can't be read.");
    }
}

std::string WriteSmallGame() {
    const std::string sample = "sample/", game = App::temporaryPath + "/game/";
    auto copy = [&](const std::string& file) { WriteFile(game + file, Read(sample + file)); };
    for (auto* file :
         {"pack.json", "Assets/Scene/loading.scene", "Assets/Lua/Login.lua.txt", "Assets/Lua/Saved.lua.txt"})
        copy(file);
    for (auto* folder : FROM_SAMPLE)
        for (auto& path : ListFiles(sample + folder, true)) copy(path.substr(sample.size()));
    for (auto& [path, text] : OWN) WriteFile(game + "Assets/" + path, text);
    WriteFile(game + "Assets/Resources/Loading/dusk.jpg", Read(sample + "Assets/Resources/UI/small.png"));
    return game.substr(0, game.size() - 1);
}

}
