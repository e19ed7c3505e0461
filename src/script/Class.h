#pragma once
#include <concepts>
#include <cstring>
#include <tuple>

#include "base/Make.h"
#include "engine/objects/SceneObject.h"
#include "script/ScriptType.h"

namespace Orvane {

template <class Signature, class C> constexpr auto As(Signature C::*method) { return method; }
template <class Signature> constexpr auto As(Signature* function) { return function; }

namespace detail {
    using Member = ScriptClass::Member;
    using Match = ScriptClass::Match;

    // Objects are passed as they are, whether by pointer or by reference; records are copied.
    template <class T> constexpr bool isObject =
        std::is_lvalue_reference_v<T>&& std::is_base_of_v<Living, std::remove_cvref_t<T>>;
    template <class T> constexpr bool isOut =
        std::is_lvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>> && !isObject<T>;
    template <class T> constexpr bool isConverted = std::is_arithmetic_v<T> || std::is_enum_v<T> ||
                                                    std::is_same_v<T, std::string> ||
                                                    std::is_same_v<T, std::string_view>;
    template <class T> constexpr bool mustBeThere = std::is_pointer_v<T>;
    template <class T> constexpr bool mustBeThere<std::shared_ptr<T>> = true;

    // The last argument that didn't fit, kept for the error message. Without a type: there was one too many.
    struct Misfit {
        int argument = 0;
        std::string (*wanted)() = nullptr;
    };
    inline Misfit misfit;
    [[noreturn]] void ThrowNull(lua_State* lua, const Member& member, const Misfit& missing);
    // Warns of a table or the like that counts as 0 or "" where a number or text is expected.
    void CheckConversion(lua_State* lua, const Member& member, const Misfit& converted, bool isText);
    template <class T> void CheckConversion(lua_State* lua, const Member& member, int argument) {
        if constexpr (!std::is_same_v<T, bool>)
            if (!ScriptValue<T>::Fits(lua, argument))
                CheckConversion(lua, member, {argument, &ScriptType<T>::Name},
                                !std::is_arithmetic_v<T> && !std::is_enum_v<T>);
    }

    template <class C> C& Self(lua_State* lua, const Member& member) {
        if (C* self = ScriptValue<C*>::Get(lua, 1)) return *self;
        ThrowNull(lua, member, {1, &ScriptType<C>::Name});
    }

    // One argument during one call.
    template <class T> struct Arg {
        using Value = std::conditional_t<isObject<T>, std::remove_cvref_t<T>*, std::remove_cvref_t<T>>;
        Value value{};
        template <class... Otherwise>    // what it is when left out; nothing: it must be there
        bool Read(lua_State* lua, const Member& member, int& next, int top, Match match, Otherwise... otherwise) {
            if constexpr (isOut<T>) return true;
            if constexpr (sizeof...(otherwise) > 0)
                if (next > top) return value = Value(otherwise...), true;
            const Misfit here{next, &ScriptType<Value>::Name};
            if constexpr (isConverted<Value>)
                if (match == Match::CONVERT) CheckConversion<Value>(lua, member, next);
            if ((match != Match::CONVERT || !isConverted<Value>)&&!ScriptValue<Value>::Fits(lua, next))
                return misfit = here, false;
            if constexpr (std::is_integral_v<Value> && !std::is_same_v<Value, bool>)
                if (int isWhole = 0; match == Match::EXACT && (lua_tointegerx(lua, next, &isWhole), !isWhole))
                    return false;
            value = ScriptValue<Value>::Get(lua, next);
            if constexpr (mustBeThere<Value>)
                if (!value && sizeof...(otherwise) == 0 &&
                    (isObject<T> || member.kind != ScriptClass::SETTER || next < top))
                    ThrowNull(lua, member, here);
            return ++next, true;
        }
        int Push(lua_State* lua) {
            if constexpr (isOut<T>) return ScriptValue<Value>::Push(lua, std::move(value)), 1;
            return 0;
        }
        T Pass() {
            if constexpr (isObject<T>) return *value;
            else if constexpr (std::is_lvalue_reference_v<T>) return value;
            else return std::move(value);
        }
    };

    // A result or a field: objects are shown as they are.
    template <class T> void Push(lua_State* lua, T&& value) {
        using Type = std::remove_cvref_t<T>;
        if constexpr (isObject<T>) ScriptValue<Type*>::Push(lua, const_cast<Type*>(&value));
        else ScriptValue<Type>::Push(lua, std::forward<T>(value));
    }

