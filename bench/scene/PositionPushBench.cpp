// Passing the positions of 100 moving entities to the scripts. Plain: as many calls with four numbers.
#include "support/Allocations.h"
#include "support/SceneServices.h"
#include "support/ScriptServices.h"

#include <benchmark/benchmark.h>

#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "scene/DataMgr.h"
#include "script/ScriptState.h"

using namespace Orvane;

namespace {
// Starts the scripts and a scene with 100 entities, then moves all of them in each iteration, so
// that every SetPos has a change to pass on. Places does the setup once and keeps the position
// data of each entity. PlainCalls shares nothing with it: it opens a Lua state of its own and
// makes 100 bare calls into a function that adds up one argument.
constexpr int COUNT = 100;
// hear reads its number from the table that GetOnDataTable returns, and a missing entry counts as
// 0.
const char MAIN[] = R"(
        count, data = 0, {}
        function nothing() end
        function hear() count = count + (data["2"] or 0) end
        Orvane.VxLuaCore.onEvent, Orvane.VxLuaCore.onLoop, Orvane.VxLuaCore.onData = nothing, nothing, hear
        function GetOnDataTable() return data end
    )";

std::vector<std::shared_ptr<PosData>>& Places() {
    static auto& places = []() -> auto& {
        StartScripts(MAIN);
        AddPropTypes();
        StartScene();
        auto& list = *new std::vector<std::shared_ptr<PosData>>;
        DataMgr& datas = *GlobalContext::sceneManager->mDataMgr;
        for (int i = 1; i <= COUNT; ++i) {
            auto core = Make<NpcCoreData>();
            core->etype = EntityType::NPC;
            core->set_id(i);
            datas.CreateEntityData(core);
            datas.RegEntityData(i);
            GlobalContext::sceneManager->SendEvent(MgrEvent::OnDataBind, int64_t(i));
            // Set for each entity during the setup, before the first measured SetPos.
            core->posData->set_aysnState(true);
            list.push_back(core->posData);
        }
        return list;
    }
    ();
    return places;
}

void PositionPushes(benchmark::State& state) {
    auto& places = Places();
    float x = 0;
    Measure(state, [&] {
        // x grows by 1 up to 1001 and then returns to 0, so no iteration repeats the position of
        // the one before.
        x = x > 1000 ? 0 : x + 1;
        for (auto& place : places) place->SetPos(x, 0, 0);
    });
}

void PlainCalls(benchmark::State& state) {
    lua_State* lua = luaL_newstate();
    luaL_dostring(lua, "local count = 0  function hear(id, x, y, z) count = count + x end");
    lua_getglobal(lua, "hear");
    // luaL_ref takes the function off the stack and keeps it in the registry, so the loop fetches
    // it by number and not by name.
    int hear = luaL_ref(lua, LUA_REGISTRYINDEX);
    Measure(state, [&] {
        for (int i = 1; i <= COUNT; ++i) {
            lua_rawgeti(lua, LUA_REGISTRYINDEX, hear);
            lua_pushinteger(lua, i);
            for (int k = 0; k < 3; ++k) lua_pushnumber(lua, k);
            // Takes the function and its four arguments off the stack and leaves no result, so the
            // stack doesn't grow over the calls.
            lua_pcall(lua, 4, 0, 0);
        }
    });
    lua_close(lua);
}
}
BENCHMARK(PositionPushes)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainCalls)->Unit(benchmark::kMicrosecond);
