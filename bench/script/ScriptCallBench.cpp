/*
 * Compares calls from Lua to bound C++ functions with handwritten Lua C functions that do the same
 * work. Run registers both kinds in a new script state, wraps one line of Lua in a loop and times
 * that loop. What a bound call takes beyond its bare partner is the cost of the binding.
 */
#include <benchmark/benchmark.h>

#include "base/Make.h"
#include "script/ScriptState.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int CALLS = 1000;
int64_t sum = 0;

struct Hero : Living {
    bool Play(int64_t id, float x, float y, bool isLoop, int32_t count) {
        // The comma operator returns true after the addition. With id 1, 1.5, 2.5, true and 3 it
        // adds 1 + 4 + 1 + 3 = 9.
        return sum += id + int64_t(x + y) + isLoop + count, true;
    }
};
// Makes a Hero for each call. Bound and BareFunction both include that, while BoundMethod uses the
// one Hero of Run.
bool Play(int64_t id, float x, float y, bool isLoop, int32_t count) { return Hero().Play(id, x, y, isLoop, count); }

double Move(int64_t id, float x, float y, float z, float speed) { return double(id) + double(x + y + z + speed); }
int BareMove(lua_State* lua) {
    auto id = luaL_checkinteger(lua, 1);
    auto x = float(luaL_checknumber(lua, 2)), y = float(luaL_checknumber(lua, 3));
    lua_pushnumber(lua, Move(id, x, y, float(luaL_checknumber(lua, 4)), float(luaL_checknumber(lua, 5))));
    return 1;
}

Vector3 Place(int64_t id) { return {float(id), 1, 2}; }
int BarePlace(lua_State* lua) {    // the least work for a value with its own userdata
    // The vector lies in the userdata itself. Its metatable is the closure's upvalue, so one table
    // serves all results; setting it pops it and leaves the userdata on top as the result.
    auto* place = static_cast<Vector3*>(lua_newuserdatauv(lua, sizeof(Vector3), 0));
    *place = Place(luaL_checkinteger(lua, 1));
    lua_pushvalue(lua, lua_upvalueindex(1));
    lua_setmetatable(lua, -2);
    return 1;
}

// What a script asks for each entity on its map.
struct Thumb {
    float x = 1, y = 2, z = 3, width = 4, height = 5;
    int32_t id = 6, scene = 7;
    std::string picture = "map/valley";
    FIELDS(Thumb, x, y, z, width, height, id, scene, picture)
};
TableOf<Thumb> GetThumb() { return {}; }
int BareThumb(lua_State* lua) {
    Thumb thumb;
    // Room for the five floats and for id, scene and picture, so that the table needn't grow while
    // it is filled.
    lua_createtable(lua, 0, 8);
    std::pair<const char*, float> numbers[] = {
        {"x", thumb.x}, {"y", thumb.y}, {"z", thumb.z}, {"width", thumb.width}, {"height", thumb.height}};
    for (auto& [name, value] : numbers) lua_pushnumber(lua, value), lua_setfield(lua, -2, name);
    lua_pushinteger(lua, thumb.id), lua_setfield(lua, -2, "id");
    lua_pushinteger(lua, thumb.scene), lua_setfield(lua, -2, "scene");
    lua_pushlstring(lua, thumb.picture.data(), thumb.picture.size()), lua_setfield(lua, -2, "picture");
    return 1;
}

int Bare(lua_State* lua) {
    auto id = luaL_checkinteger(lua, 1);
    auto x = float(luaL_checknumber(lua, 2)), y = float(luaL_checknumber(lua, 3));
    // lua_toboolean takes a value of any type, so the type needs a check of its own.
    luaL_checktype(lua, 4, LUA_TBOOLEAN);
    auto count = int32_t(luaL_checkinteger(lua, 5));
    lua_pushboolean(lua, Play(id, x, y, lua_toboolean(lua, 4), count));
    return 1;
}

// Runs one line of a script again and again.
void Run(benchmark::State& state, const char* line) {
    Class<Hero>("Hero")
        .Method<&Hero::Play>("Play")
        .Method<&Play>("PlayFor")
        .Method<&Move>("Move")
        .Method<&Place>("Place")
        .Method<&GetThumb>("GetThumb");
    Class<Vector3>("Vector3");
    auto scripts = Make<ScriptState>();
    // The script gets the address of this object, which must live until the last run is over.
    Hero hero;
    scripts->Call([&](lua_State* lua) {
        lua_register(lua, "bare", Bare);
        lua_register(lua, "bareMove", BareMove);
        lua_register(lua, "bareThumb", BareThumb);
        lua_newtable(lua);
        lua_pushcclosure(lua, BarePlace, 1);
        lua_setglobal(lua, "barePlace");
        ScriptValue<Hero*>::Push(lua, &hero);
        lua_setglobal(lua, "hero");
    });
    // Locals spare the loop a lookup of globals in each step, which would add the same cost to
    // both sides of a comparison. `hero:Play` still looks up its method each time.
    scripts->Run(
        "local bare, hero, bound, move, place, thumb = bare, hero, Hero.PlayFor, Hero.Move, Hero.Place, Hero.GetThumb "
        "local bareMove, barePlace, bareThumb = bareMove, barePlace, bareThumb "
        "function run(n) for i = 1, n do " +
            std::string(line) + " end end",
        "run");
    Delegate<void(int)> run;
    scripts->Call([&](lua_State* lua) {
        lua_getglobal(lua, "run");
        run = ScriptValue<Delegate<void(int)>>::Get(lua, 1);
    });
    int64_t before = allocations;
    // Each iteration enters Lua once for 1000 calls, so the cost of entering hardly shows. Ten
    // iterations count as 10000 items, which makes the item rate one of single calls.
    for (auto _ : state) run(CALLS);
    state.counters["allocations"] = double(allocations - before);
    state.SetItemsProcessed(state.iterations() * CALLS);
}
}
BENCHMARK_CAPTURE(Run, FiveNumbers, "move(i, 1, 2.5, 3, 4)");
BENCHMARK_CAPTURE(Run, FiveNumbersBare, "bareMove(i, 1, 2.5, 3, 4)");
BENCHMARK_CAPTURE(Run, Vector, "place(i)");
BENCHMARK_CAPTURE(Run, VectorBare, "barePlace(i)");
BENCHMARK_CAPTURE(Run, Table, "thumb()");
BENCHMARK_CAPTURE(Run, TableBare, "bareThumb()");
BENCHMARK_CAPTURE(Run, Bound, "bound(i, 1.5, 2.5, true, 3)");
BENCHMARK_CAPTURE(Run, BoundMethod, "hero:Play(i, 1.5, 2.5, true, 3)");
BENCHMARK_CAPTURE(Run, BareFunction, "bare(i, 1.5, 2.5, true, 3)");
