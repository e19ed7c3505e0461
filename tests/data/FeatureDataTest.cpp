#include "data/FeatureData.h"

#include <gtest/gtest.h>

#include <set>

#include "base/Text.h"
#include "data/AoiSkillData.h"
#include "support/Buffs.h"

using namespace Orvane;

namespace {
// Each effect 1 to 3 gives the hero a layer of the buff with its number.
struct Features : BuffWorld {
    explicit Features(std::string_view features, std::string_view judges = "{}")
        : BuffWorld({{1, R"("overlayType":1, "maxLayer":99, "type":6)"},
                     {2, R"("overlayType":1, "maxLayer":99)"},
                     {3, R"("overlayType":1, "maxLayer":99)"}}) {
        SetTable("feature", features);
        SetTable("feature_judge", judges);
        SetTable("feature_effect", R"({"1":[{"type":1, "effectTarget":1, "value":"1"}],
                                           "2":[{"type":1, "effectTarget":1, "value":"2"}],
                                           "3":[{"type":1, "effectTarget":2, "value":"3"}]})");
    }
    static int32_t Layer(FightData* data, int32_t buff) {
        auto* found = data->buffData->mBuffDic.Find(buff);
        return found ? (*found)->layer : 0;
    }
    int32_t Layer(int32_t buff) { return Layer(hero, buff); }
};
constexpr FeaTriggerType USE_SKILL = FeaTriggerType::USE_SKILL;
}

// One skill is used in each of the first 8 seconds.
TEST(FeatureData, FiresWhenItIsReady) {
    struct {
        const char* row;
        int32_t times;
    } cases[] = {
        {R"("executeChance":10000)", 8},
        {R"("executeChance":9999)", 8},
        {R"("executeChance":-1)", 0},
        {R"("executeChance":10000, "cd":3000)", 3},
        {R"("executeChance":10000, "isFightCheck":1)", 4},
        {R"("executeChance":10000, "chargeOccasion":1, "chargeInterval":1000, "perCharge":1, "maxChargeNum":3)", 2},
        {R"("executeChance":10000, "chargeOccasion":2, "perCharge":1, "maxChargeNum":1)", 1},
        {R"("executeChance":10000, "triggerOccasion":6}, {"triggerOccasion":8, "executeChance":10000)", 0}};
    std::vector<std::string> rows;
    for (auto& c : cases)
        rows.push_back(Format(R"("{0}":[{{"effects":[{{"trueEffect":1, {1}{2}}}]}}])", int(rows.size()),
                              Contains(c.row, "triggerOccasion") ? "" : "\"triggerOccasion\":8, ", c.row));
    Features world("{" + Join(rows, ", ") + "}");
    int32_t id = 0;
    for (auto& c : cases) {
        FeatureData& features = *world.hero->featureData;
        world.buffs.ClearData();
        features.InitList({id++});
        for (int second = 1; second <= 8; ++second) {
            if (second == 5) features.Charge(ChargeType::SELF_HURT);
            world.hero->SetFightState(second % 2);
            world.After(1);
            features.Trigger(USE_SKILL, world.hero);
        }
        EXPECT_EQ(world.Layer(1), c.times) << c.row;
    }
}

TEST(FeatureData, FiresByItself) {
    Features world(
        R"({"1":[{"effects":[{"triggerOccasion":7, "triggerValue":1000, "executeChance":10000, "trueEffect":1},
                                        {"triggerOccasion":7, "triggerValue":2000, "executeChance":10000, "trueEffect":2}]}],
                       "2":[{"effects":[{"triggerOccasion":0, "executeChance":10000, "trueEffect":3},
                                        {"triggerOccasion":0, "executeChance":10000, "trueEffect":1}]}],
                       "3":[{"effects":[{"triggerOccasion":0, "executeChance":10000, "trueEffect":1}]}]})");
    FeatureData& features = *world.hero->featureData;
    LogWatch log;
    features.InitList({1, 2, 9});
    EXPECT_EQ(features.GetFeatureList(), (std::vector<int32_t>{1, 2}));
    EXPECT_EQ(log.text, "FeatureData can't find featureId = 9\n");
    for (int i = 0; i < 6; ++i) world.After(1.25);
    EXPECT_EQ(world.Layer(1), 6);
    EXPECT_EQ(world.Layer(2), 3);
    EXPECT_EQ(world.Layer(3), 0) << "nobody is the target when a feature begins";

    features.SetCosPlay(true);
    world.After(2.5);
    EXPECT_EQ(world.Layer(2), 3) << "it belongs to the other form";
    features.AddFeature(3, true);
    EXPECT_EQ(world.Layer(1), 7);
    features.SetCosPlay(false);
    world.hero->SetMode(EntityMode::MULT);
    world.After(2.5);
    EXPECT_EQ(world.Layer(2), 0) << "the server decides now, also about the buffs";
}

