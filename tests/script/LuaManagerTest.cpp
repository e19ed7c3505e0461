#include "script/LuaManager.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Frame.h"
#include "net/ByteBuf.h"
#include "resources/ResLoaderMgr.h"
#include "script/ScriptState.h"
#include "script/VxLuaClientProfiler.h"
#include "scriptapi/ClientTypes.h"
#include "support/LogWatch.h"
#include "support/Online.h"
#include "support/TextLoader.h"

using namespace Orvane;

namespace {
constexpr int32_t EVENT = 60;    // any id will do: scripts get it as it is

// A host whose scripts note what they hear.
struct Host : testing::Test {
    TextLoader& loader = TextLoader::Use();
    LogWatch log;
    Host() {
        AddClientTypes();
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        loader.labels["config_lua"] = {{"buff.lua", "return {id = 5}"}};
    }
    ~Host() { Frame::Quit(); }

    LuaManager& Start(const std::string& main) {
        loader.labels["lua"]["Main.lua"] = R"(
                Core, heard = Orvane.VxLuaCore, ''
                function Hear(name) return function(...)
                    heard = heard .. name
                    for _, value in ipairs({...}) do
                        heard = heard .. ' ' .. (type(value) == 'table' and table.concat(value, '+') or tostring(value))
                    end
                    heard = heard .. ';'
                end end
                function Fail() error('failed') end
            )" + main;
        GlobalContext::luaManager = LuaManager::Instance();
        Frame::Run(0.25, 3);
        return *LuaManager::Instance();
    }
};
}

TEST_F(Host, LoadsModulesFromTheBundles) {
    loader.labels["lua"] = {
        {"Login_View.lua", "return debug.traceback():match('game[^:]+')"}, {"buff.lua", ""}, {"buff.txt", ""}};
    loader.labels["config_lua"]["level.lua"] = "\xEF\xBB\xBFreturn {}";    // as some editors save it
    auto& host = Start(R"(
        assert(require('game.ui.Login_View') == 'game/ui/Login/View.lua.txt')
        assert(require('config.buff').id == 5 and not pcall(require, 'config/buff') and not pcall(require, 'a.b/buff'))
        package.loaded['config.buff'], package.loaded['game.ui.Login_View'] = nil
        assert(require('config.buff').id == 5 and not pcall(require, 'game.ui.Login_View'))     -- scripts are served once
        assert(not pcall(require, 'none'))
        assert(load('\xEF\xBB\xBFreturn 5')() == 5)
        assert(require('rapidjson') and require('sproto.core'))
        local operators = getmetatable(require('lpeg').P(1))
        assert(operators.__add and not operators.__gc)    -- scripts must not free what is in use
        Core.onStart, Core.onInit, Core.onEvent = Hear('start'), Hear('init'), Hear('event')
    )");
    EXPECT_TRUE(host.IsComplete()) << log.text;
    EXPECT_NE(log.text.find("=========================>name repeate:buff"), log.text.npos);
    const std::string complete = std::to_string(VxEventType::OnLuaInitComplete);
    host.TestDoString("assert(heard == 'start;init;event " + complete + " 0;', heard)");
    EXPECT_EQ(GlobalContext::resMgr->luaCaches.size(), 1u);
    host.TestDoString("assert(require('level'))");    // also when all scripts have been served
    host.RemoveLuaCache("buff");
    EXPECT_TRUE(GlobalContext::resMgr->luaCaches.empty());

    host.TestDoString("Core.onUninit = function() package.loaded.level = nil  require('level') end");
    GlobalContext::luaManager = nullptr;
    host.Delete();    // a new host loads everything anew
    Frame::Run(0.25);
    EXPECT_FALSE(LuaManager::Exists());
    EXPECT_EQ(log.text.find("stack traceback"), log.text.npos) << log.text;
    EXPECT_TRUE(Start("assert(require('Login_View'))").IsComplete()) << log.text;
}

TEST_F(Host, WaitsForBothBundlesAndAGoodMain) {
    loader.labels["config_lua"] = {};
    EXPECT_FALSE(Start("require 'other'").IsComplete());
    EXPECT_NE(log.text.find("Load lua script failed : Main, You should preload lua assetbundle first!!!"),
              log.text.npos);
    EXPECT_NE(log.text.find("module 'Main' not found"), log.text.npos);
    loader.labels["config_lua"] = {{"buff.lua", ""}};
    GlobalContext::luaManager->TestReloadLuaCache();
    Frame::Run(0.25, 2);
    EXPECT_NE(log.text.find("module 'other' not found"), log.text.npos);
    EXPECT_NE(log.text.find("no other.lua.txt in Assets/Lua"), log.text.npos);
    EXPECT_FALSE(GlobalContext::luaManager->IsComplete());
}

