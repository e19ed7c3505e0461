/*
 * Exercises a bag of named, typed properties: how raw values are converted, when a change is told,
 * how current values are held to a maximum, and how a temporary variation adds to the base value.
 * Values go in through SetProp, Parse or AddVar and come out through getters that may or may not
 * include the variation. Later tests cover what is done with the changes: they are collected for
 * the scripts, and stale values are requested again on a timer. The type of a property is tied to
 * its name, so the names used here matter.
 */
#include "data/PropData.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/Text.h"
#include "data/SkillConfig.h"
#include "support/World.h"

using namespace Orvane;

TEST(PropData, ReadsValuesByType) {
    World world;
    LogWatch log;
    PropData bag;
    bag.Create();
    // The rows run in order on one bag, so a refused value shows as the number left by an earlier
    // row. An int64 for level fills only the large number and leaves -2 in place, while the text
    // "12" sets them all. A double is ignored by level but accepted by exp, which cuts 2.5 to 2.
    struct {
        const char* name;
        Value value;
        int32_t number;
        float real;
        int64_t large;
        const char* text;
        bool flag;
    } cases[] = {{"level", 7, 7, 7, 0, "", false},
                 {"level", -2.9f, -2, -2.9f, 0, "", false},
                 {"level", int64_t(5), -2, -2.9f, 5, "", false},
                 {"level", "12", 12, 12, 5, "12", false},
                 {"level", "1.5", 1, 1.5f, 5, "1.5", false},
                 {"level", 2.0, 1, 1.5f, 5, "1.5", false},
                 {"exp", 2.5, 0, 0, 2, "", false},
                 {"exp", "9000000000", 0, 0, 9000000000, "", false},
                 {"exp", "x", 0, 0, 9000000000, "", false},
                 {"exp", 1e30, 0, 0, 9000000000, "", false},
                 {"title", 3, 0, 0, 0, "3", false},
                 {"hadeState", true, 0, 0, 0, "", true},
                 {"hadeState", 0, 0, 0, 0, "", true},
                 {"nowhere", 4, 4, 4, 0, "", false}};
    for (auto& c : cases) {
        bag.SetProp(c.name, c.value);
        std::string where = std::string(c.name) + " " + c.value.ToText();
        EXPECT_EQ(bag.GetIntProp(c.name), c.number) << where;
        EXPECT_EQ(bag.GetProp(c.name)->GetFloatValue(), c.real) << where;
        EXPECT_EQ(bag.GetLongProp(c.name), c.large) << where;
        EXPECT_EQ(bag.GetStringProp(c.name), c.text) << where;
        EXPECT_EQ(bag.GetBoolProp(c.name), c.flag) << where;
    }
    // Only four lines are expected: the double that level ignores is passed over silently, and the
    // undefined name is reported once although several getters read it as well.
    EXPECT_EQ(log.text,
              "PropData:exp 's valueType is error,valueType = LONG,mValue = x error = it is no integer\n"
              "PropData:exp 's valueType is error,valueType = LONG,mValue = 1e+30 error = the number is too large\n"
              "PropData:hadeState 's valueType is error,valueType = BOOL,mValue = 0 error = it is no bool\n"
              "prop must define in  prop_type.txt !!  prop = nowhere\n");
    // Neither an empty name nor an empty value creates a property, so callers have to expect null
    // from SetProp.
    EXPECT_EQ(bag.SetProp("", 1), nullptr);
    EXPECT_EQ(bag.SetProp("other", Value()), nullptr);
    EXPECT_EQ(bag.GetIntProp(""), 0);
}

TEST(PropData, EqualValuesAreNoChange) {
    World world;
    PropData bag;
    Ear ear(bag.GetProp("level")), bagEar(&bag);
    // The second 5 is no change, but the int64 is: it fills the large number, which was still 0.
    // That makes two notifications from three calls.
    for (Value value : {Value(5), Value(5), Value(int64_t(5))}) bag.SetProp("level", value);
    EXPECT_EQ(ear.Take(), 2);
    EXPECT_EQ(bagEar.Take(), 2);
    // With alwaysUpdate set, both following calls are told although neither changes anything. Take
    // starts the count afresh, so this 2 does not include the earlier ones.
    bag.GetProp("level")->alwaysUpdate = true;
    bag.SetProp("level", int64_t(5));
    bag.ClearVar("level");
    EXPECT_EQ(ear.Take(), 2);
}