    // Calls a function with the arguments from `next` on. `otherwise` are the values of the last ones, if left out.
    // These templates know only the function's type, so that all of one type share their code.
    template <class R, class... Args, class Invoke, class... Otherwise, size_t... I>
    int Run(lua_State* lua, int next, const Member& member, Match match, Invoke invoke,
            const std::tuple<Otherwise...>& otherwise, std::index_sequence<I...>) {
        constexpr size_t FIRST = sizeof...(Args) - sizeof...(Otherwise);
        std::tuple<Arg<Args>...> args;
        int top = lua_gettop(lua);
        auto read = [&]<size_t AT>(std::integral_constant<size_t, AT>) {
            if constexpr (AT < FIRST) return std::get<AT>(args).Read(lua, member, next, top, match);
            else return std::get<AT>(args).Read(lua, member, next, top, match, std::get<AT - FIRST>(otherwise));
        };
        if (!(read(std::integral_constant<size_t, I>()) && ...)) return -1;
        if (match != Match::CONVERT && next <= top) return misfit = {next}, -1;
        int results = 0;
        if constexpr (std::is_void_v<R>) invoke(std::get<I>(args).Pass()...);
        else detail::Push<R>(lua, invoke(std::get<I>(args).Pass()...)), ++results;
        ((results += std::get<I>(args).Push(lua)), ...);
        return results;
    }
    template <class C, class R, class... Args>
    int RunMethod(lua_State* lua, const Member& member, Match match, auto method, const auto& otherwise) {
        C& self = Self<C>(lua, member);
        auto invoke = [&](Args... args) -> R { return (self.*method)(std::forward<Args>(args)...); };
        constexpr std::index_sequence_for<Args...> ALL;
        if constexpr (std::is_same_v<R, C&>) {    // it returns itself: the script has that
            int results = Run<void, Args...>(lua, 2, member, match, invoke, otherwise, ALL);
            if (results >= 0) lua_pushvalue(lua, 1);
            return results < 0 ? results : results + 1;
        } else return Run<R, Args...>(lua, 2, member, match, invoke, otherwise, ALL);
    }
    template <class C, class R, class... Args>
    int Call(lua_State* lua, const Member& member, Match match, R (C::*method)(Args...), const auto& otherwise) {
        return RunMethod<C, R, Args...>(lua, member, match, method, otherwise);
    }
    template <class C, class R, class... Args>
    int Call(lua_State* lua, const Member& member, Match match, R (C::*method)(Args...) const, const auto& otherwise) {
        return RunMethod<C, R, Args...>(lua, member, match, method, otherwise);
    }
    template <class R, class... Args>
    int Call(lua_State* lua, const Member& member, Match match, R (*function)(Args...), const auto& otherwise) {
        return Run<R, Args...>(lua, 1, member, match, function, otherwise, std::index_sequence_for<Args...>());
    }

    template <auto Function, class... Otherwise> struct Caller {
        static inline std::tuple<Otherwise...> sOtherwise;
        static int Entry(lua_State* lua, const Member& member, Match match) {
            return Call(lua, member, match, Function, sOtherwise);
        }
        template <class R, class... Args> static constexpr size_t CountOf(R (*)(Args...)) { return sizeof...(Args); }
        static int Property(lua_State* lua, const Member& member, Match match) {
            // A static function doesn't take the object that it is asked of.
            if constexpr (!std::is_member_pointer_v<decltype(Function)>)
                if (CountOf(Function) == (member.kind == ScriptClass::SETTER)) lua_remove(lua, 1);
            return Entry(lua, member, match);
        }
    };

    // Reads the new value of a field or property.
    template <class T> int Read(lua_State* lua, const Member& member, T& value) {
        if constexpr (isConverted<T>) CheckConversion<T>(lua, member, 2);
        else if (!ScriptValue<T>::Fits(lua, 2)) return misfit = {2, &ScriptType<T>::Name}, -1;
        return value = ScriptValue<T>::Get(lua, 2), 0;
    }

