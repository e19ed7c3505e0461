#include <gtest/gtest.h>

#include "core/BetterList.h"
#include "core/ListExtension.h"

using namespace Orvane;

namespace {
using Text = const char*;
BetterList<Text> Letters(const char* text) {    // '-' is none
    static const Text ALL[] = {"a", "b", "c", "d"};
    BetterList<Text> list;
    for (; *text; ++text) list.Add(*text == '-' ? nullptr : ALL[*text - 'a']);
    return list;
}
std::string Shown(BetterList<Text>& list) {    // with the leftovers
    std::string text;
    for (Text item : list) text += item ? item : "-";
    text += "|";
    for (int32_t i = list.size; i < 5; ++i) text += list[i] ? list[i] : "-";
    return text;
}
}

TEST(BetterList, EditsItsElementsAndWhatTheyLeaveBehind) {
    struct {
        const char* before;
        void (*edit)(BetterList<Text>&);
        const char* after;
    } cases[] = {
        {"abcd", [](auto& l) { l.RemoveAt(1); }, "acd|--"},
        {"abcd", [](auto& l) { l.RemoveAt(1, 2); }, "ad|---"},
        {"abcd", [](auto& l) { l.RemoveAt(1, 10); }, "a|----"},
        {"abcd",
         [](auto& l) {
             l.RemoveAt(4);
             l.RemoveAt(-1);
             l.RemoveAt(1, -1);
             l.Insert(-1, "x");
         },
         "abcd|-"},
        {"abc", [](auto& l) { l.Insert(1, "x"); }, "axbc|-"},
        {"abc", [](auto& l) { l.Insert(7, "x"); }, "abcx|-"},
        {"abca",
         [](auto& l) {
             EXPECT_TRUE(l.Remove(l[0]));
             EXPECT_FALSE(l.Remove("?"));
         },
         "bca|--"},
        {"abca",
         [](auto& l) {
             EXPECT_TRUE(l.SetItemNull(l[0]));
             EXPECT_TRUE(l.Contains(l[3]));
         },
         "-bca|-"},
        {"a-b-", [](auto& l) { l.ClearNullItem(); }, "ab|---"},
        {"abc", [](auto& l) { EXPECT_STREQ(l.Pop(), "c"); }, "ab|---"},
        {"abc",
         [](auto& l) {
             l.Clear();
             EXPECT_EQ(l.Pop(), nullptr);
         },
         "|abc--"},
        {"abc", [](auto& l) { l.ClearAnSetNull(); }, "|-----"},
        {"abc", [](auto& l) { l.Reverse(); }, "cba|--"},
    };
    for (auto& c : cases) {
        auto list = Letters(c.before);
        c.edit(list);
        EXPECT_EQ(Shown(list), c.after) << c.before;
    }
}

TEST(BetterList, GrowsInStepsAndIsCutOnRequest) {
    BetterList<int> list;
    EXPECT_FALSE(list.Contains(0) || list.Remove(0) || list.SetItemNull(0));
    list.PreAllocate(10);
    EXPECT_EQ(list.buffer.size(), 10u);
    for (int i = 0; i < 33; ++i) list.Add(i);
    EXPECT_EQ(list.buffer.size(), 64u);
    EXPECT_EQ(list[32], 32);
    EXPECT_EQ(list.ToArray().size(), 33u);
    list.CleanPreWrite(20);
    EXPECT_EQ(list.buffer.size(), 33u);
    EXPECT_TRUE(list.ToArray().empty());
}

TEST(BetterList, SortsEqualElementsStably) {
    BetterList<std::pair<int, char>> list;
    for (auto item : {std::pair(3, 'a'), {1, 'b'}, {3, 'c'}, {2, 'd'}, {1, 'e'}}) list.Add(item);
    auto byNumber = [](auto& a, auto& b) { return a.first - b.first; };
    EXPECT_TRUE(list.Sort(byNumber));
    EXPECT_FALSE(list.Sort(byNumber));
    std::string order;
    for (auto& [number, letter] : list) order += letter;
    EXPECT_EQ(order, "bedac");
    EXPECT_TRUE(list.Sort([](auto& a, auto& b, int sign) { return (a.first - b.first) * sign; }, -1));
    EXPECT_EQ(list[0].second, 'a');
}

TEST(ListExtension, PopsTheLast) {
    std::vector<int> list{1, 2};
    EXPECT_EQ(ListExtension::Pop(list), 2);
    EXPECT_EQ(ListExtension::Pop(list), 1);
    EXPECT_EQ(ListExtension::Pop(list), 0);
}
