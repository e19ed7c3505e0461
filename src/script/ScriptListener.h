#pragma once
#include "script/ScriptState.h"

namespace Orvane {

// A listener that scripts read: a function that calls it, or nil without one.
template <class... Args> struct ScriptListener { Delegate<void(Args...)> listener; };

template <class... Args> struct ScriptValue<ScriptListener<Args...>> {
    using Listener = Delegate<void(Args...)>;
    static void Push(lua_State* lua, const ScriptListener<Args...>& value) {
        if (!value.listener) return lua_pushnil(lua);
        auto kept = std::make_shared<Listener>(value.listener);
        ScriptObject::Push(lua, ScriptClass::Of<Listener>(), kept.get(), {}, kept);
        lua_pushcclosure(lua, Guarded<Call>, 1);
    }
    static int Call(lua_State* lua) {
        auto* held = ScriptObject::Find(lua, lua_upvalueindex(1));
        Listener listener = *static_cast<Listener*>(held->As(ScriptClass::Of<Listener>()));
        int next = 0;
        std::tuple<Args...> args{ScriptValue<Args>::Get(lua, ++next)...};
        return std::apply(listener, std::move(args)), 0;
    }
};
template <class... Args> struct ScriptType<ScriptListener<Args...>> : ScriptType<Delegate<void(Args...)>> {};

}
