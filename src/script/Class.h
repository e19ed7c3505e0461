#pragma once
#include <atomic>
#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include <lua5.4/lua.hpp>

#include "base/Life.h"
#include "base/Numbers.h"
#include "base/Value.h"

namespace Orvane {

// What scripts see of a class. One line a member; the same name twice makes two forms of one operation.
//
//     Class<HttpManager>("Orvane.HttpManager")
//         .Method<&HttpManager::Get>("Get")
//         .Method<&HttpManager::Post>("Post", 20)               // the last parameter may be left out: 20
//         .Method<As<void(int)>(&HttpManager::Stop)>("Stop")    // one of several with this name
//         .Field<&HttpManager::limit>("limit")
//         .Property<&HttpManager::isBusy>("isBusy");            // with a setter as second: read and write
//
// Parameters of the kind `T&` are results: scripts get them after the return value, in order.
struct ScriptClass {
    std::string name;
    ScriptClass* base = nullptr;
    void* (*toBase)(void*) = nullptr;
    Value (*toValue)(const struct ScriptObject& object) = nullptr;
    enum Kind { FUNCTION, GETTER, SETTER };
    struct Member {
        Kind kind;
        std::string name;
        int (*call)(lua_State*);             // the number of results, or -1 when the arguments don't fit
    };
    std::vector<Member> members;

    template <class T> static ScriptClass& Of() { static auto& info = *new ScriptClass; return info; }
    static std::unordered_map<std::type_index, ScriptClass*>& All() {
        static auto& all = *new std::unordered_map<std::type_index, ScriptClass*>;
        return all;
    }
};

// How a script holds one of our objects: watched when it is Living, kept when it is shared or a copy.
struct ScriptObject {
    ScriptClass* type;
    void* object;
    Life life;
    std::shared_ptr<void> kept;

    // A pointer to a base arrives as the class that the object really is.
    template <class T> static void Push(lua_State* lua, T* object, Life life, std::shared_ptr<void> kept) {
        if constexpr (std::is_polymorphic_v<T>) {
            auto known = ScriptClass::All().find(typeid(*object));
            if (known != ScriptClass::All().end())
                return ScriptObject{known->second, dynamic_cast<void*>(object), life, std::move(kept)}.Push(lua);
        }
        ScriptObject{&ScriptClass::Of<T>(), object, life, std::move(kept)}.Push(lua);
    }
    static void* Get(lua_State* lua, int index, ScriptClass& type);   // null when it is none or its life is over
    static const ScriptObject* Get(lua_State* lua, int index);        // whatever it is; null when it isn't ours

    void Push(lua_State* lua);
};

template <class Signature, class C> constexpr auto As(Signature C::* method) { return method; }
template <class Signature> constexpr auto As(Signature* function) { return function; }

// Converts one type. Get may throw; Fits is asked first.
template <class T, class = void>
struct ScriptValue {                         // a record travels as a copy
    static bool Fits(lua_State* lua, int i) { return ScriptObject::Get(lua, i, ScriptClass::Of<T>()); }
    static T Get(lua_State* lua, int i) { return *static_cast<T*>(ScriptObject::Get(lua, i, ScriptClass::Of<T>())); }
    static void Push(lua_State* lua, T value) {
        auto copy = std::make_shared<T>(std::move(value));
        ScriptObject::Push(lua, copy.get(), {}, copy);
    }
};
template <class T> struct ScriptValue<T, std::enable_if_t<std::is_integral_v<T> || std::is_enum_v<T>>> {
    static bool Fits(lua_State* lua, int i) { return lua_type(lua, i) == LUA_TNUMBER; }
    static T Get(lua_State* lua, int i) {
        return T(lua_isinteger(lua, i) ? lua_tointeger(lua, i) : Truncate(lua_tonumber(lua, i)));
    }
    static void Push(lua_State* lua, T value) { lua_pushinteger(lua, lua_Integer(value)); }
};
template <> struct ScriptValue<bool> {
    static bool Fits(lua_State* lua, int i) { return lua_type(lua, i) == LUA_TBOOLEAN; }
    static bool Get(lua_State* lua, int i) { return lua_toboolean(lua, i); }
    static void Push(lua_State* lua, bool value) { lua_pushboolean(lua, value); }
};
template <std::floating_point T> struct ScriptValue<T> {
    static bool Fits(lua_State* lua, int i) { return lua_type(lua, i) == LUA_TNUMBER; }
    static T Get(lua_State* lua, int i) { return T(lua_tonumber(lua, i)); }
    static void Push(lua_State* lua, T value) { lua_pushnumber(lua, value); }
};
template <> struct ScriptValue<std::string> {
    static bool Fits(lua_State* lua, int i) { return lua_type(lua, i) == LUA_TSTRING || lua_isnoneornil(lua, i); }
    static std::string Get(lua_State* lua, int i) {
        size_t size = 0;
        const char* text = lua_tolstring(lua, i, &size);
        return text ? std::string(text, size) : std::string();
    }
    static void Push(lua_State* lua, const std::string& value) { lua_pushlstring(lua, value.data(), value.size()); }
};
template <> struct ScriptValue<std::string_view> : ScriptValue<std::string> {      // good during the call
    static std::string_view Get(lua_State* lua, int i) {
        size_t size = 0;
        const char* text = lua_tolstring(lua, i, &size);
        return {text ? text : "", size};
    }
};
template <class T> struct ScriptValue<T*> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || Get(lua, i); }
    static T* Get(lua_State* lua, int i) { return static_cast<T*>(ScriptObject::Get(lua, i, ScriptClass::Of<T>())); }
    static void Push(lua_State* lua, T* value) {
        value ? ScriptObject::Push(lua, value, value->life(), nullptr) : lua_pushnil(lua);
    }
};
template <class T> struct ScriptValue<std::shared_ptr<T>> {
    static bool Fits(lua_State* lua, int i) { return ScriptValue<T*>::Fits(lua, i); }
    static std::shared_ptr<T> Get(lua_State* lua, int i) {
        T* object = ScriptValue<T*>::Get(lua, i);
        return object ? std::shared_ptr<T>(static_cast<ScriptObject*>(lua_touserdata(lua, i))->kept, object) : nullptr;
    }
    static void Push(lua_State* lua, std::shared_ptr<T> value) {
        T* object = value.get();
        object ? ScriptObject::Push(lua, object, {}, std::move(value)) : lua_pushnil(lua);
    }
};