TEST(PropData, CurrentValuesStayBelowTheirMaximum) {
    World world;
    PropData bag;
    bag.Create();
    // Both current values stand before their maximum in the list, so the limit can only be applied
    // once the whole list is read.
    bag.Parse({{"hp", 5000}, {"starsShield", 70}, {"none", Value()}, {"hpMax", 1000}, {"starsShieldMax", 50}});
    EXPECT_EQ(bag.GetLongProp("hp"), 1000);
    EXPECT_EQ(bag.GetLongProp("starsShield"), 50);

    // {maximum, its variation, current}, step, {made, then current, then the variation of the maximum}
    struct {
        // AddVar returns what it really changed: -30 on 20 hp makes -20, and 20.5 on 990 makes 10.
        // The variation raises the limit, so 1050 can be healed to 1070 when 1000 has a variation
        // of 100. A step on hpMax goes into its variation and moves the hp along, from 950 to 1050
        // or down to 0 at the lowest.
        const char* name;
        int64_t max;
        float variation;
        int64_t current;
        float step, made;
        int64_t then;
        float thenVariation;
    } cases[] = {{"hp", 1000, 0, 20, -30, -20, 0, 0},
                 {"hp", 1000, 0, 990, 20.5f, 10, 1000, 0},
                 {"hp", 1000, 100, 1050, 20, 20, 1070, 100},    // hp that a buff has added can be healed
                 {"hp", 1000, 0, 1050, 20, 0, 1050, 0},         // healing never reduces the hp
                 {"hpMax", 1000, 0, 950, 100, 100, 1050, 100},
                 {"hpMax", 1000, 0, 950, -100, -100, 850, -100},
                 {"hpMax", 1000, 0, 1000, -2000, -2000, 0, -2000},
                 {"shieldMax", 1000, 0, 10, 50, 50, 110, 50}};
    for (auto& c : cases) {
        PropData bag;
        bag.Create();
        std::string max = Contains(c.name, "shield") ? "shieldMax" : "hpMax",
                    current = Contains(c.name, "shield") ? "shield" : "hp";
        bag.SetProp(max, c.max);
        bag.GetProp(max)->set_variation(c.variation);
        // Writing to the property itself lets a case start above the maximum, such as 1050 of
        // 1000.
        bag.GetProp(current)->set_value(c.current);
        EXPECT_EQ(bag.AddVar(c.name, c.step), c.made) << c.name << c.step;
        EXPECT_EQ(bag.GetLongProp(current), c.then) << c.name << c.step;
        EXPECT_EQ(bag.GetProp(max)->variation(), c.thenVariation) << c.name << c.step;
    }
    // This is the outer bag again, with hpMax 1000 from Parse. The variation lifts the limit to
    // 1100, so 1030 is kept.
    bag.GetProp("hpMax")->set_variation(100);
    bag.SetProp("hp", int64_t(1030));    // a hit of 20 from 1050
    EXPECT_EQ(bag.GetLongProp("hp"), 1030);
}