TEST_F(Host, ReloadsScriptsAndTables) {
    auto& host = Start("");
    loader.labels["config_lua"] = {{"buff.lua", "return {id = 6}"}};
    host.TestReloadLuaCache();
    Frame::Run(0.25, 2);
    host.TestDoString("assert(require('buff').id == 6)");
    EXPECT_EQ(log.text.find("name repeate"), log.text.npos) << log.text;
}

TEST_F(Host, CallsTheHooks) {
    auto& host = Start(R"(
        for name in ('onGame onLogin onLogout onChangeBefore onChangeAfter onDaily onLoop onLateLoop onPause onClear ' ..
                     'onQuit onLowMemory onPush onEvent'):gmatch('%a+') do Core[name] = Hear(name) end
        Core.onProto = function(sid, data) heard = heard .. sid .. ' ' .. data:GetRaw():sub(1, data:WriterIndex()) .. ';' end
        Orvane.GlobalContext.luaManager.luaHotUpdate = Hear('luaHotUpdate')
        heard = ''
    )");
    host.TestDoString("heard = ''");
    auto reply = std::make_shared<ByteBuf>(Bytes{'h', 'i'});
    auto& events = *EventDispatcher::Instance();
    struct {
        std::function<void()> call;
        const char* heard;
    } cases[] = {
        {[&] { host.DoGame(), host.DoLogin(), host.DoLogout(), host.DoDaily(), host.DoLowMemory(); },
         "onGame;onLogin;onLogout;onDaily;onLowMemory;"},
        {[&] { host.DoChangeBefore(), host.DoChangeAfter(), host.DoClean(), host.DoQuit(); },
         "onChangeBefore;onChangeAfter;onClear;onQuit;"},
        {[&] { Frame::Run(0.25); }, "onLoop 0.25 0.25;onLateLoop;"},
        {[&] { host.DoPauseLoop(true), Frame::Run(0.25), host.DoPauseLoop(false); }, "onPause true;onPause false;"},
        {[&] { host.DoPush(200, std::string_view("a\0b", 3)); }, "onPush 200 a\\0b;"},
        {[&] { host.DoProto(7, reply); }, "7 hi;"},
        {[&] { host.LuaHotUpdate("/Lua/a.lua.txt"); }, "luaHotUpdate /Lua/a.lua.txt;"},
        {[&] {
             events.Execute(EVENT, 5, 6), events.Execute(EVENT, int64_t(7), "seven"), events.Execute(EVENT, 1.5f, 2.5f);
         },
         "onEvent 60 5 6;onEvent 60 7+seven;onEvent 60 1.5 2.5;"},
        {[&] {
             events.Execute(EVENT, int64_t(1), int64_t(1) << 40, 3, 4), events.Execute(EVENT, ValueList{1, 2, 3});
         },
         "onEvent 60 1 1099511627776 3 4;onEvent 60 1+2+3;"}};
    for (auto& c : cases) {
        c.call();
        EXPECT_NO_THROW(host.TestDoString("assert(heard == '" + std::string(c.heard) + "', heard) heard = ''"));
    }
    EXPECT_EQ(ByteBuf::Alloc(1), reply);    // back in its pool
}

TEST_F(Host, LogsAnErrorOfEachFrameOnceAndThenHowOftenItCame) {
    Start("Core.onLoop = function() error('no hero') end Core.onLateLoop = function() error('no camera') end");
    auto count = [&](std::string_view part) {
        int found = 0;
        for (size_t at = 0; (at = log.text.find(part, at)) != log.text.npos; ++at) ++found;
        return found;
    };
    for (int i = 0; i < 200; ++i) Frame::Run(0.25);
    EXPECT_EQ(count("no hero"), 1) << log.text;
    EXPECT_EQ(count("no camera"), 1) << log.text;
    for (int i = 0; i < 100; ++i) Frame::Run(0.25);
    EXPECT_EQ(count("times again within a minute: "), 2) << log.text;
}

TEST_F(Host, FillsTheDataTable) {
    auto& host = Start(R"(
        data = {kept = 1}
        function GetOnDataTable() return data end
        Core.onData = function(id) heard = heard .. id .. ' ' .. tostring(data.hp) .. ' ' .. data.pos[2] .. ' ' .. data.kept end
    )");
    VxKeyValues pairs{Make<VxKeyValue>("hp", int64_t(70)), Make<VxKeyValue>("pos", Value::List({1.5f, 2.5f}))};
    host.DoData(int32_t(VxDataType::Hero), pairs);
    host.TestDoString("assert(heard == '2 70 2.5 1', heard)");
    host.TestDoString("heard = '' setmetatable(data, {__newindex = Fail}) data.hp = nil");
    host.DoData(2, pairs);
    host.TestDoString("data = 5");
    host.DoData(2, pairs);
    host.TestDoString("assert(heard == '', heard)");
    EXPECT_NE(log.text.find("failed"), log.text.npos);
    EXPECT_NE(log.text.find("GetOnDataTable gives no table"), log.text.npos);
}

