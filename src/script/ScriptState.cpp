#include "script/ScriptState.h"

#include <utility>

namespace Orvane {

ScriptState::ScriptState() : lua(luaL_newstate()) {
    *static_cast<ScriptState**>(lua_getextraspace(lua)) = this;
    luaL_openlibs(lua);
    ShowToScripts(lua);
}

void ScriptState::Run(const std::string& code, const char* name) {
    if (luaL_loadbuffer(lua, code.data(), code.size(), name) == LUA_OK) return Call(0);
    std::string error = lua_tostring(lua, -1);
    lua_pop(lua, 1);
    throw ScriptError(error);
}

void ScriptState::Call(int arguments) {
    ++mDepth;
    int status = lua_pcall(lua, arguments, 0, 0);
    --mDepth;
    std::string error;
    if (status != LUA_OK) {
        error = luaL_tolstring(lua, -1, nullptr);
        lua_pop(lua, 2);
    }
    if (mIsDisposed) Dispose();
    if (status != LUA_OK) throw ScriptError(error);
}

void ScriptState::Tick() {
    for (int key : std::exchange(mDropped, {})) luaL_unref(lua, LUA_REGISTRYINDEX, key);
}

void ScriptState::Dispose() {
    mIsDisposed = true;
    EndLife();
    if (mDepth == 0 && !std::exchange(mIsClosed, true)) lua_close(lua);
}

std::shared_ptr<ScriptRef> ScriptRef::Of(lua_State* lua, int index) {
    ScriptState& state = ScriptState::Of(lua);
    auto& kept = state.mKept[lua_topointer(lua, index)];
    if (auto known = kept.lock()) return known;
    lua_pushvalue(lua, index);
    std::shared_ptr<ScriptRef> made(new ScriptRef(state, luaL_ref(lua, LUA_REGISTRYINDEX)));
    kept = made;
    return made;
}

ScriptRef::~ScriptRef() {
    if (!mState) return;
    mState->mDropped.push_back(mKey);
}

}
