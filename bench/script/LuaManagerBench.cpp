/*
 * Measures how long C++ takes to reach script handlers through the manager, for an event, a loop
 * step and a push of properties, and how long a plain Lua call takes beside it. The three
 * benchmarks of the manager share one host, started by whichever of them runs first; PlainCall
 * makes and closes a Lua state of its own.
 */
#include <benchmark/benchmark.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "net/ByteBuf.h"
#include "script/LuaManager.h"
#include "script/ScriptState.h"
#include "support/Allocations.h"
#include "support/ScriptServices.h"

using namespace Orvane;

namespace {
const char MAIN[] = R"(
        local count, data = 0, {}
        function hear(id, ...) count = count + id end
        Orvane.VxLuaCore.onEvent, Orvane.VxLuaCore.onLoop, Orvane.VxLuaCore.onData = hear, hear, hear
        function GetOnDataTable() return data end
    )";

LuaManager& Host() {
    if (GlobalContext::luaManager) return *GlobalContext::luaManager;
    StartScripts(MAIN);
    // Without this frame the main script wouldn't have run yet, and there would be no handlers to
    // call.
    Frame::Run(0.01);
    return *GlobalContext::luaManager;
}

void Event(benchmark::State& state) {
    Host();
    Measure(state, [] { GlobalContext::eventDispatcher->Execute(VxEventType::OnRoleDamage, int64_t(7), int64_t(50)); });
}
void Loop(benchmark::State& state) {
    LuaManager& host = Host();
    Measure(state, [&] { host.Loop(); });
}
void DataPush(benchmark::State& state) {
    LuaManager& host = Host();
    VxKeyValues pairs;
    // Made outside Measure, so that building the pairs doesn't count.
    for (int i = 0; i < state.range(0); ++i)
        pairs.push_back(Make<VxKeyValue>("property" + std::to_string(i), int64_t(i)));
    Measure(state, [&] { host.DoData(int32_t(VxDataType::Hero), pairs); });
}

// The same event without LuaManager.
void PlainCall(benchmark::State& state) {
    lua_State* lua = luaL_newstate();
    luaL_dostring(lua, "local count = 0  function hear(id, ...) count = count + id end");
    lua_getglobal(lua, "hear");
    int hear = luaL_ref(lua, LUA_REGISTRYINDEX);
    Measure(state, [&] {
        lua_rawgeti(lua, LUA_REGISTRYINDEX, hear);
        // Pushes 0, 1 and 2: `hear` adds the 0 and ignores the others. The call then removes the
        // function and its arguments, so the stack doesn't grow.
        for (int i = 0; i < 3; ++i) lua_pushinteger(lua, i);
        lua_pcall(lua, 3, 0, 0);
    });
    lua_close(lua);
}
}
BENCHMARK(Event);
BENCHMARK(PlainCall);
BENCHMARK(Loop);
BENCHMARK(DataPush)->Arg(0)->Arg(1)->Arg(32);
