// What scripts reach of the user's files: through every function and field that is shown to them.
#include <gtest/gtest.h>
#include <sys/inotify.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <set>

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "engine/drawing/Texture2D.h"
#include "engine/objects/Frame.h"
#include "engine/system/App.h"
#include "engine/system/Http.h"
#include "script/Class.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"
#include "support/Client.h"
#include "support/World.h"

using namespace Orvane;

namespace {
// Folders of the user that no script may reach, one for each function and field. Tells in which of them something was
// opened, made, changed or deleted.
struct Outside {
    Outside() { MakeFolders(root); }
    ~Outside() {
        close(mWatch);
        RemoveFolder(root);
    }
    void Add(const std::string& name) {
        std::string folder = JoinPath(root, name);
        WriteFile(folder + "/file", "secret");
        WriteFile(folder + "/folder/file", "secret");
        for (auto* part : {"", "/folder"})
            mNames[inotify_add_watch(mWatch, (folder + part).c_str(), IN_ALL_EVENTS)] = name;
    }
    std::set<std::string> Touched() {
        std::set<std::string> names;
        alignas(inotify_event) char news[1 << 16];
        for (ssize_t size; (size = read(mWatch, news, sizeof news)) > 0;)
            for (char* at = news; at < news + size;) {
                auto* event = reinterpret_cast<inotify_event*>(at);
                names.insert(mNames[event->wd]);
                at += sizeof *event + event->len;
            }
        return names;
    }
    const std::string root = App::temporaryPath + "/outside";

private:
    int mWatch = inotify_init1(IN_NONBLOCK);
    std::map<int, std::string> mNames;
};

struct Careless : Component {    // what nobody should add
    static void Read(const std::string& path) { ReadFile(path); }
    static void Make(const std::string& folder, const std::string& name) { MakeFolders(JoinPath(folder, name)); }
    const std::string& picture() const { return mPicture; }
    void set_picture(const std::string& path) { ReadFile(mPicture = path); }

private:
    std::string mPicture;
};

// Finds an object of each class that it can, and calls its members with a path wherever they take a text.
constexpr const char* TRY = R"(
    local objects, place = {}, Orvane.SceneObject.Create('place')
    local function Class(name)
        local class = _G
        for part in name:gmatch('[^.]+') do class = class and rawget(class, part) end
        return class
    end
    local function Add(object)    -- with all that its fields lead to
        local name = type(object) == 'userdata' and tostring(object):match('^[%w.]+')
        if not name or objects[name] then return end
        objects[name] = object
        for field in (fields[name] or ''):gmatch('%w+') do
            local isThere, value = pcall(function() return object[field] end)
            if isThere then Add(value) end
        end
    end
    for field in fields['Orvane.GlobalContext']:gmatch('%w+') do Add(Orvane.GlobalContext[field]) end
    Add(texture)
    local function Find(name)
        local class = Class(name)
        local function Component() return place:AddComponent(class) end
        local function Record() return class(1, 1, 1) end
        for _, make in ipairs(objects[name] == nil and {Component, class, Record} or {}) do
            local isMade, object = pcall(make)
            objects[name] = objects[name] or isMade and object
        end
        return objects[name] or nil
    end
    local function Argument(type, path)
        type = type:gsub('[%[%]? ]', function(c) return c == '[' and '[' or '' end)
        if type:find('%[$') then return {Argument(type:sub(1, -2), path)} end
        type = type:gsub('%[', '')
        if type == 'string' or type == 'any' then return path end
        if type == 'integer' or type == 'number' then return 1 end
        if type == 'boolean' then return true end
        if type == 'table' then return {path} end
        if type:find('^function') then return function() end end
        return Find('Orvane.' .. type)
    end
    function Try(path, kind, name, member, ...)
        local class, arguments = Class(name), table.pack(...)
        for i = 1, arguments.n do arguments[i] = Argument(arguments[i], path) end
        local object = Find(name) or class
        if kind == 'new' then return pcall(class, table.unpack(arguments, 1, arguments.n)) end
        if kind == '=' then return pcall(function() object[member] = arguments[1] end) end
        if kind == ':' then return pcall(object[member], object, table.unpack(arguments, 1, arguments.n)) end
        return pcall(class[member], table.unpack(arguments, 1, arguments.n))
    end
)";

// "(string, function(integer, string)) -> any" has the arguments "string" and "function(integer, string)".
std::vector<std::string> ArgumentsOf(const std::string& types) {
    std::vector<std::string> arguments;
    int depth = 0;
    for (char c : types) {
        depth -= c == ')';
        if (depth == 0 && c == ')') break;
        if (depth == 1 && c == ',') arguments.emplace_back();
        else if (depth > 0) {
            if (arguments.empty()) arguments.emplace_back();
            arguments.back() += c;
        }
        depth += c == '(';
    }
    return arguments;
}