template <class T> struct ScriptValue<Ref<T>> : ScriptValue<T*> {
    static void Push(lua_State* lua, const Ref<T>& value) { ScriptValue<T*>::Push(lua, value.get()); }
};
template <class T> struct ScriptValue<std::atomic<T>> : ScriptValue<T> {};
template <class T> struct ScriptValue<std::optional<T>> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || ScriptValue<T>::Fits(lua, i); }
    static std::optional<T> Get(lua_State* lua, int i) {
        return lua_isnoneornil(lua, i) ? std::nullopt : std::optional<T>(ScriptValue<T>::Get(lua, i));
    }
    static void Push(lua_State* lua, const std::optional<T>& value) { value ? ScriptValue<T>::Push(lua, *value) : lua_pushnil(lua); }
};
template <class T> struct ScriptValue<std::vector<T>> {      // a table from 1 on
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || lua_istable(lua, i); }
    static std::vector<T> Get(lua_State* lua, int i) {
        std::vector<T> values;
        for (lua_Integer at = 1, size = lua_istable(lua, i) ? luaL_len(lua, i) : 0; at <= size; ++at) {
            lua_geti(lua, i, at);
            int top = lua_gettop(lua);
            values.push_back(ScriptValue<T>::Fits(lua, top) ? ScriptValue<T>::Get(lua, top) : T());
            lua_settop(lua, top - 1);
        }
        return values;
    }
    static void Push(lua_State* lua, const std::vector<T>& values) {
        lua_createtable(lua, int(values.size()), 0);
        for (size_t at = 0; at < values.size(); ++at) {
            ScriptValue<T>::Push(lua, values[at]);
            lua_seti(lua, -2, lua_Integer(at + 1));
        }
    }
};
template <> struct ScriptValue<Value> {      // lists and maps are tables; whole numbers come back as int64
    static bool Fits(lua_State*, int) { return true; }
    static Value Get(lua_State* lua, int i);
    static void Push(lua_State* lua, const Value& value);
};

namespace detail {
    template <class T>
    constexpr bool isOut = std::is_lvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>>;

    // One argument during one call.
    template <class T> struct Arg {
        using Value = std::remove_cvref_t<T>;
        Value value{};
        bool Read(lua_State* lua, int& next, int top, const Value* otherwise) {
            if constexpr (isOut<T>) return true;
            if (next > top && otherwise) return value = *otherwise, true;
            if (!ScriptValue<Value>::Fits(lua, next)) return false;
            return value = ScriptValue<Value>::Get(lua, next++), true;
        }
        int Push(lua_State* lua) {
            if constexpr (isOut<T>) return ScriptValue<Value>::Push(lua, std::move(value)), 1;
            return 0;
        }
        T Pass() { return static_cast<T>(value); }
    };

    template <auto Function, class... Otherwise>
    struct Caller {
        static inline std::tuple<Otherwise...> sOtherwise;

