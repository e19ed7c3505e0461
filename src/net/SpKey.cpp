#include "net/SpKey.h"

#include <mutex>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/OrderedMap.h"

namespace Orvane {

SpKey SpKey::Keep() const {
    static auto& lock = *new std::mutex;
    static auto& names = *new std::unordered_set<std::string, TextHash, std::equal_to<>>;
    std::lock_guard guard(lock);
    auto known = names.find(text());
    if (known == names.end()) known = names.emplace(text()).first;
    SpKey kept = *this;
    kept.mText = known->data();
    kept.mMark |= 1;
    return kept;
}

SpKey SpKey::At(size_t position) {
    static const auto& first = *[] {
        auto* keys = new std::vector<SpKey>;
        for (int i = 0; i < 1024; ++i) keys->push_back(SpKey(std::to_string(i)).Kept());
        return keys;
    }();
    return position < first.size() ? first[position] : SpKey(std::to_string(position)).Kept();
}

}
