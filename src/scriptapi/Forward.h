#pragma once
#include <utility>

#include "script/Class.h"

namespace Orvane {

template <> struct ScriptValue<std::nullptr_t> {
    static void Push(lua_State* lua, std::nullptr_t) { lua_pushnil(lua); }
};

namespace detail {
    template <auto& Service, auto Method> struct Forward;
    template <auto& Service, class T, class R, class... Args, R (T::*Method)(Args...)> struct Forward<Service, Method> {
        static R Call(Args... args) { return ((*Service).*Method)(std::forward<Args>(args)...); }
    };
    template <auto& Service, class T, class R, class... Args, R (T::*Method)(Args...) const>
    struct Forward<Service, Method> {
        static R Call(Args... args) { return ((*Service).*Method)(std::forward<Args>(args)...); }
    };
}

// A method of a service as a plain function, for the lists of functions that scripts can call. Throws if the service
// doesn't exist.
//     .Method<On<GlobalContext::sceneManager, &SceneManager::TouchLock>>("TouchLock")
template <auto& Service, auto Method> constexpr auto On = &detail::Forward<Service, Method>::Call;

template <auto Result> auto Always() { return Result; }
inline void Nothing() {}    // for functions that scripts still call but that have no effect any more

}
