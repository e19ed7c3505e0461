/*
 * Builds fight entities in a World and checks how their data reacts to time, to skills ending, to
 * incoming property lists and to configuration rows. Tables and login data are put in place before
 * the call that reads them, since UpdatePropData and CreateSpecialSkill take what is there at that
 * moment. Time moves through Frame::Run, after which the entity has to be looped by hand. An Ear
 * bound to a data object counts its notifications, so a test can tell one change from several.
 */
#include "data/FightData.h"

#include <gtest/gtest.h>

#include "context/SceneHelper.h"
#include "data/DamageData.h"
#include "data/EntityHandlers.h"
#include "data/FeatureData.h"
#include "data/SpecialSkillData.h"
#include "resources/ConfigHelper.h"
#include "support/World.h"

using namespace Orvane;

TEST(FightData, RecoversFromTimeToTime) {
    World world;
    SetTable("config", R"({"reversionDuration":5})");
    MonsterData* monster = world.AddMonster(2);
    HeroData* hero = world.AddHero(1);
    for (FightData* data : std::initializer_list<FightData*>{monster, hero})
        data->coreProp->Parse({{"hpMax", 100}, {"hp", 10}, {"reversion", 20}});
    // Loop runs twice after the time step, so a recovery that did not restart its interval would
    // heal twice and give 50 where 30 is expected.
    auto hpAfter = [](FightData* data, double seconds) {
        Frame::Run(seconds);
        data->Loop();
        data->Loop();
        return data->coreProp->GetLongProp("hp");
    };
    EXPECT_EQ(hpAfter(monster, 10), 10) << "the server does it";
    // With this mode on, the 10 seconds that have already passed count at once: a step of 0
    // seconds gives 10 + 20 = 30. After that 4 seconds are too few, and 1 more completes the 5 of
    // reversionDuration.
    GlobalContext::sceneManager->set_oldAsynMode(true);
    EXPECT_EQ(hpAfter(monster, 0), 30);
    EXPECT_EQ(hpAfter(monster, 4), 30);
    EXPECT_EQ(hpAfter(monster, 1), 50);
    monster->isDead = true;
    EXPECT_EQ(hpAfter(monster, 5), 50);

    Ear shown(hero->damage.get());
    // oldAsynMode is still on here, yet the hero's hp stays at 10. It recovers by itself only
    // after SetMode(SINGLE), and that one heal is also shown as a CURE of 20 with the hero's own
    // id.
    EXPECT_EQ(hpAfter(hero, 5), 10);
    hero->SetMode(EntityMode::SINGLE);
    EXPECT_EQ(hpAfter(hero, 5), 30);
    EXPECT_EQ(shown.count, 1);
    EXPECT_EQ(hero->damage->value, 20);
    EXPECT_EQ(hero->damage->type, DamageType::CURE);
    EXPECT_EQ(hero->damage->hitId, 1);
}

TEST(FightData, ASpecialSkillEndsBeforeItGoes) {
    World world;
    struct Listener : Living {
        FightData* data;
        std::string heard;
        // Notes whether the skill can still be looked up at the moment OnSkillEnd fires. Listeners
        // may reach for it through GetData, so the end has to be told before the entry is removed.
        void On(VxData*) { heard += data->GetData("specialSkill") ? "end " : "gone "; }
    } listener;
    listener.data = world.AddPlayer(1);
    auto begin = [&] {
        // The reference is to the entity's own member, so the callback is set on the very skill
        // that CreateSpecialSkill and Destroy will end.
        auto& skill = listener.data->specialSkillData = Make<SpecialSkillData>(nullptr, Value());
        skill->mDicNotify[SkillTriggerType::OnSkillEnd] = Bind<&Listener::On>(&listener);
        listener.data->AddData(skill);
    };
    begin();
    // Id 5 yields no new skill here, so the old one is ended, told of, and then nothing is left
    // under its name.
    listener.data->CreateSpecialSkill(5);
    EXPECT_EQ(listener.heard, "end ");
    EXPECT_EQ(listener.data->GetData("specialSkill"), nullptr);
    begin();
    listener.data->Destroy();
    EXPECT_EQ(listener.heard, "end end ");
}

TEST(FightData, HasOtherPropertiesWhileTransformed) {
    World world;
    HeroData* hero = world.AddHero(1);
    Ear cosPlay(hero->cosPlayData.get());
    // Three calls, one notification: repeating an id or setting only half of the pair must not add
    // further ones.
    for (int32_t id : {5, 5}) hero->cosPlayData->set_beforeID(id);
    hero->cosPlayData->set_afterID(6);
    EXPECT_EQ(cosPlay.count, 1);
    hero->ParseProp({{"speed", 3}});
    hero->cosPlayData->isChangeProp = true;
    hero->SwichPropData(false);
    hero->ParseProp({{"speed", 4}, {"hp", 0}});
    EXPECT_EQ(hero->mCurProp->name(), "changeProp");
    // Each bag holds 4, so properties that arrive during the transformation are written to both.
    // Had coreProp kept its 3, the sum would be 7.
    EXPECT_EQ(hero->mCurProp->GetFloatProp("speed") + hero->coreProp->GetFloatProp("speed"), 8);
    EXPECT_TRUE(hero->isDead);
    hero->isDead = false;
    // An empty hp must not be read as 0, which would mark the hero dead again as the list before
    // did.
    hero->ParseProp({{"speed", 5}, {"hp", Value()}});
    EXPECT_FALSE(hero->isDead) << "nothing is known of its hp";
}

