#pragma once
#include <atomic>
#include <concepts>
#include <optional>
#include <stdexcept>

#include "base/Fields.h"
#include "base/Numbers.h"
#include "engine/objects/Asset.h"
#include "script/ScriptObject.h"

namespace Orvane {

template <class T, class = void> struct ScriptType;
namespace detail {
    lua_Integer LengthOfList(lua_State* lua, int table);    // throws for a table that isn't empty but has nothing at 1
    [[noreturn]] void ThrowElement(lua_State* lua, int value, lua_Integer at, const std::string& wanted);
    template <class T> bool Converts(lua_State* lua, int i) {
        if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) return lua_isnumber(lua, i);
        else return std::is_same_v<T, std::string> && lua_isstring(lua, i);
    }
}

// Converts one type between C++ and scripts. Fits is asked first, except where numbers, texts and flags may convert.
//     bool, numbers, enums     a flag, a number
//     text, Bytes              a string
//     a record                 a copy
//     T*, shared_ptr, Ref      the object itself; as an argument only a Ref, Asset or optional may be nil
//     vector                   a table from 1 on
//     Value                    any of them
//     TableOf<T>               a table with the fields of a record
template <class T, class = void> struct ScriptValue {    // a record
    static bool Fits(lua_State* lua, int i) {
        const ScriptObject* held = ScriptObject::Find(lua, i);
        return held && held->Is(ScriptClass::Of<T>());
    }
    static T Get(lua_State* lua, int i) {
        if (T* object = ScriptValue<T*>::Get(lua, i)) return *object;
        throw std::runtime_error("the object is null");
    }
    static void Push(lua_State* lua, T value) {
        if constexpr (ScriptObject::isPlain<T>) ScriptObject::PushRecord(lua, ScriptClass::Of<T>(), &value, sizeof(T));
        else {
            auto copy = std::make_shared<T>(std::move(value));
            ScriptObject::Push(lua, ScriptClass::Of<T>(), copy.get(), {}, copy);
        }
    }
};
template <class T> struct ScriptValue<T, std::enable_if_t<std::is_integral_v<T> || std::is_enum_v<T>>> {
    static bool Fits(lua_State* lua, int i) { return lua_type(lua, i) == LUA_TNUMBER; }
    static T Get(lua_State* lua, int i) {
        int isWhole = 0;
        lua_Integer value = lua_tointegerx(lua, i, &isWhole);
        return T(isWhole ? value : Truncate(lua_tonumber(lua, i)));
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
template <> struct ScriptValue<std::string_view> {    // good during the call
    static bool Fits(lua_State* lua, int i) { return lua_type(lua, i) == LUA_TSTRING || lua_isnoneornil(lua, i); }
    static std::string_view Get(lua_State* lua, int i) {
        size_t size = 0;
        const char* text = lua_tolstring(lua, i, &size);
        return {text ? text : "", size};
    }
    static void Push(lua_State* lua, std::string_view value) { lua_pushlstring(lua, value.data(), value.size()); }
};
template <> struct ScriptValue<std::string> : ScriptValue<std::string_view> {
    static std::string Get(lua_State* lua, int i) { return std::string(ScriptValue<std::string_view>::Get(lua, i)); }
};
template <> struct ScriptValue<Bytes> : ScriptValue<std::string_view> {    // also a text
    static Bytes Get(lua_State* lua, int i) {
        std::string_view bytes = ScriptValue<std::string_view>::Get(lua, i);
        return {bytes.begin(), bytes.end()};
    }
    static void Push(lua_State* lua, const Bytes& value) {
        lua_pushlstring(lua, reinterpret_cast<const char*>(value.data()), value.size());
    }
};
template <> struct ScriptValue<Color32> {    // a Color
    static bool Fits(lua_State* lua, int i) { return ScriptValue<Color>::Fits(lua, i); }
    static Color32 Get(lua_State* lua, int i) { return ScriptValue<Color>::Get(lua, i); }
    static void Push(lua_State* lua, Color32 value) { ScriptValue<Color>::Push(lua, value); }
};
template <class T> struct ScriptValue<T*> {
    static bool Fits(lua_State* lua, int i) {
        const ScriptObject* held = ScriptObject::Find(lua, i);
        return held ? held->Is(ScriptClass::Of<T>()) : lua_isnoneornil(lua, i);
    }
    static T* Get(lua_State* lua, int i) {    // null also for one that has gone
        const ScriptObject* held = ScriptObject::Find(lua, i);
        return held ? static_cast<T*>(held->As(ScriptClass::Of<T>())) : nullptr;
    }
    static void Push(lua_State* lua, T* value) {
        value ? ScriptObject::Push(lua, value, value->life(), nullptr) : lua_pushnil(lua);
    }
};
template <class T> struct ScriptValue<const T*> : ScriptValue<T*> {
    static void Push(lua_State* lua, const T* value) { ScriptValue<T*>::Push(lua, const_cast<T*>(value)); }
};
template <class T> struct ScriptValue<std::shared_ptr<T>> {
    static bool Fits(lua_State* lua, int i) { return ScriptValue<T*>::Fits(lua, i); }
    static std::shared_ptr<T> Get(lua_State* lua, int i) {
        T* object = ScriptValue<T*>::Get(lua, i);
        if (!object) return nullptr;
        const ScriptHandle* held = ScriptObject::Find(lua, i)->handle();
        if (held && held->kept) return {held->kept, object};
        if constexpr (requires { object->shared_from_this(); }) return {object->shared_from_this(), object};
        else if constexpr (ScriptObject::isPlain<T>) return std::make_shared<T>(*object);
        else throw std::runtime_error("the object can't be kept");
    }
    static void Push(lua_State* lua, std::shared_ptr<T> value) {
        T* object = value.get();
        object ? ScriptObject::Push(lua, object, {}, std::move(value)) : lua_pushnil(lua);
    }
};

template <class T> struct ScriptValue<Ref<T>> : ScriptValue<T*> {
    static void Push(lua_State* lua, const Ref<T>& value) { ScriptValue<T*>::Push(lua, value.get()); }
};
template <class T> struct ScriptValue<Asset<T>> : ScriptValue<T*> {    // kept, and null once it is unloaded
    static Asset<T> Get(lua_State* lua, int i) { return ScriptValue<std::shared_ptr<T>>::Get(lua, i); }
    static void Push(lua_State* lua, const Asset<T>& value) {
        value ? ScriptObject::Push(lua, value.get(), value->life(), std::make_shared<Asset<T>>(value))
              : lua_pushnil(lua);
    }
};
template <class T> struct ScriptValue<std::atomic<T>> : ScriptValue<T> {};
template <class T> struct ScriptValue<std::optional<T>> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || ScriptValue<T>::Fits(lua, i); }
    static std::optional<T> Get(lua_State* lua, int i) {
        return lua_isnoneornil(lua, i) ? std::nullopt : std::optional<T>(ScriptValue<T>::Get(lua, i));
    }
    static void Push(lua_State* lua, const std::optional<T>& value) {
        value ? ScriptValue<T>::Push(lua, *value) : lua_pushnil(lua);
    }
};
template <class T> struct ScriptValue<std::vector<T>> {
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || lua_istable(lua, i); }
    static std::vector<T> Get(lua_State* lua, int i) {    // with T() in place of nil
        std::vector<T> values;
        for (lua_Integer at = 1, size = lua_istable(lua, i) ? detail::LengthOfList(lua, i) : 0; at <= size; ++at) {
            lua_geti(lua, i, at);
            int top = lua_gettop(lua);
            bool isThere = !lua_isnil(lua, top);
            if (isThere && !ScriptValue<T>::Fits(lua, top) && !detail::Converts<T>(lua, top))
                detail::ThrowElement(lua, top, at, ScriptType<T>::Name());
            values.push_back(isThere ? ScriptValue<T>::Get(lua, top) : T());
            lua_settop(lua, top - 1);
        }
        return values;
    }
    static void Push(lua_State* lua, const std::vector<T>& values) {
        lua_createtable(lua, int(values.size()), 0);
        for (size_t at = 0; at < values.size(); ++at) {
            ScriptValue<T>::Push(lua, values[at]);
            lua_rawseti(lua, -2, lua_Integer(at + 1));
        }
    }
};