// Each feature gives a buff when it is added or a skill is used. A listener to buffs changes the list of features.
TEST(FeatureData, ListenersMayChangeTheList) {
    struct Listener : Living {
        HeroData* hero;
        void Saves(VxData*) { hero->UpdateFeaturesList(); }
        void Removes(VxData*) { hero->featureData->RemoveFeature(3); }
    } listener;
    Features world(R"({"1":[{"effects":[{"triggerOccasion":0, "executeChance":10000, "trueEffect":1}]}],
                       "2":[{"effects":[{"triggerOccasion":0, "executeChance":10000, "trueEffect":2}]}],
                       "3":[{"effects":[{"triggerOccasion":8, "executeChance":10000, "trueEffect":1}]}],
                       "4":[{"effects":[{"triggerOccasion":8, "executeChance":10000, "trueEffect":2}]}]})");
    listener.hero = world.hero;
    VxData& notify = *world.buffs.notify;
    notify.Bind(Bind<&Listener::Saves>(&listener));
    world.login().features = {1, 2, 3};
    world.hero->UpdatePropData();
    EXPECT_EQ(world.login().features, (std::vector<int32_t>{1, 2, 3}));
    EXPECT_EQ(world.hero->featureData->GetFeatureList(), world.login().features);
    EXPECT_EQ(world.Layer(1) + world.Layer(2), 2);

    notify.UnBind(Bind<&Listener::Saves>(&listener));
    world.buffs.ClearData();
    world.hero->featureData->InitList({3, 4});
    notify.Bind(Bind<&Listener::Removes>(&listener));
    world.hero->featureData->Trigger(USE_SKILL, world.hero);
    EXPECT_EQ(world.Layer(2), 1) << "the one before it went while it acted";
    EXPECT_EQ(world.hero->featureData->GetFeatureList(), std::vector<int32_t>{4});
}

TEST(FeatureData, JudgesFirst) {
    struct {
        const char* judge;
        bool holds;
    } cases[] = {
        {"", true},
        {R"({"judgeMethod":0})", true},
        {R"({"judgeMethod":8, "judgeTarget":1})", false},
        {R"({"judgeMethod":1, "judgeTarget":1, "parameter1":"3"})", true},
        {R"({"judgeMethod":1, "judgeTarget":1, "parameter1":"3", "parameter2":"0"})", true},
        {R"({"judgeMethod":1, "judgeTarget":1, "parameter1":"3", "parameter2":"2"})", false},
        {R"({"judgeMethod":1, "judgeTarget":1, "parameter1":"x"})", false},
        {R"({"judgeMethod":1, "judgeTarget":2, "parameter1":"3"})", false},
        {R"({"judgeMethod":1, "judgeTarget":3, "parameter1":"3"})", false},
        {R"({"judgeMethod":2, "judgeTarget":2, "parameter1":"6"})", true},
        {R"({"judgeMethod":3, "judgeTarget":2, "parameter1":"atk"})", true},
        {R"({"judgeMethod":3, "judgeTarget":2, "parameter1":"def"})", false},
        {R"({"judgeMethod":4, "judgeTarget":1, "parameter1":"atk", "parameter2":"final_def*2+50"})", true},
        {R"({"judgeMethod":4, "judgeTarget":1, "parameter1":"atk", "parameter2":"final_def*2+51"})", false},
        {R"({"judgeMethod":5, "judgeTarget":1, "parameter1":"501"})", true},
        {R"({"judgeMethod":6, "judgeTarget":1, "parameter1":"501"})", false},
        {R"({"judgeMethod":7, "judgeTarget":4, "parameter1":"1", "parameter2":"2.5"})", true},
        {R"({"judgeMethod":7, "judgeTarget":4, "parameter1":"2", "parameter2":"2.5"})", false},
        {R"({"judgeMethod":5, "judgeTarget":1, "parameter1":"501"}, {"judgeMethod":2, "judgeTarget":1})", false}};
    std::vector<std::string> features, judges;
    for (auto& c : cases) {
        int32_t id = int32_t(judges.size()) + 1;
        features.push_back(Format(R"("{0}":[{{"effects":[{{"triggerOccasion":8, "executeChance":10000, "judgeId":{0},
                                                          "trueEffect":1, "falseEffect":2}}]}}])",
                                  id));
        judges.push_back(Format(R"("{0}":[{{"judges":[{1}]}}])", id, c.judge));
    }
    Features world("{" + Join(features, ", ") + "}", "{" + Join(judges, ", ") + "}");
    HeroData* hero = world.hero;
    hero->aoiSkillData->skillID = 501;
    hero->set_camp(Camp::Player);
    hero->coreProp->Parse({{"atk", 60}, {"def", 5}});
    MonsterData* wolves[] = {world.AddMonster(2), world.AddMonster(3, {2, 0, 0}), world.AddMonster(4, {4, 0, 0})};
    for (auto* wolf : wolves) {
        wolf->SetMode(EntityMode::SINGLE);
        wolf->set_camp(Camp::Monster);
    }
    wolves[0]->coreProp->Parse({{"atk", 60}, {"def", 6}});
    wolves[0]->buffData->AddBuff(1);
    int32_t id = 0;
    for (auto& c : cases) {
        world.buffs.ClearData();
        world.buffs.AddBuff(3);
        hero->featureData->InitList({++id});
        hero->featureData->Trigger(USE_SKILL, wolves[0]);
        EXPECT_EQ(world.Layer(1), c.holds) << c.judge;
        EXPECT_EQ(world.Layer(2), !c.holds) << c.judge;
    }
}

