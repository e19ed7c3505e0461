#pragma once
#include <bit>
#include <cstdint>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

#include "resources/AssetBundleData.h"

namespace Orvane {

// Bundle records by one of their keys, in the order of insertion until one is removed: the last one then takes its
// place. A release has tens of thousands of them. They lie side by side in memory, so that they are read several times
// as fast as from an OrderedMap. A text as key has to lie in the record itself.
template <class K, class Record = BundleRecord> class RecordMap {
public:
    using Entry = std::pair<K, Record>;

    RecordMap() { clear(); }

    size_t size() const { return mEntries.size(); }
    bool empty() const { return mEntries.empty(); }
    const Entry& At(size_t i) const { return mEntries[i]; }
    auto begin() const { return mEntries.begin(); }
    auto end() const { return mEntries.end(); }
    void clear() {
        mEntries.clear();
        mPlaces.assign(4, {});
    }
    void reserve(size_t count) {
        mEntries.reserve(count);
        if (count * 2 > mPlaces.size()) Spread(std::bit_ceil(count * 2));
    }

    const Record* Find(const K& key) const {
        uint32_t entry = mPlaces[PlaceOf(key, HashOf(key))].entry;
        return entry ? &mEntries[entry - 1].second : nullptr;
    }
    bool Has(const K& key) const { return Find(key) != nullptr; }
    // False: there is one with that key, which stays.
    bool Add(const K& key, Record record) { return !Put(key, record, HashOf(key)); }
    // In place of the one with that key. The hash can be made earlier, while the key's text is in the cache.
    void Set(const K& key, Record record) { Set(key, std::move(record), HashOf(key)); }
    void Set(const K& key, Record record, uint32_t hash) {
        if (Entry* entry = Put(key, record, hash)) *entry = {key, std::move(record)};
    }
    // Also spreads similar numbers.
    static uint32_t HashOf(const K& key) { return uint32_t(uint64_t(std::hash<K>()(key)) * 0x9E3779B97F4A7C15u >> 32); }
    void Remove(const K& key) {
        size_t gap = PlaceOf(key, HashOf(key));
        if (!mPlaces[gap].entry) return;
        const K last = mEntries.back().first;
        const uint32_t entry = std::exchange(mPlaces[PlaceOf(last, HashOf(last))].entry, mPlaces[gap].entry);
        if (entry != mPlaces[gap].entry) mEntries[mPlaces[gap].entry - 1] = std::move(mEntries.back());
        mEntries.pop_back();
        // Entries behind the gap that belong into it move there.
        for (size_t at = Next(gap); mPlaces[at].entry; at = Next(at)) {
            size_t way = at - FirstPlace(mPlaces[at].hash), wayFromGap = at - gap;
            if ((way & (mPlaces.size() - 1)) < (wayFromGap & (mPlaces.size() - 1))) continue;
            mPlaces[gap] = mPlaces[at];
            gap = at;
        }
        mPlaces[gap] = {};
    }

private:
    struct Place {
        uint32_t entry = 0;    // counted from 1; 0: free
        uint32_t hash = 0;
    };

    size_t FirstPlace(uint32_t hash) const { return uint64_t(hash) * mPlaces.size() >> 32; }
    size_t Next(size_t place) const { return (place + 1) & (mPlaces.size() - 1); }
    size_t PlaceOf(const K& key, uint32_t hash) const {    // that of the key, or the free one where it belongs
        size_t at = FirstPlace(hash);
        while (mPlaces[at].entry && (mPlaces[at].hash != hash || mEntries[mPlaces[at].entry - 1].first != key))
            at = Next(at);
        return at;
    }
    // The one that has the key already; null: `record` was moved in.
    Entry* Put(const K& key, Record& record, uint32_t hash) {
        Place& place = mPlaces[PlaceOf(key, hash)];
        if (place.entry) return &mEntries[place.entry - 1];
        mEntries.emplace_back(key, std::move(record));
        place = {uint32_t(mEntries.size()), hash};
        if (mEntries.size() * 2 > mPlaces.size()) Spread(mPlaces.size() * 2);
        return nullptr;
    }
    void Spread(size_t count) {
        std::vector<Place> before(count);
        before.swap(mPlaces);
        for (const Place& place : before) {
            if (!place.entry) continue;
            size_t at = FirstPlace(place.hash);
            while (mPlaces[at].entry) at = Next(at);
            mPlaces[at] = place;
        }
    }

    std::vector<Entry> mEntries;
    std::vector<Place> mPlaces;    // a power of two; at least half are free
};

}