        template <size_t I, class... Args> static auto OtherwiseOf() {
            using T = std::remove_cvref_t<std::tuple_element_t<I, std::tuple<Args...>>>;
            constexpr size_t FIRST = sizeof...(Args) - sizeof...(Otherwise);
            if constexpr (I < FIRST) return static_cast<const T*>(nullptr);
            else {
                static const T value(std::get<I - FIRST>(sOtherwise));
                return &value;
            }
        }
        template <class R, class... Args, class Invoke, size_t... I>
        static int Run(lua_State* lua, int next, Invoke invoke, std::index_sequence<I...>) {
            std::tuple<Arg<Args>...> args;
            int top = lua_gettop(lua);
            bool fits = (std::get<I>(args).Read(lua, next, top, OtherwiseOf<I, Args...>()) && ...);
            if (!fits || next <= top) return -1;
            int results = 0;
            if constexpr (std::is_void_v<R>) invoke(std::get<I>(args).Pass()...);
            else ScriptValue<std::remove_cvref_t<R>>::Push(lua, invoke(std::get<I>(args).Pass()...)), ++results;
            ((results += std::get<I>(args).Push(lua)), ...);
            return results;
        }
        template <class C, class R, class... Args> static int Method(lua_State* lua, auto method) {
            C* self = ScriptValue<C*>::Get(lua, 1);
            if (!self) throw std::runtime_error("the object is null");
            auto invoke = [&](Args... args) -> R { return (self->*method)(std::forward<Args>(args)...); };
            return Run<R, Args...>(lua, 2, invoke, std::index_sequence_for<Args...>());
        }
        template <class C, class R, class... Args> static int Call(lua_State* lua, R (C::*method)(Args...)) {
            return Method<C, R, Args...>(lua, method);
        }
        template <class C, class R, class... Args> static int Call(lua_State* lua, R (C::*method)(Args...) const) {
            return Method<C, R, Args...>(lua, method);
        }
        template <class R, class... Args> static int Call(lua_State* lua, R (*function)(Args...)) {
            return Run<R, Args...>(lua, 1, function, std::index_sequence_for<Args...>());
        }
        static int Entry(lua_State* lua) { return Call(lua, Function); }
        static int Property(lua_State* lua) {            // a static one is asked for with its class, which it doesn't take
            if constexpr (!std::is_member_pointer_v<decltype(Function)>) lua_remove(lua, 1);
            return Entry(lua);
        }
    };

    template <auto Member> struct Field {
        template <class C, class T> static T& Of(lua_State* lua, T C::* member) {
            if (C* self = ScriptValue<C*>::Get(lua, 1)) return self->*member;
            throw std::runtime_error("the object is null");
        }
        template <class T> static T& Of(lua_State*, T* variable) { return *variable; }
        static int Get(lua_State* lua) {
            auto& value = Of(lua, Member);
            return ScriptValue<std::remove_cvref_t<decltype(value)>>::Push(lua, value), 1;
        }
        static int Set(lua_State* lua) {
            auto& value = Of(lua, Member);
            using Value = std::remove_cvref_t<decltype(value)>;
            if (!ScriptValue<Value>::Fits(lua, 2)) return -1;
            return value = ScriptValue<Value>::Get(lua, 2), 0;
        }
    };
}

template <class T, class Base = void>
class Class {
public:
    explicit Class(const char* name) {
        mInfo.name = name;
        if constexpr (!std::is_void_v<Base>) {
            mInfo.base = &ScriptClass::Of<Base>();
            mInfo.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
        }
        mInfo.toValue = [](const ScriptObject& held) -> Value {
            if (held.kept) return std::shared_ptr<T>(held.kept, static_cast<T*>(held.object));
            if constexpr (std::is_base_of_v<Living, T>) return static_cast<T*>(held.object);
            else return {};
        };
        ScriptClass::All()[typeid(T)] = &mInfo;
    }
    template <auto Function, class... Otherwise> Class& Method(const char* name, Otherwise... otherwise) {
        using Caller = detail::Caller<Function, Otherwise...>;
        Caller::sOtherwise = {otherwise...};
        return Add(ScriptClass::FUNCTION, name, Caller::Entry);
    }
    template <auto Member> Class& Field(const char* name) {
        Add(ScriptClass::GETTER, name, detail::Field<Member>::Get);
        return Add(ScriptClass::SETTER, name, detail::Field<Member>::Set);
    }
    template <auto Getter> Class& Property(const char* name) {
        return Add(ScriptClass::GETTER, name, detail::Caller<Getter>::Property);
    }
    template <auto Getter, auto Setter> Class& Property(const char* name) {
        return Property<Getter>(name).Add(ScriptClass::SETTER, name, detail::Caller<Setter>::Property);
    }

private:
    Class& Add(ScriptClass::Kind kind, const char* name, int (*call)(lua_State*)) {
        mInfo.members.push_back({kind, name, call});
        return *this;
    }
    ScriptClass& mInfo = ScriptClass::Of<T>();
};

void ShowToScripts(lua_State* lua);          // makes a table of every class that was registered

}