    // Adds fields: members, properties and static variables.
    template <class C> struct Fields {
        ScriptClass& type;
        template <class Access> static Access Of(const Member& member) {
            Access access;
            return memcpy(&access, member.access, sizeof(access)), access;
        }
        template <class T, class Access>
        void Add(std::string_view name, Access access, ScriptClass::Kind kind, ScriptClass::Form form) {
            static_assert(sizeof(access) <= sizeof(Member::access));
            memcpy(type.Add(kind, name, form, ScriptType<T>::Name).access, &access, sizeof(access));
        }
        template <class T, class Base> void operator()(std::string_view name, T Base::*member) {
            Add<T>(name, member, ScriptClass::GETTER, [](lua_State* lua, const Member& at, Match) {
                return Push<T&>(lua, Self<C>(lua, at).*Of<T Base::*>(at)), 1;
            });
            if constexpr (!isObject<T&> && !mustBeThere<T>)
                Add<T>(name, member, ScriptClass::SETTER, [](lua_State* lua, const Member& at, Match) {
                    return Read(lua, at, Self<C>(lua, at).*Of<T Base::*>(at));
                });
        }
        template <class Get, class Set> void operator()(std::string_view name, Get get, Set set) {
            using T = std::remove_cvref_t<decltype((std::declval<C&>().*get)())>;
            Add<T>(name, get, ScriptClass::GETTER, [](lua_State* lua, const Member& at, Match) {
                return ScriptValue<T>::Push(lua, (Self<C>(lua, at).*Of<Get>(at))()), 1;
            });
            Add<T>(name, set, ScriptClass::SETTER, [](lua_State* lua, const Member& at, Match) {
                T value{};
                int results = Read(lua, at, value);
                if (results == 0) (Self<C>(lua, at).*Of<Set>(at))(std::move(value));
                return results;
            });
        }
        template <class T> void operator()(std::string_view name, T* variable) {
            Add<T>(name, variable, ScriptClass::GETTER,
                   [](lua_State* lua, const Member& at, Match) { return ScriptValue<T>::Push(lua, *Of<T*>(at)), 1; });
            Add<T>(name, variable, ScriptClass::SETTER,
                   [](lua_State* lua, const Member& at, Match) { return Read(lua, at, *Of<T*>(at)); });
        }
    };

    template <class T, class... Args> auto Construct(Args... args) {
        if constexpr (std::is_base_of_v<Living, T>) return Make<T>(std::move(args)...);
        else return T{std::move(args)...};
    }

