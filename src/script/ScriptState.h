#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/Delegate.h"
#include "script/Class.h"

namespace Orvane {

struct ScriptError : std::runtime_error { using runtime_error::runtime_error; };

// One interpreter, made with Make<ScriptState>(). Once it is disposed its life is over: what was kept of its scripts
// is false and does nothing.
class ScriptState : public Living {
public:
    ScriptState();
    ~ScriptState() { Dispose(); }

    void Run(const std::string& code, const char* name);
    void Call(int arguments);                // the function and its arguments are on the stack; throws ScriptError
    void Tick();                             // frees what we have let go of since
    void Dispose();                          // asked for by a script, it closes when the outermost call is back

    static ScriptState& Of(lua_State* lua) { return **static_cast<ScriptState**>(lua_getextraspace(lua)); }
    lua_State* const lua;

private:
    friend class ScriptRef;
    std::unordered_map<const void*, std::weak_ptr<class ScriptRef>> mKept;
    std::vector<int> mDropped;
    int mDepth = 0;
    bool mIsDisposed = false;
    bool mIsClosed = false;
};

// Keeps a script function or table alive for us. The same one gives the same ScriptRef while any is held.
class ScriptRef {
public:
    static std::shared_ptr<ScriptRef> Of(lua_State* lua, int index);
    ~ScriptRef();

    Ref<ScriptState> state() const { return mState; }
    void Push() const { lua_rawgeti(mState->lua, LUA_REGISTRYINDEX, mKey); }

private:
    ScriptRef(ScriptState& state, int key) : mState(&state), mKey(key) {}
    Ref<ScriptState> mState;
    int mKey;
};

// A script function where a listener is asked for: equal when it is the same function.
template <class... Args> struct ScriptValue<Delegate<void(Args...)>> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || lua_isfunction(lua, i); }
    static Delegate<void(Args...)> Get(lua_State* lua, int i) {
        if (lua_isnoneornil(lua, i)) return {};
        auto function = ScriptRef::Of(lua, i);
        return {Call, function.get(), ScriptState::Of(lua).life(), function};
    }
    static void Call(void* function, Args... args) {
        auto& ref = *static_cast<ScriptRef*>(function);
        ScriptState& state = *ref.state();
        ref.Push();
        (ScriptValue<Args>::Push(state.lua, args), ...);
        state.Call(sizeof...(Args));
    }
};

}