TEST(HeroData, TakesWhatTheLoginKnows) {
    World world;
    world.login().UpdateProps({{"hpMax", 100}, {"hp", 90}, {"level", 12}});
    SetTable("feature", R"({"4":[{}],"5":[{}]})");
    world.login().features = {4, 5};
    HeroData* hero = world.AddHero(1);
    hero->UpdatePropData();
    EXPECT_EQ(hero->coreProp->GetLongProp("hp"), 90);
    EXPECT_FALSE(hero->isDead);
    EXPECT_EQ(hero->featureData->GetFeatureList().size(), 2u);
    EXPECT_EQ(SceneHelper::GetHeroLvl(1), 12);
    // The login's list is emptied first, so the 3 found there later can only have come from the
    // core data through Init.
    hero->set_magicalList({});
    hero->coreData->magicalList = {3};
    hero->Init();
    EXPECT_EQ(world.login().magicalList, std::vector<int32_t>{3});
    Ear stick(hero->stickData.get()), pos(hero->GetPosData());
    // Even a stick deflection of a millionth counts as a direction.
    hero->set_stickDirection({0, 0, 1e-6f});
    EXPECT_TRUE(hero->stickData->IsHaveDir());
    hero->coreData->set_position(RIGHT);
    EXPECT_EQ(stick.count + pos.count, 2);
}

TEST(MonsterData, HasItsPropertiesFromRecordAndRow) {
    World world;
    auto row = [](int32_t id) { return ConfigHelper::GetFlxConfig("monster", id); };
    SetTable(
        "monster",
        R"({"1":{"monsterLevel":7,"monsterType":3,"isUseFormula":true,"base_hpMax":"x=20*3+0.6","base_speed":"3.5"},
                            "2":{"monsterLevel":8,"monsterType":1,"isUseFormula":false,"base_hpMax":"5","base_speed":"2"},
                            "3":{"monsterLevel":9,"monsterType":1,"isUseFormula":true,"base_hpMax":"1200.5","base_speed":2.5}})");
    // In MULT mode the pushed record decides: hp is 30, while speed and level stay 0 although the
    // row has both. In SINGLE mode the row decides and the monster starts with full hp: 20*3+0.6 =
    // 60.6 becomes 61, but 1200.5 becomes 1200. Row 2 uses no formula, so its base_hpMax of 5 is
    // passed over for 10000, while its base_speed still applies.
    struct {
        EntityMode mode;
        int32_t row;
        int64_t hp;
        float speed;
        int32_t level;
    } cases[] = {{EntityMode::MULT, 1, 30, 0, 0},
                 {EntityMode::SINGLE, 1, 61, 3.5f, 7},
                 {EntityMode::SINGLE, 2, 10000, 2, 8},
                 {EntityMode::SINGLE, 3, 1200, 2.5f, 9}};
    int64_t id = 10;
    for (auto& c : cases) {
        auto core = Make<MonsterCoreData>();
        core->etype = EntityType::MONSTER;
        core->set_id(++id);
        core->mode = c.mode;
        core->propList = {{"hp", 30}, {"hpMax", 40}};
        EntityData* monster = world.Add(core);
        // The row has to be attached before UpdatePropData, which reads hp, speed and level from
        // it in SINGLE mode.
        monster->config = row(c.row);
        monster->UpdatePropData();
        EXPECT_EQ(monster->coreProp->GetLongProp("hp"), c.hp);
        EXPECT_EQ(monster->coreProp->GetFloatProp("speed"), c.speed);
        EXPECT_EQ(monster->coreProp->GetIntProp("level"), c.level);
        EXPECT_FALSE(monster->isDead);
        EXPECT_FALSE(monster->isInHide());
    }
}

TEST(DeputyData, IsKeptHereOnceItHasItsFightProperties) {
    World world;
    SetTable("feature", R"({"1":[{}],"2":[{}]})");
    auto core = Make<DeputyCoreData>();
    core->ParsePush(
        World::Record(
            R"({"avatarId":31,"name":"D","prof":2,"level":9,"pos":{"x":0,"y":0,"z":0},"face":{"x":0,"y":0,"z":1},
        "feature":[1,2],"fightAttr":{"hp":50,"hpMax":80}})"),
        6);
    auto* deputy = dynamic_cast<DeputyData*>(world.Add(core));
    EXPECT_TRUE(deputy->coreProp->IsNeedReq());
    // Until this call the deputy would request its properties. Afterwards the fightAttr of the
    // record fills them, and mIsUseLocal marks them as kept here, which also keeps
    // PropData::ReqData from asking.
    deputy->UpdatePropData();
    EXPECT_FALSE(deputy->coreProp->mIsTimeOut);
    EXPECT_TRUE(deputy->coreProp->mIsUseLocal);
    EXPECT_EQ(deputy->coreProp->GetLongProp("hp"), 50);
    EXPECT_EQ(deputy->featureData->GetFeatureList().size(), 2u);
}

TEST(DamageData, ShowsNoNegativeHits) {
    using enum DamageType;
    // A negative CRIT is dropped without a notification and leaves the type untouched. A HURT of 0
    // is shown as DODGE, while BLOCK is told even with -1.
    struct {
        DamageType type;
        int32_t value;
        int told;
        DamageType shown;
    } cases[] = {{CRIT, -1, 0, DamageType()}, {HURT, 0, 1, DODGE}, {BLOCK, -1, 1, BLOCK}, {HURT, 7, 1, HURT}};
    for (auto& c : cases) {
        DamageData damage;
        Ear ear(&damage);
        damage.Trigger(c.type, 5, c.value, false);
        EXPECT_EQ(ear.count, c.told) << int(c.type);
        EXPECT_EQ(damage.type, c.shown) << int(c.type);
    }
}