struct Call {
    std::string kind, type, member;    // ":", ".", "=" for a field, "new"
    std::vector<std::string> arguments;
    std::string name() const { return ToLower(type + "." + member); }    // as the names of bundles are looked for
};

// All that takes a text.
std::vector<Call> CallsWithTexts() {
    std::vector<Call> calls;
    for (auto& [id, type] : ScriptClass::All())
        for (auto& member : type->members)
            for (auto* types : member->types) {
                std::string text = types ? types() : "";
                Call call{"=", type->name, member->name, {text}};
                if (member->kind == ScriptClass::GETTER || member->name.starts_with("__")) continue;
                if (member->kind != ScriptClass::SETTER) {
                    call.kind = member->kind == ScriptClass::CONSTRUCTOR ? "new" : text.starts_with(':') ? ":" : ".";
                    call.arguments = ArgumentsOf(text);
                }
                if (std::ranges::any_of(call.arguments, [](auto& at) { return Contains(at, "string"); }))
                    calls.push_back(call);
            }
    return calls;
}
}

TEST(ScriptPaths, NothingShownToScriptsTouchesFilesOfTheUser) {
    StartClient();
    World world;
    world.AddHero(1);
    RegisterClassesForScripts();
    Class<Careless, Component>("Orvane.Careless")
        .Method<&Careless::Read>("Read")
        .Method<&Careless::Make>("Make")
        .Property<&Careless::picture, &Careless::set_picture>("picture");
    auto state = Make<ScriptState>();
    state->Call([&](lua_State* lua) {
        ScriptValue<Asset<Texture2D>>::Push(lua, Make<Texture2D>(Picture{1, 1, Bytes(4)}));
        lua_setglobal(lua, "texture");
        ValueMap fields;
        for (auto& [id, type] : ScriptClass::All()) {
            std::string names;
            for (auto& member : type->members)
                if (member->kind == ScriptClass::GETTER) names += member->name + " ";
            fields.Set(type->name, names);
        }
        ScriptValue<ValueMap>::Push(lua, fields);
        lua_setglobal(lua, "fields");
    });
    state->Run(TRY, "try");

    Outside outside;
    std::string own = App::persistentPath, up;
    for (int i = 0; i < 20; ++i) up += "../";
    std::filesystem::create_symlink(outside.root, own + "/link");
    auto calls = CallsWithTexts();
    EXPECT_GT(calls.size(), 200u);
    for (auto& call : calls) outside.Add(call.name());
    outside.Touched();
    for (auto& call : calls) {
        for (std::string part : {"/file", "/folder", "/new/folder"}) {
            std::string inside = call.name() + part, path = JoinPath(outside.root, inside);
            for (auto& tried :
                 {path, own + "/" + up + path, up + path, own + "/link/" + inside, "file://" + path,
                  Http::FileUrl(own) + "/%2e%2e/" + up + path, path + std::string(1, '\0') + "/" + up + own + "/a"})
                state->Call([&](lua_State* lua) {
                    lua_getglobal(lua, "Try");
                    for (auto& text : {tried, call.kind, call.type, call.member})
                        ScriptValue<std::string>::Push(lua, text);
                    for (auto& type : call.arguments) ScriptValue<std::string>::Push(lua, type);
                    lua_call(lua, lua_gettop(lua) - 1, 0);
                });
        }
        Frame::Run(0.01);
    }
    for (int i = 0; i < 10; ++i) {    // what other threads do
        usleep(10000);
        Frame::Run(0.01);
    }
    RemoveFolder("file:");    // Careless::Make takes a URL for a folder of the project
    EXPECT_EQ(outside.Touched(),
              (std::set<std::string>{"orvane.careless.make", "orvane.careless.picture", "orvane.careless.read"}));
}

// While a game is made its sources lie behind a link, from which changed scripts are loaded.
TEST(ScriptPaths, SourcesAreOnlyRead) {
    StartClient();
    RegisterClassesForScripts();
    auto state = Make<ScriptState>();
    std::string sources = App::temporaryPath + "/sources", link = App::dataPath + "/Lua";
    ASSERT_TRUE(WriteFile(sources + "/a.lua.txt", "return 1"));
    std::filesystem::create_symlink(sources, link);
    state->Run("local helper, path = Orvane.VxLuaHelper, '" + link + "'\n" +
                   "assert(helper.ReadText(path .. '/a.lua.txt') == 'return 1')\n"
                   "assert(not pcall(helper.WriteText, path .. '/a.lua.txt', ''))\n"
                   "assert(not pcall(helper.DeleteFile, path .. '/a.lua.txt'))\n"
                   "assert(not pcall(helper.ClearDirectory, path, true))",
               "test");
    EXPECT_EQ(ReadFile(sources + "/a.lua.txt"), "return 1");
}
