#pragma once
#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Orvane {

// Text keys are found by any kind of text, without making a string first.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

// A map that keeps the order of insertion; replacing a value keeps its place. It may change while it is walked by
// index:
//     for (size_t i = 0; i < map.size(); ++i) Use(map.At(i).first, map.At(i).second);
// Small maps are searched in order; larger ones through an index.
template <class K, class V> class OrderedMap {
public:
    using Entry = std::pair<K, V>;
    using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<Entry> entries) {
        for (auto& e : entries) (*this)[e.first] = e.second;
    }

    size_t size() const { return mEntries.size(); }
    bool empty() const { return mEntries.empty(); }
    void clear() {
        mEntries.clear();
        mIndex.clear();
    }
    void reserve(size_t count) { mEntries.reserve(count); }

    Entry& At(size_t i) { return mEntries[i]; }
    const Entry& At(size_t i) const { return mEntries[i]; }
    auto begin() { return mEntries.begin(); }
    auto end() { return mEntries.end(); }
    auto begin() const { return mEntries.begin(); }
    auto end() const { return mEntries.end(); }

    V* Find(Key key) {
        size_t i = IndexOf(key);
        return i == NONE ? nullptr : &mEntries[i].second;
    }
    const V* Find(Key key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Has(Key key) const { return IndexOf(key) != NONE; }
    V& operator[](Key key) {
        if (V* known = Find(key)) return *known;
        mEntries.emplace_back(K(key), V());
        if (!mIndex.empty() || mEntries.size() > SMALL) AddToIndex();
        return mEntries.back().second;
    }
    void Set(Key key, V value) { (*this)[key] = std::move(value); }
    bool Remove(Key key) {
        size_t i = IndexOf(key);
        if (i == NONE) return false;
        mEntries.erase(mEntries.begin() + std::ptrdiff_t(i));
        mIndex.clear();
        if (mEntries.size() > SMALL) AddToIndex();
        return true;
    }
    bool operator==(const OrderedMap& other) const { return mEntries == other.mEntries; }

private:
    static constexpr size_t NONE = size_t(-1);
    static constexpr size_t SMALL = 16;
    using Hash = std::conditional_t<std::is_same_v<K, std::string>, TextHash, std::hash<K>>;

    size_t IndexOf(Key key) const {
        if (!mIndex.empty()) {
            auto found = mIndex.find(key);
            return found == mIndex.end() ? NONE : found->second;
        }
        for (size_t i = 0; i < mEntries.size(); ++i)
            if (mEntries[i].first == key) return i;
        return NONE;
    }
    void AddToIndex() {
        for (size_t i = mIndex.size(); i < mEntries.size(); ++i) mIndex.emplace(mEntries[i].first, i);
    }

    std::vector<Entry> mEntries;
    std::unordered_map<K, size_t, Hash, std::equal_to<>> mIndex;    // empty while the map is small
};

}
