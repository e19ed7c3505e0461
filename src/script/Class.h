#pragma once
#include <atomic>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include <lua5.4/lua.hpp>

#include "base/Enum.h"
#include "base/Make.h"
#include "base/Numbers.h"
#include "base/Value.h"
#include "engine/Asset.h"

namespace Orvane {

// What scripts see of a class. One line a member; the same name twice makes two forms of one operation.
//
//     Class<HttpManager>("Orvane.HttpManager")
//         .Constructor<std::string>()
//         .Method<&HttpManager::Get>("Get")
//         .Method<&HttpManager::Post>("Post", 20)               // the last parameter may be left out: 20
//         .Method<As<void(int)>(&HttpManager::Stop)>("Stop")    // one of several with this name
//         .Field<&HttpManager::limit>("limit")
//         .Fields()                                             // all that its own list of fields names
//         .Property<&HttpManager::isBusy>("isBusy")             // with a setter as second: read and write
//         .Setter<&HttpManager::set_onDone>("onDone");          // write only
//
// Parameters of the kind `T&` are results: scripts get them after the return value, in order. Where an operation has several
// forms or defaults, its arguments must fit one of them; any other takes numbers, texts and flags as far as they convert, and
// a missing one as 0, "" or false.
struct ScriptClass {
    enum Kind { FUNCTION, GETTER, SETTER, CONSTRUCTOR };
    struct Member;
    using Form = int (*)(lua_State* lua,
                         const Member& member);    // the number of results, or -1 when the arguments don't fit
    struct Member {
        ScriptClass* type;
        Kind kind;
        std::string name;
        std::vector<Form> forms;
        bool isExact;            // the arguments have to fit
        char access[16] = {};    // the member pointer of a listed field
    };

    std::string name;
    ScriptClass* base = nullptr;
    void* (*toBase)(void*) = nullptr;
    Value (*toValue)(const struct ScriptObject& object) = nullptr;
    size_t plainSize = 0;    // of a record without a destructor: a script's copy needs no clean-up
    std::vector<std::unique_ptr<Member>> members;

    Member& Add(Kind kind, std::string_view memberName, Form form, bool isExact = false);
    template <class T> static ScriptClass& Of() {
        static auto& info = *new ScriptClass;
        return info;
    }
    static std::unordered_map<std::type_index, ScriptClass*>& All() {
        static auto& all = *new std::unordered_map<std::type_index, ScriptClass*>;
        return all;
    }
};

// How a script holds one of our objects: watched when it is Living, kept when it is shared; of a record it has a copy.
struct ScriptObject {
    const void* mark;    // tells ours from those of libraries
    ScriptClass* type;
    void* object;
    Life life;
    std::shared_ptr<void> kept;

    static ScriptObject* Find(lua_State* lua, int index);    // null when it isn't ours
    void* As(const ScriptClass& wanted) const {              // null when it is of another class
        void* at = object;
        for (ScriptClass* from = type; from != &wanted; from = from->base) {
            if (!from->base) return nullptr;
            at = from->toBase(at);
        }
        return at;
    }

