#include "base/Text.h"

#include <cxxabi.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>

#include "base/Numbers.h"

namespace Orvane {

namespace {
    char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
    char Upper(char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; }

    // Reads one character and moves on; a damaged sequence gives U+FFFD and moves by one byte.
    char32_t Next(std::string_view text, size_t& at) {
        auto byte = [&](size_t i) { return i < text.size() ? uint8_t(text[i]) : uint8_t(0); };
        uint8_t first = byte(at);
        size_t length = first < 0x80   ? 1
                        : first < 0xC2 ? 0
                        : first < 0xE0 ? 2
                        : first < 0xF0 ? 3
                        : first < 0xF5 ? 4
                                       : 0;
        char32_t c = length == 1 ? first : first & (0x7F >> length);
        for (size_t i = 1; i < length; ++i) {
            if ((byte(at + i) & 0xC0) != 0x80) return ++at, U'\uFFFD';
            c = (c << 6) | (byte(at + i) & 0x3F);
        }
        bool isGood = length && c <= 0x10FFFF && !(c >= 0xD800 && c < 0xE000) && !(length == 3 && c < 0x800) &&
                      !(length == 4 && c < 0x10000);
        if (!isGood) return ++at, U'\uFFFD';
        at += length;
        return c;
    }

    std::string Grouped(std::string digits) {
        size_t end = std::min(digits.find('.'), digits.size());
        size_t begin = digits[0] == '-';
        for (size_t i = end; i > begin + 3;) digits.insert(i -= 3, ",");
        return digits;
    }

    std::string Fixed(double value, int decimals) {
        if (!std::isfinite(value)) return NumberText(value);
        std::array<char, 400> buffer;
        auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value, std::chars_format::fixed,
                                 std::min(decimals, 60))
                       .ptr;
        std::string text(buffer.data(), end);
        if (text[0] == '-' && text.find_first_not_of("-0.") == text.npos) text.erase(0, 1);
        return text;
    }

    std::string Formatted(const Value& value, std::string_view format) {
        if (format.empty() || !value.IsNumber()) return value.ToText();
        int digits = ParseNumber<int>(format.substr(1)).value_or(-1);
        bool isWhole = value.type() == Value::INT || value.type() == Value::LONG;
        switch (Upper(format[0])) {
            case 'F': return Fixed(value.ToDouble(), digits < 0 ? 2 : digits);
            case 'N': return Grouped(Fixed(value.ToDouble(), digits < 0 ? 2 : digits));
            case 'D':
            case 'X': {
                if (!isWhole) return value.ToText();
                uint64_t bits = value.type() == Value::INT ? uint32_t(value.ToInt()) : uint64_t(value.ToLong());
                bool isHex = Upper(format[0]) == 'X', isNegative = !isHex && value.ToLong() < 0;
                if (isNegative) bits = 0 - uint64_t(value.ToLong());
                std::array<char, 32> buffer;
                std::string text(
                    buffer.data(),
                    std::to_chars(buffer.data(), buffer.data() + buffer.size(), bits, isHex ? 16 : 10).ptr);
                if (format[0] == 'X') text = ToUpper(text);
                size_t width = size_t(std::clamp(digits, 0, 99));
                if (text.size() < width) text.insert(0, width - text.size(), '0');
                return isNegative ? "-" + text : text;
            }
            default: return value.ToText();
        }
    }

    constexpr char ALPHABET[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::vector<std::string> Split(std::string_view text, std::string_view separator, bool dropEmpty) {
    std::vector<std::string> parts;
    for (size_t at = 0; at <= text.size();) {
        size_t end = separator.empty() ? text.npos : text.find(separator, at);
        auto part = text.substr(at, end == text.npos ? end : end - at);
        if (!dropEmpty || !part.empty()) parts.emplace_back(part);
        if (end == text.npos) break;
        at = end + separator.size();
    }
    return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i) (i ? text.append(separator) : text).append(parts[i]);
    return text;
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to) {
    std::string result;
    for (size_t at = 0;;) {
        size_t next = from.empty() ? text.npos : text.find(from, at);
        result.append(text.substr(at, next == text.npos ? next : next - at));
        if (next == text.npos) return result;
        result.append(to);
        at = next + from.size();
    }
}

std::string_view Trim(std::string_view text, std::string_view characters) {
    size_t begin = text.find_first_not_of(characters);
    if (begin == text.npos) return {};
    return text.substr(begin, text.find_last_not_of(characters) - begin + 1);
}

std::string ToLower(std::string_view text) {
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), Lower);
    return result;
}

std::string ToUpper(std::string_view text) {
    std::string result(text);
    std::transform(result.begin(), result.end(), result.begin(), Upper);
    return result;
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

size_t CountChars(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) Next(text, at);
    return count;
}

std::string_view FirstChars(std::string_view text, size_t count) {
    size_t at = 0;
    while (count-- > 0 && at < text.size()) Next(text, at);
    return text.substr(0, at);
}