    struct Operators {
        template <class A, class B> static auto Add(A a, B b) { return a + b; }
        template <class A, class B> static auto Subtract(A a, B b) { return a - b; }
        template <class A, class B> static auto Multiply(A a, B b) { return a * b; }
        template <class A, class B> static auto Divide(A a, B b) { return a / b; }
        template <class A> static auto Negate(A a) { return -a; }
        template <class T> static int Equal(lua_State* lua, const Member&, Match) {
            T *a = ScriptValue<T*>::Get(lua, 1), *b = ScriptValue<T*>::Get(lua, 2);
            return lua_pushboolean(lua, a && b && *a == *b), 1;
        }
    };
}

// Shows a class to scripts. One line a member; the same name twice makes two forms of one operation.
//
//     Class<HttpManager>("Orvane.HttpManager")
//         .Constructor<std::string>()
//         .Method<&HttpManager::Get>("Get")
//         .Method<&HttpManager::Post>("Post(id, url, seconds)", 20)    // with the names of its arguments; the last one
//                                                                      // may be left out: 20
//         .Method<As<void(int)>(&HttpManager::Stop)>("Stop")    // one of several with this name
//         .Field<&HttpManager::limit>("limit")    // read only if it holds an object, as `T*` or `shared_ptr<T>`
//         .Fields()                                             // all that its own list of fields names
//         .Property<&HttpManager::isBusy>("isBusy")             // with a setter as second: read and write
//         .Setter<&HttpManager::set_onDone>("onDone");          // write only
//
// Parameters of the kind `int&` are results: scripts get them after the return value, in order. An object (`T*`, `const
// T&`, `shared_ptr<T>`) must be there, otherwise the call is a script error; where it may be nil the parameter is a
// `Ref<T>` or has a default. Properties may be set to nil.
// Where an operation has several forms or defaults, its arguments must fit one of them, and the first that fits counts:
// a form with whole numbers stands before the same with real ones. Any other operation takes numbers, texts and flags
// as far as they convert, and a missing one as 0, "" or false.
template <class T, class Base = void> class Class {
public:
    explicit Class(const char* name) {
        mType.name = name;
        if constexpr (!std::is_void_v<Base>) {
            mType.base = &ScriptClass::Of<Base>();
            mType.toBase = [](void* object) -> void* { return static_cast<Base*>(static_cast<T*>(object)); };
        }
        mType.toValue = [](const ScriptObject& held) -> Value {
            T* object = static_cast<T*>(held.As(ScriptClass::Of<T>()));
            if (held.handle() && held.handle()->kept) return std::shared_ptr<T>(held.handle()->kept, object);
            if constexpr (std::is_base_of_v<Living, T>) return object;
            else if constexpr (ScriptObject::isPlain<T>) return std::make_shared<T>(*object);
            else return {};
        };
        if constexpr (ScriptObject::isPlain<T>) mType.recordSize = sizeof(T);
        if constexpr (ScriptObject::isPlain<T> && std::equality_comparable<T>)
            mType.Add(ScriptClass::FUNCTION, "__eq", detail::Operators::Equal<T>, nullptr);
        if constexpr (std::is_base_of_v<Component, T>) {
            mType.get = [](const SceneObject& object) -> Component* { return object.GetComponent<T>(); };
            mType.is = [](const Component& component) { return dynamic_cast<const T*>(&component) != nullptr; };
            if constexpr (std::is_default_constructible_v<T>)
                mType.add = [](SceneObject& object) -> Component* { return object.AddComponent<T>(); };
        }
        ScriptClass::All()[typeid(T)] = &mType;
    }
    template <class... Args> Class& Constructor() {
        constexpr auto FUNCTION = &detail::Construct<T, Args...>;
        return Add(ScriptClass::CONSTRUCTOR, "", detail::Caller<FUNCTION>::Entry, TypesOf<T, FUNCTION, 0>);
    }
    template <auto Function> Class& Constructor() {    // makes one in another way
        return Add(ScriptClass::CONSTRUCTOR, "", detail::Caller<Function>::Entry, TypesOf<T, Function, 0>);
    }
    // A name that begins with "__" is an operator: "__mul" is called for a * b.
    template <auto Function, class... Otherwise> Class& Method(const char* name, Otherwise... otherwise) {
        using Caller = detail::Caller<Function, Otherwise...>;
        Caller::sOtherwise = {otherwise...};
        constexpr size_t DEFAULTS = sizeof...(Otherwise);
        return Add(ScriptClass::FUNCTION, name, Caller::Entry, TypesOf<T, Function, DEFAULTS>, DEFAULTS > 0);
    }
    Class& Operators() {    // a + b, a - b, -a, and a * b, a / b also with a number, as far as the class has them
        using Do = detail::Operators;
        if constexpr (requires(T a) {
                          { a + a } -> std::convertible_to<T>;
                      })
            Method<&Do::Add<T, T>>("__add");
        if constexpr (requires(T a) {
                          { a - a } -> std::convertible_to<T>;
                      })
            Method<&Do::Subtract<T, T>>("__sub");
        if constexpr (requires(T a) {
                          { a* a } -> std::convertible_to<T>;
                      })
            Method<&Do::Multiply<T, T>>("__mul");
        if constexpr (requires(T a) {
                          { a * 1.0f } -> std::convertible_to<T>;
                      }) {
            Method<&Do::Multiply<T, float>>("__mul");
            Method<&Do::Multiply<float, T>>("__mul");
            Method<&Do::Divide<T, float>>("__div");
        }
        if constexpr (requires(T a) {
                          { -a } -> std::convertible_to<T>;
                      })
            Method<&Do::Negate<T>>("__unm");
        return *this;
    }
    template <auto Variable> Class& Field(const char* name) { return Field(name, Variable); }
    template <class Access> Class& Field(const char* name, Access access) {    // of members in an anonymous union
        return detail::Fields<T>{mType}(name, access), *this;
    }
    Class& Fields() {
        detail::Fields<T> add{mType};
        return T::Fields(add), *this;
    }
    template <auto Getter> Class& Property(const char* name) {
        return Add(ScriptClass::GETTER, name, detail::Caller<Getter>::Property, TypeOfProperty<Getter>);
    }
    template <auto Function> Class& Setter(const char* name) {
        return Add(ScriptClass::SETTER, name, detail::Caller<Function>::Property, TypeOfProperty<Function>);
    }
    template <auto Getter, auto Function> Class& Property(const char* name) {
        return Property<Getter>(name).template Setter<Function>(name);
    }

private:
    Class& Add(ScriptClass::Kind kind, const char* name, ScriptClass::Form form, std::string (*types)(),
               bool hasDefaults = false) {
        mType.Add(kind, name, form, types, hasDefaults);
        return *this;
    }
    ScriptClass& mType = ScriptClass::Of<T>();
};

void PushError(lua_State* lua, const std::exception& error);    // its text, with the script and line that called

// A plain function of the interpreter whose exceptions become script errors; the interpreter's own pass through.
template <lua_CFunction Function> int Guarded(lua_State* lua) {
    try {
        return Function(lua);
    } catch (const std::exception& error) { PushError(lua, error); }
    return lua_error(lua);
}

// An enum, as a table of its values: Enum<TweenType>("Orvane.TweenType").
template <class E> void Enum(const char* name) { ScriptEnum::All().push_back({typeid(E), name, EnumNames<E>()}); }

void ShowToScripts(lua_State* lua);    // makes a table of everything that was registered, under its full name

}
