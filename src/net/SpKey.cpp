#include "net/SpKey.h"

#include <array>
#include <mutex>
#include <string>
#include <unordered_set>

#include "base/OrderedMap.h"

namespace Orvane {

bool SpKey::HasText(const char* text) const {
    size_t last = size() - 8;
    if (last > 8) return std::memcmp(mText, text, size()) == 0;
    return std::memcmp(mText, text, 8) == 0 && std::memcmp(mText + last, text + last, 8) == 0;
}

SpKey SpKey::Keep() const {
    static auto& lock = *new std::mutex;
    static auto& names = *new std::unordered_set<std::string, TextHash, std::equal_to<>>;
    std::lock_guard guard(lock);
    auto known = names.find(text());
    if (known == names.end()) known = names.emplace(text()).first;
    SpKey kept = *this;
    kept.mText = known->data();
    kept.mMark |= KEPT;
    return kept;
}

struct SpKey::Positions {
    static constexpr size_t COUNT = 1000;
    static constexpr auto TEXTS = [] {
        std::array<std::array<char, 3>, COUNT> texts{};
        for (size_t i = 0; i < COUNT; ++i) {
            size_t length = i < 10 ? 1 : i < 100 ? 2 : 3;
            for (size_t k = length, rest = i; k-- > 0; rest /= 10) texts[i][k] = char('0' + rest % 10);
        }
        return texts;
    }();
    static constexpr auto MakeKeys() {
        std::array<SpKey, COUNT> keys;
        for (size_t i = 0; i < COUNT; ++i) keys[i] = SpKey({TEXTS[i].data(), i < 10 ? 1u : i < 100 ? 2u : 3u}, true);
        return keys;
    }
};

SpKey SpKey::At(size_t position) {
    static constexpr auto KEYS = Positions::MakeKeys();
    return position < KEYS.size() ? KEYS[position] : SpKey(std::to_string(position)).Kept();
}

}
