#pragma once
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace Orvane {

// The name of an entry in an SpObject. Tables don't copy names: literals are used in place, other names
// are stored once and never freed. There are few, since they come from code, schemas and positions.
class SpKey {
public:
    constexpr SpKey() = default;
    template <size_t N> consteval SpKey(const char (&text)[N]) : SpKey({text, N - 1}, true) {}
    template <class T>
    requires(std::is_convertible_v<const T&, std::string_view> && !std::is_array_v<T>) SpKey(const T& text)
        : SpKey(std::string_view(text), false) {}

    static constexpr SpKey Invalid() {    // differs from every name
        SpKey key;
        key.mMark = uint64_t(1) << 62;
        return key;
    }
    static SpKey At(size_t position);    // "0", "1", ...: the names of an array's elements
    SpKey Kept() const { return mMark & KEPT ? *this : Keep(); }

    std::string_view text() const { return {mText, size()}; }
    operator std::string_view() const { return text(); }
    bool operator==(SpKey other) const {
        return (mMark ^ other.mMark) << 1 == 0 && (!IsLong() || mText == other.mText || HasText(other.mText));
    }

    size_t Hash() const { return (mMark << 1) * 0x9E3779B97F4A7C15 >> 58; }    // below 64

private:
    struct Positions;
    static constexpr uint64_t KEPT = uint64_t(1) << 63, LONG = uint64_t(8) << 56;

    constexpr SpKey(std::string_view text, bool isKept) : mText(text.data()), mMark(isKept ? KEPT : 0) {
        if (text.size() < 8) {
            for (size_t i = 0; i < text.size(); ++i) mMark |= uint64_t(uint8_t(text[i])) << 8 * i;
            mMark |= uint64_t(text.size()) << 56;
            return;
        }
        uint32_t hash = 2166136261;
        for (char c : text) hash = (hash ^ uint8_t(c)) * 16777619;
        mMark |= LONG | uint64_t(text.size() & 0xFFFFFF) << 32 | hash;
    }
    bool IsLong() const { return mMark & LONG; }
    size_t size() const { return IsLong() ? mMark >> 32 & 0xFFFFFF : mMark >> 56 & 7; }
    bool HasText(const char* text) const {    // of the same length
        size_t last = size() - 8;
        if (last > 8) return std::memcmp(mText, text, size()) == 0;
        return std::memcmp(mText, text, 8) == 0 && std::memcmp(mText + last, text + last, 8) == 0;
    }
    SpKey Keep() const;

    const char* mText = "";
    uint64_t mMark = KEPT;    // a text of up to 7 bytes itself, of longer ones the length and a hash
};

}
