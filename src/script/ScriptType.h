#pragma once
#include <span>

#include "base/Enum.h"
#include "script/ScriptValue.h"

namespace Orvane {

class ScriptTable;

struct ScriptEnum {
    std::type_index type;
    std::string name;
    std::span<const std::string_view> values;
    static std::vector<ScriptEnum>& All() {
        static auto& all = *new std::vector<ScriptEnum>;
        return all;
    }
};

std::string ScriptNameOf(const std::string& name);     // without "Orvane."; of a class that isn't shown: "object"
std::string ScriptNameOfEnum(std::type_index type);    // the same; "integer" when it isn't shown

// How the reference for script authors writes a type: see ScriptReference.
template <class T, class> struct ScriptType {
    static std::string Name() {
        if constexpr (std::is_same_v<T, bool>) return "boolean";
        else if constexpr (std::is_enum_v<T>) return ScriptNameOfEnum(typeid(T));
        else if constexpr (std::is_integral_v<T>) return "integer";
        else if constexpr (std::is_floating_point_v<T>) return "number";
        else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, std::string_view> ||
                           std::is_same_v<T, Bytes>)
            return "string";
        else if constexpr (std::is_same_v<T, Value>) return "any";
        else if constexpr (std::is_same_v<T, ValueMap>) return "table";
        else return ScriptNameOf(ScriptClass::Of<T>().name);
    }
};
template <class T> struct ScriptType<const T> : ScriptType<T> {};
template <class T> struct ScriptType<T&> : ScriptType<T> {};
template <class T> struct ScriptType<T*> : ScriptType<T> {};
template <class T> struct ScriptType<std::atomic<T>> : ScriptType<T> {};
template <class T> struct ScriptType<std::shared_ptr<T>> : ScriptType<T> {};
template <class T> struct ScriptType<Asset<T>> : ScriptType<T> {};
template <class T> struct ScriptType<Ref<T>> {
    static std::string Name() { return ScriptType<T>::Name() + "?"; }
};
template <class T> struct ScriptType<std::optional<T>> : ScriptType<Ref<T>> {};
template <class T> struct ScriptType<std::vector<T>, std::enable_if_t<!std::is_same_v<T, uint8_t>>> {
    static std::string Name() { return ScriptType<T>::Name() + "[]"; }
};
template <class T> struct ScriptType<TableOf<T>> {
    static std::string Name() { return "table"; }
};
template <> struct ScriptType<Color32> : ScriptType<Color> {};
template <> struct ScriptType<ScriptTable> {
    static std::string Name() { return "table"; }
};
template <> struct ScriptType<const ScriptClass*> {
    static std::string Name() { return "class"; }
};
template <> struct ScriptType<std::nullptr_t> {
    static std::string Name() { return "nil"; }
};
template <> struct ScriptType<void> {
    static std::string Name() { return ""; }
};
template <class R, class... Args> struct ScriptType<Delegate<R(Args...)>> {
    static std::string Name() {
        std::string list, result = ScriptType<R>::Name();
        ((list += (list.empty() ? "" : ", ") + ScriptType<Args>::Name()), ...);
        return "function(" + list + ")" + (result.empty() ? "" : ": " + result);
    }
};

namespace detail {
    struct Parameter {
        std::string (*type)();
        bool isResult;
        bool isSelf;    // the object that a plain function is called on
    };
    template <class T, class A>
    constexpr Parameter PARAMETER = {&ScriptType<A>::Name,
                                     std::is_lvalue_reference_v<A> && !std::is_const_v<std::remove_reference_t<A>> &&
                                         !std::is_base_of_v<Living, std::remove_cvref_t<A>>,
                                     std::is_same_v<A, T*>};
    // "(number, [boolean]) -> integer"; a method of objects begins with ":". The last `defaults` may be left out.
    std::string Signature(bool isMethod, size_t defaults, std::string result,
                          std::initializer_list<Parameter> parameters);

    template <class T, size_t Defaults, class R, class... Args> std::string Signature(bool isMethod) {
        return Signature(isMethod, Defaults, ScriptType<R>::Name(), {PARAMETER<T, Args>...});
    }
    template <class T, size_t Defaults, class R, class... Args> std::string SignatureOf(R (*)(Args...)) {
        return Signature<T, Defaults, R, Args...>(false);
    }
    template <class T, size_t Defaults, class C, class R, class... Args> std::string SignatureOf(R (C::*)(Args...)) {
        return Signature<T, Defaults, R, Args...>(true);
    }
    template <class T, size_t Defaults, class C, class R, class... Args>
    std::string SignatureOf(R (C::*)(Args...) const) {
        return Signature<T, Defaults, R, Args...>(true);
    }

    template <class R> std::string PropertyType(R (*)()) { return ScriptType<R>::Name(); }
    template <class R, class A> std::string PropertyType(R (*)(A)) {    // of an object, or a static setter
        return ScriptType<std::conditional_t<std::is_void_v<R>, A, R>>::Name();
    }
    template <class C, class A> std::string PropertyType(void (*)(C, A)) { return ScriptType<A>::Name(); }
    template <class C, class R> std::string PropertyType(R (C::*)()) { return ScriptType<R>::Name(); }
    template <class C, class R> std::string PropertyType(R (C::*)() const) { return ScriptType<R>::Name(); }
    template <class C, class R, class A> std::string PropertyType(R (C::*)(A)) { return ScriptType<A>::Name(); }
}
template <class T, auto Function, size_t Defaults> std::string TypesOf() {
    return detail::SignatureOf<T, Defaults>(Function);
}
template <auto Function> std::string TypeOfProperty() { return detail::PropertyType(Function); }

}
