#include "data/AroundGrid.h"

#include <gtest/gtest.h>

#include <random>

#include "data/VectorData.h"

using namespace Orvane;

// Entities are added, removed and moved at random, also far away.
TEST(AroundGrid, FindsWhomAPlainSearchFinds) {
    AroundGrid grid;
    std::vector<std::pair<int64_t, std::unique_ptr<PosData>>> all;    // in the order in which they were added
    std::mt19937 dice(7);
    auto roll = [&](int sides) { return int(dice() % unsigned(sides)); };
    auto place = [&](int size) { return Vector3(roll(size) - size / 2, roll(5), roll(size) - size / 2); };
    int64_t id = 0;
    size_t found = 0;
    for (int turn = 0; turn < 3000; ++turn) {
        if (roll(3) == 0 || all.empty()) {
            all.emplace_back(++id, std::make_unique<PosData>()).second->SetPos(place(1000));
            grid.Add(id, *all.back().second);
        } else if (size_t i = size_t(roll(int(all.size()))); roll(3) == 0) {
            if (roll(2)) grid.Remove(*all[i].second);    // otherwise its destructor removes it
            all.erase(all.begin() + int64_t(i));
        } else {
            all[i].second->SetPos(place(roll(2) ? 60 : 1000));
        }
        Vector3 center = place(100);
        float radius = std::array{15.0f, 40.0f, 1000.0f, 1e30f}[size_t(roll(4))];
        std::vector<int64_t> near, expected;
        grid.ForAround(center, radius, [&](int64_t one, PosData&, float) { near.push_back(one); });
        for (auto& [one, pos] : all)
            if (Distance(center, pos->GetPos()) <= radius) expected.push_back(one);
        ASSERT_EQ(near, expected) << "turn " << turn;
        found += near.size();
    }
    EXPECT_GT(found, 3000u);
}
