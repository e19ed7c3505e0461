#pragma once
#include <cstdint>
#include <cstring>
#include <string_view>
#include <type_traits>

namespace Orvane {

// The name of an entry in an SpObject. Tables don't copy names: a name in the code stays by itself, others are kept for
// ever once a table holds them. They come from code, schemas and positions, so they are few.
class SpKey {
public:
    SpKey() = default;
    template <size_t N> consteval SpKey(const char (&text)[N]) : SpKey({text, N - 1}, true) {}
    template <class T> requires (std::is_convertible_v<const T&, std::string_view> && !std::is_array_v<T>)
    SpKey(const T& text) : SpKey(std::string_view(text), false) {}

    static SpKey At(size_t position);        // "0", "1", ...: the names of an array's elements
    SpKey Kept() const { return mMark & 1 ? *this : Keep(); }

    std::string_view text() const { return {mText, size_t(mMark >> 1 & 0x7FFFFFFF)}; }
    operator std::string_view() const { return text(); }
    bool operator==(const SpKey& other) const {
        return (mMark ^ other.mMark) >> 1 == 0 && (mText == other.mText || text() == other.text());
    }

private:
    constexpr SpKey(std::string_view text, bool isKept) : mText(text.data()) {
        uint32_t hash = 2166136261;
        for (char c : text) hash = (hash ^ uint8_t(c)) * 16777619;
        mMark = uint64_t(hash) << 32 | uint64_t(text.size() & 0x7FFFFFFF) << 1 | isKept;
    }
    SpKey Keep() const;

    const char* mText = "";
    uint64_t mMark = 1;                      // hash, size, kept: nearly always tells two names apart at once
};

}
