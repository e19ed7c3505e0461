#pragma once
#include <limits>
#include <string_view>

#include "base/Enum.h"
#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

// A class names its fields once, for all who fill, show or copy it:
//     template <class F> static void Fields(F& field) {
//         Base::Fields(field);
//         field("path", &X::path);                          // a member
//         field("text", &X::text, &X::set_text);            // a property
//     }
// The same in short, where there are only members: FIELDS(X, path, name), or FIELDS_AFTER(Base, X, path, name).
#define FIELDS(Class, ...) \
    template <class F> static void Fields([[maybe_unused]] F& field) { FIELDS_OF(Class, __VA_ARGS__) }
#define FIELDS_AFTER(Base, Class, ...)                \
    template <class F> static void Fields(F& field) { \
        Base::Fields(field);                          \
        FIELDS_OF(Class, __VA_ARGS__)                 \
    }
#define FIELDS_OF(Class, ...)            \
    using Self [[maybe_unused]] = Class; \
    __VA_OPT__(FIELDS_ALL(FIELDS_NEXT(__VA_ARGS__)))
#define FIELDS_NEXT(member, ...)   \
    field(#member, &Self::member); \
    __VA_OPT__(FIELDS_AGAIN FIELDS_NOTHING(__VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_NEXT
#define FIELDS_NOTHING ()
#define FIELDS_ALL(...) FIELDS_64(FIELDS_64(__VA_ARGS__))    // each scan expands one more
#define FIELDS_64(...) FIELDS_16(FIELDS_16(FIELDS_16(FIELDS_16(__VA_ARGS__))))
#define FIELDS_16(...) FIELDS_4(FIELDS_4(FIELDS_4(FIELDS_4(__VA_ARGS__))))
#define FIELDS_4(...) FIELDS_1(FIELDS_1(FIELDS_1(FIELDS_1(__VA_ARGS__))))
#define FIELDS_1(...) __VA_ARGS__

namespace detail {
    struct AnyField {
        template <class... Access> void operator()(std::string_view, Access...) {}
    };
    template <class T> struct IsVector : std::false_type {};
    template <class T> struct IsVector<std::vector<T>> : std::true_type {};

    template <class T, class Each> struct FieldVisitor {
        T& record;
        Each& each;
        template <class M> void operator()(std::string_view name, M member) { each(name, record.*member); }
        template <class Get, class Set> void operator()(std::string_view name, Get get, Set set) {
            auto value = (record.*get)();
            if (each(name, value)) (record.*set)(std::move(value));
        }
    };
}
template <class T>
concept HasFields = requires(detail::AnyField& field) {
    T::Fields(field);
};

// Calls each(name, value) for each field of a record. It returns whether it has changed the value; a property is set
// only then.
template <class T, class Each> void ForFields(T& record, Each&& each) {
    detail::FieldVisitor<T, std::remove_reference_t<Each>> visitor{record, each};
    T::Fields(visitor);
}

// Fills a record from a map; fields that the map lacks stay as they are. False when a value doesn't fit its field.
// Numbers convert, enums go by name, vectors are lists, rotations Euler angles, colours "#RRGGBBAA" or lists; others
// have a bool ReadFrom(const Value&) of their own. Types that aren't known here are read by `other`:
//     bool other(const Value& from, X& to)
template <class T, class Other> bool ReadFields(T& record, const Value& from, Other& other);

template <class T, class Other> bool ReadValue(const Value& from, T& to, Other& other) {
    auto readNumbers = [&](auto*... parts) {
        size_t at = 0;
        ((at < from.size() ? void(*parts = from[at].ToFloat()) : void(), ++at), ...);
        return from.IsList();
    };
    if constexpr (std::is_same_v<T, Value>) to = from;
    else if constexpr (std::is_same_v<T, bool>) to = from.ToBool();
    else if constexpr (std::is_integral_v<T>)
        to = T(std::clamp<int64_t>(from.ToLong(), std::numeric_limits<T>::min(),
                                   int64_t(std::numeric_limits<T>::max() & INT64_MAX)));
    else if constexpr (std::is_floating_point_v<T>) to = T(from.ToDouble());
    else if constexpr (std::is_same_v<T, std::string>) to = from.ToText();
    else if constexpr (std::is_enum_v<T>) {
        auto named = ParseEnum<T>(from.text());
        if (!named && !from.IsNumber()) return false;
        to = named ? *named : T(from.ToInt());
    } else if constexpr (std::is_same_v<T, Vector2>) return readNumbers(&to.x, &to.y);
    else if constexpr (std::is_same_v<T, Vector3>) return readNumbers(&to.x, &to.y, &to.z);
    else if constexpr (std::is_same_v<T, Vector4>) return readNumbers(&to.x, &to.y, &to.z, &to.w);
    else if constexpr (std::is_same_v<T, Rect>) return readNumbers(&to.x, &to.y, &to.width, &to.height);
    else if constexpr (std::is_same_v<T, Color>)
        return from.IsText() ? ParseColor(from.text(), to) : readNumbers(&to.r, &to.g, &to.b, &to.a);
    else if constexpr (std::is_same_v<T, Quaternion>) {
        Vector3 degrees;
        if (!readNumbers(&degrees.x, &degrees.y, &degrees.z)) return false;
        to = FromEuler(degrees);
    } else if constexpr (detail::IsVector<T>::value) {
        to.clear();
        for (auto& item : from.list()) {
            typename T::value_type one{};
            if (!ReadValue(item, one, other)) return false;
            to.push_back(std::move(one));
        }
        return from.IsList();
    } else if constexpr (requires { bool(to.ReadFrom(from)); }) return to.ReadFrom(from);
    else if constexpr (HasFields<T>) return ReadFields(to, from, other);
    else return other(from, to);
    return true;
}

namespace detail {
    template <class Other> struct FieldReader {    // all records share its code
        const Value& from;
        Other& other;
        bool isGood;
        template <class M> bool operator()(std::string_view name, M& value) {
            const Value* source = from.map().Find(name);
            if (!source) return false;
            bool isRead = ReadValue(*source, value, other);
            isGood = isGood && isRead;
            return isRead;
        }
    };
}

template <class T, class Other> bool ReadFields(T& record, const Value& from, Other& other) {
    detail::FieldReader<Other> reader{from, other, from.IsMap()};
    ForFields(record, reader);
    return reader.isGood;
}
template <class T> bool ReadFields(T& record, const Value& from) {
    auto none = [](const Value&, auto&) { return false; };
    return ReadFields(record, from, none);
}

}
