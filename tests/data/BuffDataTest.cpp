#include "data/BuffData.h"

#include <gtest/gtest.h>

#include "data/BaseCoreData.h"
#include "support/Buffs.h"

using namespace Orvane;

TEST(BuffData, RunsWhatTheServerGives) {
    BuffWorld world(
        {{1, R"("waitTime":2, "duration":99, "maxLayer":2, "beginEffectId":7, "keepEffectId":8, "removeEffectId":9)",
          R"({"effectType":5}, {"layer":2, "effectType":16})"}});
    BuffData& buffs = world.buffs;
    BuffEvents events(buffs);
    buffs.AddBuff(1, 1, 0, 10000, 5);
    EXPECT_EQ(events.Take(), "") << "here the client decides";
    world.hero->SetMode(EntityMode::MULT);
    buffs.AddBuff(1);
    buffs.UpdateBuff(1, 1, 10000, 1000, 5);
    EXPECT_EQ(events.Take(), "+1/7");
    EXPECT_FALSE(buffs.IsHaveEffect(BuffEffectType::Stun)) << "it waits";
    world.After(1.5);
    EXPECT_EQ(events.Take(), "*1/8");
    EXPECT_TRUE(buffs.IsHaveEffect(BuffEffectType::Stun));

    buffs.AddBuff(Buff{1, 3, 5000, 10000, 6});
    EXPECT_TRUE(buffs.IsHaveBuff(1, 2)) << "no more layers than it can have";
    EXPECT_EQ(buffs.GetEffectList(BuffEffectType::Frozen).size(), 1u);
    world.After(6.9);
    EXPECT_EQ(events.Take(), "-1/9 +1/7 *1/8");
    auto& list = buffs.GetAysnList();
    ASSERT_EQ(list.size(), 5u);
    EXPECT_EQ(list[0]->value, Value(4));
    EXPECT_EQ(list[1]->value, Value(1));
    EXPECT_NEAR(list[2]->value.ToFloat(), 11.9, 1e-4);
    EXPECT_EQ(list[3]->value, Value(10.0f));
    EXPECT_EQ(list[4]->value, Value(2));
    world.After(0.2);
    EXPECT_EQ(events.Take(), "-1/9");
    EXPECT_FALSE(buffs.IsHaveBuff(1, 0) || buffs.IsHaveEffect(BuffEffectType::Frozen));
}

TEST(BuffData, AddsUpInLayersOrTime) {
    BuffWorld world({{1, R"("overlayType":1, "maxLayer":2)", R"({"effectType":8}, {"layer":2, "effectType":9})"},
                     {2, R"("overlayType":2)"}});
    BuffInfo* buff = nullptr;
    for (int i = 0; i < 3; ++i) {
        world.After(4);
        for (int32_t id : {1, 2}) world.buffs.AddBuff(id);
        buff = world.buffs.mBuffDic.Find(1)->get();
    }
    EXPECT_EQ(buff->layer, 2);
    EXPECT_EQ(buff->duration, 10);
    EXPECT_EQ(buff->passTime, 0);
    EXPECT_TRUE(world.buffs.IsHaveEffect(BuffEffectType::Invincible));
    EXPECT_FALSE(world.buffs.IsHaveEffect(BuffEffectType::Endure));
    EXPECT_EQ((*world.buffs.mBuffDic.Find(2))->duration, 28) << "10, then 6 more, then 12 more";
}

TEST(BuffData, ExcludesOrReplacesOthers) {
    BuffWorld world(
        {{1, R"("waitTime":5)", R"({"effectType":7, "effectValue1":"3"}, {"effectType":21, "effectValue1":"12"})"},
         {11, R"("type":3)"},
         {12, R"("type":4)"},
         {21, R"("mutexId":6, "weight":2)"},
         {22, R"("mutexId":6, "weight":1)"},
         {23, R"("mutexId":6, "weight":2)"},
         {24, ""},
         {25, R"("buffEffectId":99)"}});
    LogWatch log;
    BuffEvents events(world.buffs);
    for (int32_t id : {1, 11, 12, 21, 22, 23, 24, 25, 26}) world.buffs.AddBuff(id);
    EXPECT_EQ(events.Take(), "+1 +21 *21 -21 +23 *23 +24 *24");
    EXPECT_EQ(log.text,
              "buff: can't find config in buff_effect.txt !! buffEffectId = 99 \n"
              "buff: can't create buff = 25 's effect\nbuff: buffId:26 not found\n");
}

TEST(BuffData, EndsWhenItsReasonIsGone) {
    struct {
        int32_t id;
        const char* columns;
        void (*change)(HeroData& hero);
        bool isAtOnce;
    } cases[] = {
        {1, R"("isRemoveBeHit":true)", [](HeroData& hero) { hero.buffData->SetHurtState(); }, false},
        {2, R"("isRemovePropertyZero":"shield")", [](HeroData& hero) { hero.coreProp->SetProp("shield", 0); }, false},
        {3, R"("isRemovePropertyZero":"hp")", [](HeroData& hero) { hero.coreProp->SetProp("hp", 0); }, false},
        {4, R"("isRemoveEnterChange":true)", [](HeroData& hero) { hero.buffData->SetCosPlay(true); }, false},
        {5, R"("isRemoveQuitChange":true)", [](HeroData& hero) { hero.buffData->SetCosPlay(false); }, false},
        {6, "", [](HeroData& hero) { hero.SetMode(EntityMode::MULT); }, false},
        {7, R"("type":5)", [](HeroData& hero) { hero.buffData->RemoveBuffByType(5); }, false},
        {8, "", [](HeroData& hero) { hero.buffData->RemoveBuff(8); }, true},
        {9, "", [](HeroData& hero) { hero.buffData->ClearData(); }, true}};
    std::vector<BuffRow> rows;
    for (auto& c : cases) rows.push_back({c.id, c.columns});
    BuffWorld world(rows);
    BuffEvents events(world.buffs);
    for (auto& c : cases) {
        std::string id = std::to_string(c.id);
        world.hero->SetMode(EntityMode::SINGLE);
        world.hero->coreProp->Parse({{"hpMax", 100}, {"hp", 100}, {"shieldMax", 50}, {"shield", 50}});
        world.buffs.SetHurtState();
        world.After(1);
        world.buffs.AddBuff(c.id);
        world.After(1);
        EXPECT_EQ(events.Take(), "+" + id + " *" + id);
        c.change(*world.hero);
        EXPECT_EQ(events.Take(), c.isAtOnce ? "-" + id : "");
        world.After(0);
        EXPECT_EQ(events.Take(), c.isAtOnce ? "" : "-" + id);
    }
}

TEST(BuffData, TheServersBuffReplacesTheClients) {
    BuffWorld world({{1, ""}});
    world.buffs.AddBuff(1);
    world.hero->SetMode(EntityMode::MULT);
    world.buffs.AddBuff(1, 1, 0, 5000, 9);
    world.After(4);
    EXPECT_TRUE(world.buffs.IsHaveBuff(1, 0));
    world.hero->Destroy();
    EXPECT_FALSE(world.buffs.IsHaveBuff(1, 0));
    world.buffs.AddBuff(1, 1, 0, 5000, 9);
    EXPECT_FALSE(world.buffs.IsHaveBuff(1, 0)) << "its entity is gone";
}
