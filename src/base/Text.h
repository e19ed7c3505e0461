#pragma once
#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// Texts are UTF-8. Letter case is that of ASCII.
std::vector<std::string> Split(std::string_view text, std::string_view separator, bool dropEmpty = false);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
std::string_view Trim(std::string_view text, std::string_view characters = " \t\r\n\f\v");
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoreCase(std::string_view a, std::string_view b);
inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Characters are code points; damaged bytes count as one character each.
size_t CountChars(std::string_view text);
std::string_view FirstChars(std::string_view text, size_t count);
std::u32string ToChars(std::string_view text);
std::string FromChars(std::u32string_view chars);
void AppendChar(std::string& text, char32_t character);

// The whole text must be a decimal number within the range of the type; blanks around it and one "+" are allowed.
template <class Number> std::optional<Number> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (!text.empty() && text[0] == '+' && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    Number value{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

std::string NumberText(double value);    // the shortest text that reads back as the same number
std::string NumberText(float value);

// Fills "{0}", "{1:F2}" (decimals), "{0:D3}" (digits), "{0:X2}" (hexadecimal), "{0:N0}" (grouped by thousands) and
// "{0,8}" (width). "{{" is a brace. What has no argument stays as it stands, so a downloaded text can do no harm.
std::string FormatList(std::string_view pattern, const ValueList& args);
template <class... Args> std::string Format(std::string_view pattern, const Args&... args) {
    return FormatList(
        pattern, ValueList{[](const auto& arg) -> Value {
            using T = std::decay_t<decltype(arg)>;
            if constexpr (std::is_integral_v<T> && !std::is_same_v<T, bool> && !std::is_same_v<T, int32_t>)
                return int64_t(arg);
            else return Value(arg);
        }(args)...});
}

std::string FullNameOf(const std::type_info& type);    // of a class, as "Orvane.EventDispatcher"

std::string ToHex(const void* data, size_t size, bool upper = false);
std::string ToBase64(std::string_view data);
std::optional<std::string> FromBase64(std::string_view text);    // blanks and line breaks are passed over
bool FromBase64(std::string_view text, std::string& data);       // the same; `data` keeps its memory

}
