/*
 * Does 20000 random steps on a RecordMap and a std::map side by side and compares size and the
 * touched key after each.
 */
#include "resources/RecordMap.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

using namespace Orvane;

// Few keys, so that they are often in each other's way and the last one is often the one that goes.
TEST(RecordMap, KnowsWhatWasAddedAndNotRemoved) {
    // The fixed seed repeats the same steps on each run.
    std::mt19937 random(7);
    RecordMap<int32_t> map;
    std::map<int32_t, BundleRecord> known;
    for (int step = 0; step < 20000; ++step) {
        int32_t key = int32_t(random() % (step < 10000 ? 20 : 300));
        auto record = std::make_shared<AssetBundleData>(FlxMap());
        switch (random() % 4) {
            case 0: ASSERT_EQ(map.Add(key, record), known.emplace(key, record).second); break;
            case 1:
                map.Set(key, record);
                known[key] = record;
                break;
            // Two of four draws remove, which keeps the map small.
            default: map.Remove(key); known.erase(key);
        }
        ASSERT_EQ(map.size(), known.size());
        const BundleRecord* found = map.Find(key);
        // The contains check keeps known[key] from inserting a missing key.
        ASSERT_EQ(found ? *found : nullptr, known.contains(key) ? known[key] : nullptr);
    }
    ASSERT_FALSE(map.empty());
    // One pass finds entries too many, the other entries lost.
    for (auto& [key, record] : map) EXPECT_EQ(record, known[key]);
    for (auto& [key, record] : known) EXPECT_EQ(*map.Find(key), record);
}
