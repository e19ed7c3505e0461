#include <benchmark/benchmark.h>

#include "../support/Allocations.h"
#include "base/Make.h"
#include "script/ScriptState.h"

using namespace Orvane;

namespace {
constexpr int CALLS = 1000;
int64_t sum = 0;

struct Hero : Living {
    bool Play(int64_t id, float x, float y, bool isLoop, int32_t count) {
        return sum += id + int64_t(x + y) + isLoop + count, true;
    }
};
bool Play(int64_t id, float x, float y, bool isLoop, int32_t count) { return Hero().Play(id, x, y, isLoop, count); }

int Bare(lua_State* lua) {
    auto id = luaL_checkinteger(lua, 1);
    auto x = float(luaL_checknumber(lua, 2)), y = float(luaL_checknumber(lua, 3));
    luaL_checktype(lua, 4, LUA_TBOOLEAN);
    auto count = int32_t(luaL_checkinteger(lua, 5));
    lua_pushboolean(lua, Play(id, x, y, lua_toboolean(lua, 4), count));
    return 1;
}

// One line of a script, over and over.
void Run(benchmark::State& state, const char* line) {
    Class<Hero>("Hero").Method<&Hero::Play>("Play").Method<&Play>("PlayFor");
    auto scripts = Make<ScriptState>();
    Hero hero;
    scripts->Call([&](lua_State* lua) {
        lua_register(lua, "bare", Bare);
        ScriptValue<Hero*>::Push(lua, &hero);
        lua_setglobal(lua, "hero");
    });
    scripts->Run(
        "local bare, hero, bound = bare, hero, Hero.PlayFor "
        "function run(n) for i = 1, n do " +
            std::string(line) + " end end",
        "run");
    Delegate<void(int)> run;
    scripts->Call([&](lua_State* lua) {
        lua_getglobal(lua, "run");
        run = ScriptValue<Delegate<void(int)>>::Get(lua, 1);
    });
    int64_t before = allocations;
    for (auto _ : state) run(CALLS);
    state.counters["allocations"] = double(allocations - before);
    state.SetItemsProcessed(state.iterations() * CALLS);
}
}
BENCHMARK_CAPTURE(Run, Bound, "bound(i, 1.5, 2.5, true, 3)");
BENCHMARK_CAPTURE(Run, BoundMethod, "hero:Play(i, 1.5, 2.5, true, 3)");
BENCHMARK_CAPTURE(Run, BareFunction, "bare(i, 1.5, 2.5, true, 3)");