std::u32string ToChars(std::string_view text) {
    std::u32string chars;
    for (size_t at = 0; at < text.size();) chars.push_back(Next(text, at));
    return chars;
}

void AppendChar(std::string& text, char32_t c) {
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = U'\uFFFD';
    if (c < 0x80) text += char(c);
    else if (c < 0x800) (text += char(0xC0 | c >> 6)) += char(0x80 | (c & 0x3F));
    else if (c < 0x10000) ((text += char(0xE0 | c >> 12)) += char(0x80 | (c >> 6 & 0x3F))) += char(0x80 | (c & 0x3F));
    else
        (((text += char(0xF0 | c >> 18)) += char(0x80 | (c >> 12 & 0x3F))) += char(0x80 | (c >> 6 & 0x3F))) +=
            char(0x80 | (c & 0x3F));
}

std::string FromChars(std::u32string_view chars) {
    std::string text;
    for (char32_t c : chars) AppendChar(text, c);
    return text;
}

std::string NumberText(double value) {
    if (value != value) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    std::array<char, 32> buffer;
    return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr};
}

std::string NumberText(float value) {
    if (!std::isfinite(value)) return NumberText(double(value));
    std::array<char, 32> buffer;
    return {buffer.data(), std::to_chars(buffer.data(), buffer.data() + buffer.size(), value).ptr};
}

std::string FormatList(std::string_view pattern, const ValueList& args) {
    std::string text;
    for (size_t i = 0; i < pattern.size(); ++i) {
        char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        size_t end = c == '{' ? pattern.find('}', i) : pattern.npos;
        if (end == pattern.npos) {
            text += c;
            continue;
        }
        auto inner = pattern.substr(i + 1, end - i - 1);
        auto format = inner.find(':') == inner.npos ? std::string_view() : inner.substr(inner.find(':') + 1);
        auto place = inner.substr(0, inner.find(':'));
        auto index = ParseNumber<uint32_t>(place.substr(0, place.find(',')));
        if (!index || *index >= args.size()) {
            text += c;
            continue;
        }
        std::string part = Formatted(args[*index], format);
        int width = place.find(',') == place.npos ? 0 : ParseNumber<int>(place.substr(place.find(',') + 1)).value_or(0);
        size_t missing = size_t(std::abs(std::clamp(width, -999, 999)));
        missing = missing > CountChars(part) ? missing - CountChars(part) : 0;
        part.insert(width < 0 ? part.size() : 0, missing, ' ');
        text += part;
        i = end;
    }
    return text;
}

std::string FullNameOf(const std::type_info& type) {
    char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr);
    std::string full = Replace(name ? name : type.name(), "::", ".");
    free(name);
    return full;
}

std::string ToHex(const void* data, size_t size, bool upper) {
    const char* digits = upper ? "0123456789ABCDEF" : "0123456789abcdef";
    std::string text;
    text.reserve(size * 2);
    for (size_t i = 0; i < size; ++i) {
        uint8_t byte = static_cast<const uint8_t*>(data)[i];
        (text += digits[byte >> 4]) += digits[byte & 15];
    }
    return text;
}

std::string ToBase64(std::string_view data) {
    std::string text;
    text.reserve((data.size() + 2) / 3 * 4);
    for (size_t i = 0; i < data.size(); i += 3) {
        size_t rest = std::min<size_t>(3, data.size() - i);
        uint32_t bits = 0;
        for (size_t k = 0; k < 3; ++k) bits = bits << 8 | (k < rest ? uint8_t(data[i + k]) : 0);
        for (size_t k = 0; k < 4; ++k) text += k <= rest ? ALPHABET[bits >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    std::string data;
    if (!FromBase64(text, data)) return std::nullopt;
    return data;
}

bool FromBase64(std::string_view text, std::string& data) {
    enum : uint8_t { BLANK = 0x40, PADDING, WRONG };
    static constexpr auto VALUES = [] {
        std::array<uint8_t, 256> values;
        values.fill(WRONG);
        for (uint8_t i = 0; i < 64; ++i) values[uint8_t(ALPHABET[i])] = i;
        for (char c : {' ', '\r', '\n', '\t'}) values[uint8_t(c)] = BLANK;
        values['='] = PADDING;
        return values;
    }();
    data.resize(text.size() / 4 * 3 + 3);
    char* out = data.data();
    uint32_t bits = 0, count = 0, padding = 0;
    for (char c : text) {
        uint8_t value = VALUES[uint8_t(c)];
        if (value == BLANK) continue;
        if (value == WRONG || (value < BLANK && padding)) return false;
        padding += value == PADDING;
        bits = bits << 6 | (value & 63 & -(value < BLANK));
        if (++count % 4) continue;
        for (int shift = 16; shift >= 0; shift -= 8) *out++ = char(bits >> shift);
    }
    if (count % 4 || padding > 2) return false;
    data.resize(size_t(out - data.data()) - padding);
    return true;
}

}