// A table that is a list or has only texts as keys is copied. Any other, and one with a metatable, stays the script's
// own: we hold it, and scripts get it back, as they do functions, coroutines and objects of libraries. Whole numbers
// are int64, others double.
template <> struct ScriptValue<Value> {
    static bool Fits(lua_State*, int) { return true; }
    static Value Get(lua_State* lua, int i);
    static void Push(lua_State* lua, const Value& value);
};
template <> struct ScriptValue<ValueMap> {    // a copy of any table, also of those inside: keys become texts
    static bool Fits(lua_State* lua, int i) { return lua_isnoneornil(lua, i) || lua_istable(lua, i); }
    static ValueMap Get(lua_State* lua, int i);
    static void Push(lua_State* lua, const ValueMap& values);
};

template <class T> struct TableOf { T record; };
template <class T> struct ScriptValue<TableOf<T>> {
    static void Push(lua_State* lua, const TableOf<T>& value) {
        lua_createtable(lua, 0, 8);
        ForFields(const_cast<T&>(value.record), [&]<class M>(std::string_view name, M& field) {
            lua_pushlstring(lua, name.data(), name.size());
            ScriptValue<M>::Push(lua, field);
            lua_rawset(lua, -3);
            return false;
        });
    }
};

// A class as an argument: object:GetComponent(Orvane.Text).
template <> struct ScriptValue<const ScriptClass*> {
    static bool Fits(lua_State* lua, int i) { return Get(lua, i); }
    static const ScriptClass* Get(lua_State* lua, int i);
};

}
