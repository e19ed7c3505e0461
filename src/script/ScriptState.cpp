#include "script/ScriptState.h"

#include <cstring>
#include <new>
#include <utility>

#include "script/ScriptLibraries.h"
#include "script/ScriptRun.h"

namespace Orvane {

namespace {
    struct Job {
        void (*run)(lua_State*, void*);
        void* work;
    };

    int RunJob(lua_State* lua) {
        auto& job = *static_cast<Job*>(lua_touserdata(lua, 1));
        lua_settop(lua, 0);
        job.run(lua, job.work);
        return 0;
    }

    int AddTraceback(lua_State* lua) {
        const char* text = luaL_tolstring(lua, 1, nullptr);
        // An error that has passed through C++ back into scripts has one already.
        if (!strstr(text, "\nstack traceback:")) luaL_traceback(lua, lua, text, 1);
        return 1;
    }
}

ScriptState::ScriptState() : lua(luaL_newstate()) {
    if (!lua) throw std::bad_alloc();
    *static_cast<ScriptState**>(lua_getextraspace(lua)) = this;
    mMemory = size_t(lua_gc(lua, LUA_GCCOUNT)) * 1024 + size_t(lua_gc(lua, LUA_GCCOUNTB));
    lua_setallocf(lua, Allocate, this);
    Call([](lua_State* lua) {
        ScriptLibraries::Open(lua);
        ShowToScripts(lua);
    });
}

void* ScriptState::Allocate(void* state, void* block, size_t before, size_t size) {
    auto& self = *static_cast<ScriptState*>(state);
    if (!block) before = 0;    // then it is the kind of what is made
    if (size > before && self.mMemory + *self.mClaimed + size - before > memoryLimit) {
        self.mMemoryFailed = ScriptRun::Where();
        return nullptr;
    }
    void* made = size > 0 ? realloc(block, size) : (free(block), nullptr);
    if (made || size == 0) self.mMemory += size - before;
    return made;
}

std::shared_ptr<void> ScriptState::Claim(size_t bytes) {
    lua_State* lua = ScriptRun::Running();
    if (!lua) return nullptr;
    auto& self = Of(lua);
    auto isTooMuch = [&] { return self.mMemory + *self.mClaimed + bytes > memoryLimit; };
    if (isTooMuch()) lua_gc(lua, LUA_GCCOLLECT);
    if (isTooMuch()) throw std::runtime_error("not enough memory");
    *self.mClaimed += bytes;
    // Counted apart from the interpreter's own, since it may go later, and on any thread.
    return {nullptr, [claimed = self.mClaimed, bytes](void*) { *claimed -= bytes; }};
}

void ScriptState::Run(std::string_view code, const char* name) {
    Call([&](lua_State* lua) {
        if (luaL_loadbufferx(lua, code.data(), code.size(), name, "t") != LUA_OK) lua_error(lua);
        lua_call(lua, 0, 0);
    });
}

void ScriptState::Call(void (*run)(lua_State*, void*), void* work) {
    Job job{run, work};
    ++mDepth;
    lua_pushcfunction(lua, AddTraceback);
    lua_pushcfunction(lua, Guarded<RunJob>);
    lua_pushlightuserdata(lua, &job);
    int status = [&] {
        ScriptRun run(lua);
        return lua_pcall(lua, 1, 0, -3);
    }();
    --mDepth;
    std::string error;
    if (status != LUA_OK) {
        const char* text = lua_tostring(lua, -1);
        error = text ? text : "an error while an error was handled";
        if (status == LUA_ERRMEM) error = mMemoryFailed + error;    // these have no traceback
        lua_pop(lua, 1);
    }
    lua_pop(lua, 1);
    if (mIsDisposed) Dispose();
    if (status != LUA_OK) throw ScriptError(error);
}

void ScriptState::Tick() {
    for (int key : std::exchange(mDropped, {})) luaL_unref(lua, LUA_REGISTRYINDEX, key);
}

void ScriptState::Dispose() {
    mIsDisposed = true;
    EndLife();
    if (mDepth > 0 || std::exchange(mIsClosed, true)) return;
    {
        ScriptRun run(lua, true);    // the scripts' finalizers
        lua_close(lua);
    }
    EndLife();    // again: finalizers of the scripts may have made new references meanwhile
}

std::shared_ptr<ScriptRef> ScriptRef::Of(lua_State* lua, int index) {
    ScriptState& state = ScriptState::Of(lua);
    const void* address = lua_topointer(lua, index);
    auto& kept = state.mKept[address];
    if (auto known = kept.lock()) return known;
    lua_pushvalue(lua, index);
    std::shared_ptr<ScriptRef> made(new ScriptRef(state, address, luaL_ref(lua, LUA_REGISTRYINDEX)));
    kept = made;
    return made;
}

ScriptRef::~ScriptRef() {
    if (!mState) return;
    mState->mKept.erase(mAddress);
    mState->mDropped.push_back(mKey);
}

std::shared_ptr<ScriptTable> ScriptTable::Create(ScriptState& state) {
    std::shared_ptr<ScriptTable> table;
    state.Call([&](lua_State* lua) {
        lua_newtable(lua);
        table = ScriptValue<std::shared_ptr<ScriptTable>>::Get(lua, 1);
    });
    return table;
}

}