    // The same object is the same value. A pointer to a base arrives as the class that the object really is.
    template <class T> static void Push(lua_State* lua, T* object, Life life, std::shared_ptr<void> kept) {
        if constexpr (std::is_polymorphic_v<T>) {
            auto known = ScriptClass::All().find(typeid(*object));
            if (known != ScriptClass::All().end())
                return Push(lua, *known->second, dynamic_cast<void*>(object), life, std::move(kept));
        }
        Push(lua, ScriptClass::Of<T>(), object, life, std::move(kept));
    }
    static void Push(lua_State* lua, ScriptClass& type, void* object, Life life, std::shared_ptr<void> kept);
    template <class T> static constexpr bool isPlain = std::is_trivially_copyable_v<T> && alignof(T) <= alignof(void*);
    static void PushPlain(lua_State* lua, ScriptClass& type, const void* record, size_t size);
};

template <class Signature, class C> constexpr auto As(Signature C::*method) { return method; }
template <class Signature> constexpr auto As(Signature* function) { return function; }

// Converts one type. Fits is asked first, except where numbers, texts and flags may convert.
template <class T, class = void> struct ScriptValue {    // a record travels as a copy
    static bool Fits(lua_State* lua, int i) { return !lua_isnoneornil(lua, i) && ScriptValue<T*>::Fits(lua, i); }
    static T Get(lua_State* lua, int i) {
        if (T* object = ScriptValue<T*>::Get(lua, i)) return *object;
        throw std::runtime_error("the object is null");
    }
    static void Push(lua_State* lua, T value) {
        if constexpr (ScriptObject::isPlain<T>) ScriptObject::PushPlain(lua, ScriptClass::Of<T>(), &value, sizeof(T));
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
template <class T> struct ScriptValue<T*> {
    static bool Fits(lua_State* lua, int i) {
        const ScriptObject* held = ScriptObject::Find(lua, i);
        return held ? held->As(ScriptClass::Of<T>()) != nullptr : lua_isnoneornil(lua, i);
    }
    static T* Get(lua_State* lua, int i) {
        const ScriptObject* held = ScriptObject::Find(lua, i);
        return held && !held->life.IsOver() ? static_cast<T*>(held->As(ScriptClass::Of<T>())) : nullptr;
    }
    static void Push(lua_State* lua, T* value) {
        value ? ScriptObject::Push(lua, value, value->life(), nullptr) : lua_pushnil(lua);
    }
};
template <class T> struct ScriptValue<std::shared_ptr<T>> {
    static bool Fits(lua_State* lua, int i) { return ScriptValue<T*>::Fits(lua, i); }
    static std::shared_ptr<T> Get(lua_State* lua, int i) {
        T* object = ScriptValue<T*>::Get(lua, i);
        if (!object) return nullptr;
        if (auto& kept = ScriptObject::Find(lua, i)->kept) return {kept, object};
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
template <class T> struct ScriptValue<std::vector<T>> {    // a table from 1 on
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
template <> struct ScriptValue<Value> {    // lists and maps are tables; whole numbers come back as int64
    static bool Fits(lua_State*, int) { return true; }
    static Value Get(lua_State* lua, int i);
    static void Push(lua_State* lua, const Value& value);
};

namespace detail {
    template <class T> constexpr bool isOut =
        std::is_lvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>>;
    template <class T> constexpr bool isConverted = std::is_arithmetic_v<T> || std::is_enum_v<T> ||
                                                    std::is_same_v<T, std::string> ||
                                                    std::is_same_v<T, std::string_view>;

    // One argument during one call.
    template <class T> struct Arg {
        using Value = std::remove_cvref_t<T>;
        Value value{};
        bool Read(lua_State* lua, int& next, int top, bool isExact, const Value* otherwise) {
            if constexpr (isOut<T>) return true;
            if (next > top && otherwise) return value = *otherwise, true;
            if ((isExact || !isConverted<Value>)&&!ScriptValue<Value>::Fits(lua, next)) return false;
            return value = ScriptValue<Value>::Get(lua, next++), true;
        }
        int Push(lua_State* lua) {
            if constexpr (isOut<T>) return ScriptValue<Value>::Push(lua, std::move(value)), 1;
            return 0;
        }
        T Pass() {
            if constexpr (std::is_lvalue_reference_v<T>) return value;
            else return std::move(value);
        }
    };

    using Member = ScriptClass::Member;
    template <class C> C& Self(lua_State* lua) {
        if (C* self = ScriptValue<C*>::Get(lua, 1)) return *self;
        throw std::runtime_error("the object is null");
    }

    template <auto Function, class... Otherwise> struct Caller {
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
        static int Run(lua_State* lua, int next, const Member& info, Invoke invoke, std::index_sequence<I...>) {
            std::tuple<Arg<Args>...> args;
            int top = lua_gettop(lua);
            bool fits = (std::get<I>(args).Read(lua, next, top, info.isExact, OtherwiseOf<I, Args...>()) && ...);
            if (!fits || (info.isExact && next <= top)) return -1;
            int results = 0;
            if constexpr (std::is_void_v<R>) invoke(std::get<I>(args).Pass()...);
            else ScriptValue<std::remove_cvref_t<R>>::Push(lua, invoke(std::get<I>(args).Pass()...)), ++results;
            ((results += std::get<I>(args).Push(lua)), ...);
            return results;
        }
        template <class C, class R, class... Args> static int Method(lua_State* lua, const Member& info, auto method) {
            C& self = Self<C>(lua);
            if constexpr (std::is_same_v<R, C&>) {    // it returns itself: the script has that
                auto invoke = [&](Args... args) { (self.*method)(std::forward<Args>(args)...); };
                int results = Run<void, Args...>(lua, 2, info, invoke, std::index_sequence_for<Args...>());
                return results < 0 ? results : (lua_pushvalue(lua, 1), 1);
            } else {
                auto invoke = [&](Args... args) -> R { return (self.*method)(std::forward<Args>(args)...); };
                return Run<R, Args...>(lua, 2, info, invoke, std::index_sequence_for<Args...>());
            }
        }
        template <class C, class R, class... Args>
        static int Call(lua_State* lua, const Member& info, R (C::*method)(Args...)) {
            return Method<C, R, Args...>(lua, info, method);
        }
        template <class C, class R, class... Args>
        static int Call(lua_State* lua, const Member& info, R (C::*method)(Args...) const) {
            return Method<C, R, Args...>(lua, info, method);
        }
        template <class R, class... Args> static int Call(lua_State* lua, const Member& info, R (*function)(Args...)) {
            return Run<R, Args...>(lua, 1, info, function, std::index_sequence_for<Args...>());
        }
        static int Entry(lua_State* lua, const Member& info) { return Call(lua, info, Function); }
        template <class R, class... Args> static constexpr size_t Arity(R (*)(Args...)) { return sizeof...(Args); }
        static int Property(lua_State* lua, const Member& info) {
            if constexpr (!std::is_member_pointer_v<
                              decltype(Function)>)    // a static one doesn't take what it is asked of
                if (Arity(Function) == (info.kind == ScriptClass::SETTER)) lua_remove(lua, 1);
            return Entry(lua, info);
        }
    };

    template <class T> int Read(lua_State* lua, T& value) {    // the new value of a field or property
        if (!isConverted<T> && !ScriptValue<T>::Fits(lua, 2)) return -1;
        return value = ScriptValue<T>::Get(lua, 2), 0;
    }

    // Adds fields: members, properties and static variables.
    template <class C> struct Fields {
        ScriptClass& info;
        template <class Access> static Access Of(const Member& member) {
            Access access;
            return memcpy(&access, member.access, sizeof(access)), access;
        }
        template <class Access>
        void Add(std::string_view name, Access access, ScriptClass::Kind kind, ScriptClass::Form form) {
            static_assert(sizeof(access) <= sizeof(Member::access));
            memcpy(info.Add(kind, name, form).access, &access, sizeof(access));
        }
        template <class T, class Base> void operator()(std::string_view name, T Base::*member) {
            Add(name, member, ScriptClass::GETTER, [](lua_State* lua, const Member& at) {
                return ScriptValue<T>::Push(lua, Self<C>(lua).*Of<T Base::*>(at)), 1;
            });
            Add(name, member, ScriptClass::SETTER,
                [](lua_State* lua, const Member& at) { return Read(lua, Self<C>(lua).*Of<T Base::*>(at)); });
        }
        template <class Get, class Set> void operator()(std::string_view name, Get get, Set set) {
            using T = std::remove_cvref_t<decltype((std::declval<C&>().*get)())>;
            Add(name, get, ScriptClass::GETTER, [](lua_State* lua, const Member& at) {
                return ScriptValue<T>::Push(lua, (Self<C>(lua).*Of<Get>(at))()), 1;
            });
            Add(name, set, ScriptClass::SETTER, [](lua_State* lua, const Member& at) {
                T value{};
                int results = Read(lua, value);
                if (results == 0) (Self<C>(lua).*Of<Set>(at))(std::move(value));
                return results;
            });
        }
        template <class T> void operator()(std::string_view name, T* variable) {
            Add(name, variable, ScriptClass::GETTER,
                [](lua_State* lua, const Member& at) { return ScriptValue<T>::Push(lua, *Of<T*>(at)), 1; });
            Add(name, variable, ScriptClass::SETTER,
                [](lua_State* lua, const Member& at) { return Read(lua, *Of<T*>(at)); });
        }
    };

    template <class T, class... Args> auto Construct(Args... args) {
        if constexpr (std::is_base_of_v<Living, T>) return Make<T>(std::move(args)...);
        else return T{std::move(args)...};
    }
}

template <class T, class Base = void> class Class {
public:
    explicit Class(const char* name) {
        mInfo.name = name;
        if constexpr (!std::is_void_v<Base>) {
            mInfo.base = &ScriptClass::Of<Base>();
            mInfo.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
        }
        mInfo.toValue = [](const ScriptObject& held) -> Value {
            T* object = static_cast<T*>(held.object);
            if (held.kept) return std::shared_ptr<T>(held.kept, object);
            if constexpr (std::is_base_of_v<Living, T>) return object;
            else if constexpr (ScriptObject::isPlain<T>) return std::make_shared<T>(*object);
            else return {};
        };
        if constexpr (ScriptObject::isPlain<T>) mInfo.plainSize = sizeof(T);
        ScriptClass::All()[typeid(T)] = &mInfo;
    }
    template <class... Args> Class& Constructor() {
        return Add(ScriptClass::CONSTRUCTOR, "", detail::Caller<&detail::Construct<T, Args...>>::Entry);
    }
    template <auto Function, class... Otherwise> Class& Method(const char* name, Otherwise... otherwise) {
        using Caller = detail::Caller<Function, Otherwise...>;
        Caller::sOtherwise = {otherwise...};
        return Add(ScriptClass::FUNCTION, name, Caller::Entry, sizeof...(Otherwise) > 0);
    }
    template <auto Variable> Class& Field(const char* name) { return detail::Fields<T>{mInfo}(name, Variable), *this; }
    Class& Fields() {
        detail::Fields<T> add{mInfo};
        return T::Fields(add), *this;
    }
    template <auto Getter> Class& Property(const char* name) {
        return Add(ScriptClass::GETTER, name, detail::Caller<Getter>::Property);
    }
    template <auto Function> Class& Setter(const char* name) {
        return Add(ScriptClass::SETTER, name, detail::Caller<Function>::Property);
    }
    template <auto Getter, auto Function> Class& Property(const char* name) {
        return Property<Getter>(name).template Setter<Function>(name);
    }

private:
    Class& Add(ScriptClass::Kind kind, const char* name, ScriptClass::Form form, bool isExact = false) {
        mInfo.Add(kind, name, form, isExact);
        return *this;
    }
    ScriptClass& mInfo = ScriptClass::Of<T>();
};

// A plain function of the interpreter whose exceptions become script errors; the interpreter's own pass through.
template <lua_CFunction Function> int Guarded(lua_State* lua) {
    try {
        return Function(lua);
    } catch (const std::exception& error) { lua_pushstring(lua, error.what()); }
    return lua_error(lua);
}

// An enum, as a table of its values from 0 to 63: Enum<TweenType>("Orvane.TweenType").
struct ScriptEnum {
    std::string name;
    std::span<const std::string_view> values;
    static std::vector<ScriptEnum>& All() {
        static auto& all = *new std::vector<ScriptEnum>;
        return all;
    }
};
template <class E> void Enum(const char* name) { ScriptEnum::All().push_back({name, ENUM_NAMES<E>}); }

void ShowToScripts(lua_State* lua);    // makes a table of everything that was registered, under its full name

}