TEST_F(Host, TakesTheDataTablesFunctionOnce) {
    auto& host = Start("Core.onData = Hear('data')");
    host.DoData(1, {});
    EXPECT_NE(log.text.find("onData needs a global function GetOnDataTable"), log.text.npos);
    host.TestDoString("function GetOnDataTable() return {} end");
    host.DoData(1, {});
    host.TestDoString("assert(heard == '')");
}

TEST_F(Host, ScriptErrorsReachTheCallerButForTheFarewells) {
    auto& host = Start(R"(
        for name in ('onGame onData onLogout onClear onQuit onUninit onProto onEvent'):gmatch('%a+') do
            Core[name] = Fail
        end
        function GetOnDataTable() return {} end
    )");
    auto reply = std::make_shared<ByteBuf>(8);
    EXPECT_THROW(host.DoProto(1, reply), ScriptError);
    EXPECT_EQ(ByteBuf::Alloc(8), reply);
    log.text.clear();
    EXPECT_THROW(host.DoGame(), ScriptError);
    EXPECT_THROW(host.DoData(1, {}), ScriptError);
    host.TellGame(), host.TellData(1, {}), host.DoLogout(), host.DoClean(), host.DoQuit();
    GlobalContext::eventDispatcher->Execute(EVENT, 5, 6);
    host.Delete();
    Frame::Run(0.25);
    EXPECT_FALSE(LuaManager::Exists());
    size_t count = 0;
    for (size_t at = 0; (at = log.text.find("failed", at)) != log.text.npos; ++at) ++count;
    EXPECT_EQ(count, 7u) << log.text;
}

TEST_F(Host, LetsGoOfFunctionsEvery31Loops) {
    auto& host = Start("weak = setmetatable({function() return heard end}, {__mode = 'v'})  Core.onGame = weak[1]");
    host.onGame = {};
    host.TestDoString("collectgarbage() assert(weak[1])");
    Frame::Run(0.1, 31);
    host.TestDoString("collectgarbage() assert(not weak[1])");
}

TEST_F(Host, MayBeEndedByItsOwnScript) {
    auto& host =
        Start("Core.onGame = function() Orvane.GlobalContext.Clean() heard = '' end  Core.onUninit = Hear('uninit')");
    host.DoGame();
    EXPECT_FALSE(LuaManager::Exists());
    Frame::Run(0.1);
}

TEST_F(Host, SendsRequestsOfTheScripts) {
    auto& host = Start("assert(Core.SendProto(5, 'aGk=') == 0 and not pcall(Core.SendData, 1, nil))");
    EXPECT_TRUE(host.IsComplete()) << log.text;
    GlobalContext::loginManager = LoginManager::Instance();
    GlobalContext::networkManager = NetworkManager::Instance();
    GlobalContext::protoManager = ProtoManager::Instance();
    host.TestDoString(R"(
        local first = Core.SendProto(5, '')
        assert(first > 0 and Core.SendSproto(5, 'hi') == first + 1 and Core.SendProto(5, nil) == 0)
        assert(not pcall(Core.SendProto, 5, 'a!'))
        assert(Core.SendSproto(5, ('x'):rep(4097)) == 0 and Core.SendSproto(70000, 'x') == 0)
        local profiler = Orvane.VxLuaClientProfiler
        profiler.BeginSample(1) profiler.BeginSample(2, 'two')
        for i = 1, 3 do profiler.EndSample() end
    )");
    EXPECT_EQ(VxLuaClientProfiler::_sampleDepth, 0);
}

TEST(ScriptsOnline, AskTheServerThemselves) {
    AddClientTypes();
    Online online;
    auto& loader = static_cast<TextLoader&>(*ResourceHelper::resLoader);
    loader.labels["config_lua"]["schema.lua"] = "return [[" + ReadFile("sample/Assets/Proto/common.txt").value() + "]]";
    loader.labels["lua"]["Main.lua"] = R"(
        local proto = require('sproto.core')
        local tag, request, response = proto.protocol(proto.newproto(require('schema')), 'getRoles')
        local session
        Orvane.VxLuaCore.onGame = function()
            session = Orvane.VxLuaCore.SendSproto(tag, proto.pack(proto.encode(request, {serverId = 3})))
        end
        Orvane.VxLuaCore.onProto = function(id, reply)
            local answer = proto.decode(response, proto.unpack(reply:GetRaw():sub(1, reply:WriterIndex())))
            Orvane.GlobalConstant.LANG_ID = id == session and answer.playerList[1].name
        end
    )";
    GlobalContext::luaManager->TestReloadLuaCache();
    online.EnterGame();
    ASSERT_TRUE(GlobalContext::luaManager->IsComplete());
    GlobalContext::luaManager->DoGame();
    EXPECT_TRUE(Online::Wait([] { return GlobalConstant::LANG_ID == "Ann"; }));
}
