/*
 * Drives a keyed priority queue through its public calls and compares what comes out, in which
 * order, and what listeners hear. The lowest priority number leaves first. A missing key or an
 * empty queue answers with 0 for int values, which is why the values stored here differ from 0.
 */
#include <set>

#include <gmock/gmock.h>

#include "core/KeyPriorityQueue.h"

using namespace Orvane;

TEST(KeyPriorityQueue, StaysInOrderWhileKeysAreRemoved) {
    KeyPriorityQueue<int, int, int> queue;    // the value is the priority
    std::multiset<int> expected;
    uint32_t random = 1;
    for (int key = 1; key <= 300; ++key) {
        random = random * 1664525 + 1013904223;
        int priority = int(random >> 24) + 1;
        queue.Enqueue(key, priority, priority);
        expected.insert(priority);
        // An even key takes out the key at half of it: 300 removes 150, so keys 151 to 300 remain
        // for the drain below.
        if (key % 2 == 0) expected.erase(expected.find(queue.Remove(key / 2)));
    }
    EXPECT_EQ(queue.Remove(1000), 0);
    for (int priority : expected) ASSERT_EQ(queue.Dequeue(), priority);
    EXPECT_EQ(queue.Dequeue(), 0);
    EXPECT_EQ(queue.Peek(), 0);
}

TEST(KeyPriorityQueue, FindsAndListsInTheOrderOfTheHeap) {
    KeyPriorityQueue<char, int, int> queue;
    queue.Enqueue('a', 30, 3);
    queue.Enqueue('b', 20, 2);
    queue.Enqueue('c', 10, 1);
    // 'c' rises from the third place by swapping with 'b' at the root; 'a' stays second, so this
    // isn't sorted order.
    EXPECT_THAT(queue.Keys(), testing::ElementsAre('c', 'a', 'b'));
    queue.Enqueue('d', 11, 1);    // a later equal overtakes
    EXPECT_EQ(queue.Peek(), 11);
    EXPECT_EQ(queue.FindByPriority(2, [](int value) { return value >= 20; }), 20);
    // The 30 belongs to 'a', whose priority is 3.
    EXPECT_EQ(queue.FindByPriority(2, [](int value) { return value >= 30; }), 0);
    queue.Clear();
    EXPECT_EQ(queue.Count(), 0);
    queue.Enqueue('e', 5, 5);
    EXPECT_EQ(queue.Peek(), 5);
}

TEST(KeyPriorityQueue, TellsWhenTheHeadChanges) {
    KeyPriorityQueue<char, int, int> queue;
    std::string heard;
    queue.firstElementChanged.Add(
        [&](int old, int now) { heard += std::to_string(old) + ">" + std::to_string(now) + " "; });
    queue.Enqueue('a', 10, 2);
    queue.Enqueue('b', 20, 3);
    queue.Enqueue('c', 30, 1);
    queue.Remove('b');
    // Taking out the head reports 0 as the old value, not the 30 that left.
    queue.Dequeue();
    queue.Remove('a');
    queue.Dequeue();
    EXPECT_EQ(heard, "0>10 10>30 0>10 10>0 ");
}

TEST(KeyPriorityQueue, AListenerMayChangeIt) {
    KeyPriorityQueue<int, std::string, int> queue;
    std::string heard;
    queue.firstElementChanged.Add([&](std::string, std::string) {
        // These rank behind "first", so the head stays and no nested call is heard.
        for (int i = queue.Count(); i < 9; ++i) queue.Enqueue(i, "later", i);
    });
    queue.firstElementChanged.Add([&](std::string, std::string now) { heard += now; });
    queue.Enqueue(0, "first", 0);
    EXPECT_EQ(heard, "first");
}
