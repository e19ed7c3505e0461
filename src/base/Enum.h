#pragma once
#include <array>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Orvane {

namespace detail {
    template <class E, int I> constexpr std::string_view EnumNameAt() {
        constexpr auto nameOf = []<E Value>() -> std::string_view { return __PRETTY_FUNCTION__; };
        std::string_view text = nameOf.template operator()<__builtin_bit_cast(E, std::underlying_type_t<E>(I))>();
        text = text.substr(text.rfind("Value = ") + 8);    // "Orvane::Kind::Name]", or "(Orvane::Kind)7]" for none
        text = text.substr(text.rfind(':') + 1);
        return text.find(')') != text.npos ? "" : text.substr(0, text.size() - 1);
    }
    template <class E, int... I> constexpr auto EnumNames(std::integer_sequence<int, I...>) {
        return std::array<std::string_view, sizeof...(I)>{EnumNameAt<E, I>()...};
    }
}

// How many values of an enum are looked at, from 0 on. One that has higher ones says so where it is declared:
//     template <> inline constexpr int ENUM_RANGE<KeyCode> = 512;
template <class E> inline constexpr int ENUM_RANGE = 64;

// The names of an enum's values, as they are declared; "" where there is none.
template <class E>
inline constexpr auto ENUM_NAMES = detail::EnumNames<E>(std::make_integer_sequence<int, ENUM_RANGE<E>>());

template <class E> constexpr std::string_view NameOf(E value) {
    return size_t(value) < ENUM_NAMES<E>.size() ? ENUM_NAMES<E>[size_t(value)] : "";
}
template <class E> std::optional<E> ParseEnum(std::string_view name) {
    for (size_t i = 0; i < ENUM_NAMES<E>.size(); ++i)
        if (!name.empty() && ENUM_NAMES<E>[i] == name) return E(i);
    return std::nullopt;
}

}
