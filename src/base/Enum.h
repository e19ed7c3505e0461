#pragma once
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Orvane {

namespace detail {
    // "... Values = <Orvane::Kind::Near, Orvane::Kind::Far, (Orvane::Kind)2>]": the compiler writes a number for a
    // value without a name.
    template <class E, E... Values> constexpr std::string_view EnumText() { return __PRETTY_FUNCTION__; }
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wenum-constexpr-conversion"    // of numbers that no value has
    template <class E, int... I> constexpr std::string_view EnumText(std::integer_sequence<int, I...>) {
        return EnumText<E, __builtin_bit_cast(E, std::underlying_type_t<E>(I))...>();
    }
#pragma clang diagnostic pop
    std::vector<std::string_view> EnumNames(std::string_view text);
}

// How many values of an enum are looked at, from 0 on. One that has higher ones says so where it is declared:
//     template <> inline constexpr int ENUM_RANGE<KeyCode> = 512;
template <class E> inline constexpr int ENUM_RANGE = 64;

// The names of an enum's values, as they are declared; "" where there is none.
template <class E> const std::vector<std::string_view>& EnumNames() {
    static auto& names = *new std::vector<std::string_view>(
        detail::EnumNames(detail::EnumText<E>(std::make_integer_sequence<int, ENUM_RANGE<E>>())));
    return names;
}

template <class E> std::string_view NameOf(E value) {
    return size_t(value) < EnumNames<E>().size() ? EnumNames<E>()[size_t(value)] : "";
}

std::optional<size_t> FindEnumName(const std::vector<std::string_view>& names, std::string_view name);
template <class E> std::optional<E> ParseEnum(std::string_view name) {
    auto found = FindEnumName(EnumNames<E>(), name);
    return found ? std::optional(E(*found)) : std::nullopt;
}

}
