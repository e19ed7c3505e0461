/*
 * Checks that a pool reuses objects, last returned first, and keeps its counts right. Weak
 * references to an object must end when it is released, although the object itself lives on. Lists
 * come back emptied.
 */
#include <gtest/gtest.h>

#include "core/ListPool.h"

using namespace Orvane;

TEST(ObjectPool, HandsOutTheLastOneGivenBack) {
    struct Skin : Living {
        int id = 0;
    };
    ObjectPool<Skin> pool([](Skin& skin) { ++skin.id; });
    auto a = pool.Get(), b = pool.Get();
    Ref<Skin> watched = a.get();
    pool.Release(a);
    pool.Release(b);
    EXPECT_FALSE(watched);    // its life ended with its use
    EXPECT_EQ(pool.countAll(), 2);
    EXPECT_EQ(pool.countActive(), 0);
    EXPECT_EQ(pool.Get(), b);
    EXPECT_EQ(pool.Get(), a);
    // The function given to the pool runs at each Get, and this one was fetched twice.
    EXPECT_EQ(a->id, 2);
    EXPECT_EQ(pool.countInactive(), 0);
}

TEST(ObjectPool, RefusesWhatItWasJustGiven) {
    Log::isOnConsole = false;
    std::string logged;
    Log::Subscribe([&](std::string text, std::string, LogKind) { logged = text; });
    auto list = ListPool<int>::Get();
    *list = {3, 4, 5};
    ListPool<int>::Release(list);
    EXPECT_EQ(logged, "");
    ListPool<int>::Release(list);
    EXPECT_EQ(logged, "Internal error. Trying to destroy object that is already released to pool.");
    auto again = ListPool<int>::Get();
    EXPECT_EQ(again, list);
    EXPECT_TRUE(again->empty());
    // Had the second release been accepted, the same list would be handed to two users.
    EXPECT_NE(ListPool<int>::Get(), list);
}