TEST(PropData, TotalsHaveTheVariation) {
    World world;
    PropData bag;
    // Totals add the variation to the value, stop at 0 and at INT64_MAX, and drop the fraction for
    // whole numbers: 5 + 1.9 gives 6. Flags and texts ignore the variation. For crit the total is
    // also scaled by 0.0001, so 12000 becomes 1.2.
    struct {
        const char* name;
        Value value;
        float variation;
        Value total;
    } cases[] = {{"crit", 12000, 0, 12000 * 0.0001f},
                 {"speed", 5, 1.5f, 6.5f},
                 {"speed", 5, -9, 0.0f},
                 {"level", 5, 1.9f, 6},
                 {"level", 5, -9, 0},
                 {"exp", int64_t(1) << 40, 10, (int64_t(1) << 40) + 10},
                 {"exp", INT64_MAX, 1e19f, INT64_MAX},
                 {"hadeState", true, 3, true},
                 {"title", "lord", 3, "lord"}};
    for (auto& c : cases) {
        PropBaseData* prop = bag.SetProp(c.name, c.value);
        prop->set_variation(c.variation);
        EXPECT_EQ(prop->totalValue(), c.total) << c.name << " " << prop->totalValue().ToText();
    }
    bag.SetProp("level", 5);
    // Level still has the variation -9 from its last case. A step of 1.2 counts as 2 on a whole
    // number, and NAN adds nothing. Unlike totalValue, GetIntProp with the variation may go below
    // 0.
    EXPECT_EQ(bag.AddVar("level", 1.2f), 2);
    EXPECT_EQ(bag.AddVar("level", NAN), 0);
    EXPECT_EQ(bag.GetIntProp("level", true), -2);    // 5 - 9 + 2
    bag.ClearVar("level");
    EXPECT_EQ(bag.GetIntProp("level", true), 5);
    EXPECT_EQ(bag.GetFloatProp("crit"), 12000);
}

TEST(PropData, TellsTheScriptsWhatChanged) {
    World world;
    // With these settings the hero reports every change, the player only the names listed in
    // playerProps, and the monster none.
    SetTable("config", R"({"entityPropNotify":"playerProps-0-","playerProps":"speed-level"})");
    auto textOf = [](const VxKeyValues& list) {
        std::string text;
        for (auto& pair : list) text += pair->key + "=" + pair->value.ToText() + " ";
        return text;
    };
    PropData& all = *world.AddHero(7)->coreProp;
    // Empties the list of what creating the hero has put in, since each call hands out the changes
    // gathered so far and starts again.
    all.GenAysnList();
    all.SetProp("speed", 3);
    all.SetProp("atk", 8);
    EXPECT_EQ(textOf(all.GenAysnList()), "speed=3 atk=8 id=7 ");
    EXPECT_EQ(textOf(all.GenAysnList()), "");

    PropData& some = *world.AddPlayer(8)->coreProp;
    some.SetProp("atk", 8);
    some.SetProp("level", 3);
    EXPECT_EQ(textOf(some.GenAysnList()), "level=3 id=8 ");
    PropData& none = *world.AddMonster(9)->coreProp;
    EXPECT_EQ(textOf(none.GenAysnList()), "");

    none.SetProp("level", 9);
    EXPECT_FALSE(none.IsNeedAsyn());
    Frame::Run(0.25);
    // A change is not due at once but after a short wait, and asking uses the answer up: the
    // second call is false until something changes again.
    EXPECT_TRUE(none.IsNeedAsyn());
    EXPECT_FALSE(none.IsNeedAsyn());
}

TEST(PropData, AsksForStaleValues) {
    World world;
    PropData bag;
    Frame::Run(10);
    // ReqData is judged by its trace: a request that goes out leaves a new mReqTime.
    auto asks = [&] {
        double before = bag.mReqTime;
        bag.ReqData();
        return bag.mReqTime != before;
    };
    EXPECT_TRUE(asks());
    EXPECT_FALSE(asks());
    // Counts as the answer to the request. The values then stay fresh for about 300 seconds:
    // nothing is asked after 299, but it is after 301. With no answer, the next try waits about 5
    // seconds: not after 4, but after 6.
    bag.UpdateFightProps({});
    Frame::Run(299);
    EXPECT_FALSE(asks());
    Frame::Run(2);
    EXPECT_TRUE(asks());
    Frame::Run(4);
    EXPECT_FALSE(asks());
    Frame::Run(2);
    EXPECT_TRUE(asks());
    // Local values are never requested, even when they are marked as timed out and the waiting
    // time is over.
    bag.SetUseLocal(true);
    bag.SetTimeOut(true);
    Frame::Run(6);
    EXPECT_FALSE(asks());
}