TEST(FeatureData, FindsWhomItAffects) {
    using enum EffectTargetType;
    BuffWorld world({});
    SetTable("config", R"({"evilValueThreshold":100})");
    HeroData* hero = world.hero;
    FightData *mate = world.AddPlayer(2), *rival = world.AddPlayer(3), *wolf = world.AddMonster(4),
              *bear = world.AddMonster(5);
    FightData* pet = world.AddOwned<PetData, PetCoreData>(EntityType::PET, 6, 1);
    FightData* stray = world.AddOwned<PetData, PetCoreData>(EntityType::PET, 7, 3);
    for (FightData* data : {static_cast<FightData*>(hero), mate, rival, wolf, bear, pet, stray}) {
        data->SetMode(EntityMode::SINGLE);
        data->set_camp(data == wolf || data == bear ? Camp::Monster : Camp::Player);
        data->coreProp->Parse({{"teamId", data == hero || data == mate ? 9 : 0}, {"level", 50}});
    }
    hero->coreProp->SetProp("pkMode", int32_t(PkMode::Kill));
    FightList hit{mate, rival, wolf};
    struct {
        FightData* self;
        EffectTargetType type;
        const char *alone, *withHit;
    } cases[] = {{hero, NONE, "", ""},
                 {hero, SELF, "1", "1"},
                 {hero, TARGET, "4", "2 3 4"},
                 {hero, TEAM, "1 2", "1 2"},
                 {wolf, TEAM, "", ""},
                 {rival, TEAM, "", ""},
                 {hero, SELF_TEAM, "1 2", "1 2"},
                 {rival, SELF_TEAM, "3", "3"},
                 {wolf, SELF_TEAM, "4", "4"},
                 {hero, ALL_ATTACK, "3 4 5", "3 4 5"},
                 {hero, RANDOM_ATTACK, "3 4 5", "3 4 5"},
                 {pet, TARGET_OWNER, "1", "1"},
                 {hero, TARGET_OWNER, "", ""},
                 {pet, TARGET_OWNER_TEAM, "1 2", "1 2"},
                 {stray, TARGET_OWNER_TEAM, "", ""},
                 {hero, TARGET_ENEMY, "", "3 4"},
                 {hero, TARGER_TEAM, "", "2"},
                 {wolf, TARGER_TEAM, "", ""},
                 {hero, SELF_PET, "6", "6"},
                 {mate, SELF_PET, "", ""},
                 {hero, ALL_PLAYER, "3", "3"},
                 {hero, RANDOM_ATTACK_PLAYER, "3", "3"},
                 {wolf, ALL_MONSTER, "4 5", "4 5"},
                 {wolf, RANDOM_MONSTER, "5", "5"}};
    for (auto& c : cases)
        for (const FightList* list : {static_cast<FightList*>(nullptr), &hit}) {
            std::set<int64_t> found;
            size_t most = 0;
            for (int i = 0; i < 30; ++i) {
                FightList some = FeatureData::GetTargets(c.type, c.self, wolf, 10, list);
                most = std::max(most, some.size());
                for (FightData* data : some) found.insert(data->id());
            }
            std::string ids;
            for (int64_t id : found) ids += (ids.empty() ? "" : " ") + std::to_string(id);
            EXPECT_EQ(ids, list ? c.withHit : c.alone) << NameOf(c.type) << " of " << c.self->id();
            if (c.type == RANDOM_ATTACK) EXPECT_EQ(most, 1u);
        }
}

TEST(FeatureData, AffectsAllWhomItHit) {
    Features world(R"({"1":[{"effects":[{"triggerOccasion":9, "executeChance":10000, "trueEffect":3}]}]})");
    FightData *wolf = world.AddMonster(2), *bear = world.AddMonster(3);
    wolf->SetMode(EntityMode::SINGLE);
    world.hero->featureData->AddFeature(1, false);
    FightList hit{wolf, bear};
    world.hero->featureData->Trigger(FeaTriggerType::CHECK_BOX, world.hero, &hit);
    EXPECT_EQ(world.Layer(wolf, 3), 1);
    EXPECT_EQ(world.Layer(bear, 3), 0) << "the server's";
    EXPECT_EQ(world.Layer(3), 0);
}
