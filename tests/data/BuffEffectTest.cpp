#include "data/BuffEffect.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "data/EffectData.h"
#include "data/FeatureData.h"
#include "data/GestSkillData.h"
#include "data/OutLookData.h"
#include "data/SkillCDData.h"
#include "support/Buffs.h"

using namespace Orvane;

TEST(BuffEffect, StatesLastUntilTheLastBuffEnds) {
    struct {
        int32_t first, second;
        const char* flag;
    } cases[] = {{BuffEffectType::Stun, BuffEffectType::Stun, ""},
                 {BuffEffectType::LockMove, BuffEffectType::ForbidSprint, "isFobidSprint"},
                 {BuffEffectType::Hide, BuffEffectType::Hide, "hadeState"}};
    std::vector<BuffRow> rows;
    for (auto& c : cases) {
        int32_t id = int32_t(rows.size());
        std::string first = std::to_string(c.first), second = std::to_string(c.second);
        rows.push_back({id, "", R"({"heartbeat":0.5, "effectType":)" + first + "}"});
        rows.push_back({id + 1, "", R"({"effectType":)" + second + "}"});
        rows.push_back({id + 2, R"("waitTime":5)", R"({"effectType":)" + first + "}"});
    }
    BuffWorld world(rows);
    int32_t id = 0;
    for (auto& c : cases) {
        for (int32_t i : {0, 1, 2}) world.buffs.AddBuff(id + i);
        for (int i = 0; i < 3; ++i) world.After(1);
        for (int32_t i : {0, 2}) world.buffs.RemoveBuff(id + i);
        EXPECT_TRUE(world.buffs.IsHaveEffect(c.second)) << c.second;
        EXPECT_EQ(world.hero->coreProp->GetBoolProp(c.flag), *c.flag != 0) << c.flag;
        world.buffs.RemoveBuff(id + 1);
        EXPECT_FALSE(world.buffs.IsHaveEffect(c.first) || world.buffs.IsHaveEffect(c.second)) << c.second;
        EXPECT_FALSE(world.hero->coreProp->GetBoolProp(c.flag)) << c.flag;
        id += 3;
    }
}

TEST(BuffEffect, ASoulStaysTranslucentWhenItsStealthEnds) {
    BuffWorld world({{1, "", R"({"effectType":12})"}});
    for (bool isSoul : {true, false}) {
        world.hero->coreProp->SetProp("isSoul", int32_t(isSoul));
        world.buffs.AddBuff(1);
        world.buffs.RemoveBuff(1);
        EXPECT_EQ(world.hero->effect->dataParams[1].ToBool(), isSoul);
    }
    PlayerData* other = world.AddPlayer(70);    // its soul isn't seen; revived, it mustn't be translucent
    other->SetMode(EntityMode::SINGLE);
    other->coreProp->SetProp("isSoul", 1);
    other->buffData->AddBuff(1);
    other->buffData->RemoveBuff(1);
    EXPECT_FALSE(other->effect->dataParams[1].ToBool());
}

TEST(BuffEffect, StopsAndDismounts) {
    BuffWorld world({{1, "", R"({"effectType":16}, {"effectType":18})"}});
    HeroData& hero = *world.hero;
    hero.coreProp->SetProp("rideId", 8);
    hero.set_stickDirection(FORWARD);
    Ear stick(hero.stickData.get()), move(hero.moveHandler.get());
    world.buffs.AddBuff(1);
    EXPECT_EQ(hero.coreProp->GetIntProp("rideId"), 0);
    EXPECT_TRUE(hero.skillHandler->stopAttack);
    EXPECT_EQ(move.count, 1);
    EXPECT_EQ(stick.count, 0);
    world.buffs.RemoveBuff(1);
    EXPECT_EQ(stick.count, 1) << "walks on";
}

TEST(BuffEffect, ChangesProperties) {
    struct {
        const char* formula;
        int32_t type;
        const char* prop;
        float during, after;
    } cases[] = {{"atk=atk*0.1", 2, "atk", 1100, 1000},
                 {"atk=atk*0.1001", 2, "atk", 1101, 1000},
                 {"def=5", 1, "def", 5, 5},
                 {"hp=20", 2, "hp", 50, 50},
                 {"def=atk/0", 2, "def", 5, 5},
                 {"", 2, "atk", 1000, 1000}};
    std::vector<BuffRow> rows{{99, "", R"({"effectType":2, "heartbeat":1, "effectValue1":"atk=10"})"}};
    for (auto& c : cases)
        rows.push_back(
            {int32_t(rows.size()), "", Format(R"({{"effectType":{0}, "effectValue1":"{1}"}})", c.type, c.formula)});
    BuffWorld world(rows);
    PropData& props = *world.hero->coreProp;
    props.Parse({{"atk", 1000}, {"def", 0}, {"hpMax", 100}, {"hp", 50}});
    int32_t id = 0;
    for (auto& c : cases) {
        world.buffs.AddBuff(++id);
        EXPECT_EQ(props.GetFloatProp(c.prop, true), c.during) << c.formula;
        world.buffs.RemoveBuff(id);
        EXPECT_EQ(props.GetFloatProp(c.prop, true), c.after) << c.formula;
    }
    world.buffs.AddBuff(99);
    for (int i = 0; i < 2; ++i) world.After(1.5);
    EXPECT_EQ(props.GetFloatProp("atk", true), 1030);
    world.buffs.RemoveBuff(99);
    EXPECT_EQ(props.GetFloatProp("atk", true), 1020) << "all but the last step stay";
}

TEST(BuffEffect, WaitsForFreshProperties) {
    BuffWorld world({{1, "", R"({"effectType":2, "effectValue1":"atk=atk*0.5"})"}});
    PlayerData* player = world.AddPlayer(2);
    PropData& props = *player->coreProp;
    props.SetProp("atk", 10);
    player->buffData->AddBuff(1, 1, 0, 9000, 1);
    EXPECT_EQ(props.GetFloatProp("atk", true), 10);
    props.UpdateFightProps({{"atk", 100}});
    EXPECT_EQ(props.GetFloatProp("atk", true), 150);
    props.UpdateFightProps({{"atk", 200}});
    EXPECT_EQ(props.GetFloatProp("atk", true), 250);
    player->buffData->RemoveBuff(1);
    EXPECT_EQ(props.GetFloatProp("atk", true), 200);
    PlayerData* local = world.AddPlayer(3);
    local->SetMode(EntityMode::SINGLE);
    local->coreProp->SetProp("atk", 10);
    local->buffData->AddBuff(1);
    EXPECT_EQ(local->coreProp->GetFloatProp("atk", true), 15) << "the server knows nothing of them";
}

TEST(BuffEffect, FreshPropertiesReachEachThatWaits) {
    struct Ender : Living {
        BuffData* buffs;
        void On(VxData* prop) {
            if (static_cast<PropBaseData*>(prop)->variation() != 0) buffs->RemoveBuff(prop->name() == "atk" ? 1 : 3);
        }
    } ender;
    BuffWorld world({{1, "", R"({"effectType":2, "effectValue1":"atk=atk*0.5"})"},
                     {2, "", R"({"effectType":2, "effectValue1":"def=def*0.5"})"},
                     {3, "", R"({"effectType":1, "heartbeat":1, "effectValue1":"sunder=10"})"}});
    PlayerData* player = world.AddPlayer(2);
    PropData& props = *player->coreProp;
    ender.buffs = player->buffData.get();
    for (int32_t id : {1, 2, 3}) player->buffData->AddBuff(id, 1, 0, 9000, 1);
    world.After(1.5);
    for (const char* prop : {"atk", "sunder"}) props.GetProp(prop)->Bind(Bind<&Ender::On>(&ender));
    props.UpdateFightProps({{"atk", 100}, {"def", 100}});
    EXPECT_EQ(props.GetFloatProp("atk", true), 100) << "its buff has ended with the step";
    EXPECT_EQ(props.GetFloatProp("def", true), 150);
    EXPECT_EQ(props.GetFloatProp("sunder", true), 10) << "its buff has ended with the first of two steps";
}

TEST(BuffEffect, MayRemoveAnyBuffWhileTheyRun) {
    BuffWorld world({{1, "", "{}"},
                     {2, R"("waitTime":1)", R"({"effectType":5}, {"effectType":20, "effectValue1":"1"},
                                                {"effectType":20, "effectValue1":"2"}, {"effectType":9})"},
                     {3, R"("type":4)", "{}"},
                     {4, "", R"({"effectType":6, "effectValue1":"4", "heartbeat":3})"},
                     {5, R"("isRemoveBeHit":true)", "{}"}});
    BuffEvents events(world.buffs);
    for (int32_t id : {1, 2, 5, 4, 3}) world.buffs.AddBuff(id);
    EXPECT_EQ(events.Take(), "+1 *1 +2 +5 *5 +4 *4 +3 *3");
    world.buffs.SetHurtState();
    world.After(2);
    EXPECT_EQ(events.Take(), "-1 -2 -5") << "and didn't start any more, but the hit counts for the next";
    EXPECT_FALSE(world.buffs.IsHaveEffect(BuffEffectType::Stun) ||
                 world.buffs.IsHaveEffect(BuffEffectType::Invincible));
    world.After(2);
    EXPECT_EQ(events.Take(), "-3");
}

TEST(BuffEffect, ChangesSkills) {
    BuffWorld world({{1, "", R"({"effectType":14, "heartbeat":1, "effectValue1":"2"})"},
                     {2, "", R"({"effectType":14, "heartbeat":1, "effectValue1":"0"})"},
                     {3, "", R"({"effectType":15, "effectValue1":"77"})"},
                     {4, "", R"({"effectType":13, "effectValue1":"50", "effectValue2":"60"})"},
                     {5, "", R"({"effectType":13, "effectValue1":"50", "effectValue2":"70"})"},
                     {6, "", R"({"effectType":22, "heartbeat":1, "effectValue1":"3", "effectValue2":"10"})"},
                     {7, "", R"({"effectType":22, "effectValue1":"3", "effectValue2":"5"})"}});
    SetTable("initiative_skill_level", "{}");
    GestSkillData& skills = *world.hero->gestData;
    SkillCDData& cooldown = *world.hero->skillCDData;
    Ear ear(&cooldown);
    world.buffs.AddBuff(1);
    EXPECT_EQ(cooldown.speed, 0.5f);
    world.buffs.AddBuff(2);
    EXPECT_EQ(cooldown.speed, 1);
    world.buffs.AddBuff(3);
    EXPECT_EQ(cooldown.cdType, CDHandleType::CLEAR);
    EXPECT_EQ(cooldown.skillId, 77);
    world.After(1.5);
    EXPECT_EQ(ear.Take(), 5);
    world.buffs.ClearData();
    EXPECT_EQ(ear.Take(), 2);

    for (int32_t id : {4, 5, 6, 7}) world.buffs.AddBuff(id);
    world.After(1.5);
    EXPECT_EQ(skills.mTypeSkillPower[3], 25);
    world.buffs.RemoveBuff(4);
    EXPECT_EQ(skills.GetSkill(50), 70);
    for (int32_t id : {5, 6}) world.buffs.RemoveBuff(id);
    EXPECT_EQ(skills.GetSkill(50), -1);
    EXPECT_EQ(skills.mTypeSkillPower[3], 15) << "only the last step is taken back";
}

namespace {
struct Monsters : BuffWorld {
    Monsters()
        : BuffWorld({{1, "", R"({"effectType":11, "effectValue1":"1"})"},
                     {2, "", R"({"effectType":11, "effectValue1":"2"})"},
                     {3, "", R"({"effectType":10, "effectValue1":"3"})"},
                     {4, R"("waitTime":1)", R"({"effectType":2, "effectValue1":"atk=100"})"},
                     {5, R"("waitTime":1)", R"({"effectType":11, "effectValue1":"1"})"},
                     {6, "", R"({"effectType":5})"},
                     {7, "", R"({"effectType":10, "effectValue1":"2"})"}}) {
        SetTable("monster", R"({"1":{"configId":1, "modelId":31, "isUseFormula":true, "base_hpMax":"500"},
                                    "2":{"configId":2, "modelId":32, "isUseFormula":true, "base_hpMax":"1000"}})");
        hero->coreProp->Parse({{"hpMax", 1000}, {"hp", 300}, {"atk", 7}});
        hero->outlook->set_curModel(9);
    }
    int64_t Hp() { return hero->mCurProp->GetLongProp("hp"); }
    int64_t HpMax() { return hero->coreProp->GetLongProp("hpMax"); }
};
}

TEST(CosplayBuffEffect, TurnsIntoAMonsterAndBack) {
    Monsters world;
    HeroData& hero = *world.hero;
    world.buffs.AddBuff(4);
    world.buffs.AddBuff(1);
    EXPECT_EQ(hero.mCurProp, hero.changeProp);
    EXPECT_EQ(world.Hp(), 500) << "another maximum: it begins in full health";
    EXPECT_EQ(hero.outlook->curModel(), 31);
    EXPECT_EQ(hero.cosPlayData->beforeID(), 9);
    EXPECT_TRUE(hero.featureData->mIsCosPlay && world.buffs.mIsCosPlay);
    world.After(2);
    EXPECT_EQ(hero.changeProp->GetFloatProp("atk", true), 100)
        << "a step that began before goes to the properties of now";

    world.buffs.RemoveBuff(1);
    EXPECT_EQ(hero.mCurProp, hero.coreProp);
    EXPECT_EQ(world.HpMax(), 1000);
    EXPECT_EQ(world.Hp(), 1000);
    EXPECT_EQ(hero.outlook->curModel(), 9);
    EXPECT_EQ(hero.cosPlayData->beforeID() + hero.cosPlayData->afterID() + hero.cosPlayData->monsterID(), 0);
    EXPECT_TRUE(hero.cosPlayData->aysnHp);
    EXPECT_FALSE(hero.featureData->mIsCosPlay || world.buffs.mIsCosPlay || hero.cosPlayData->isChangeProp);
    world.buffs.RemoveBuff(4);
    EXPECT_EQ(hero.coreProp->GetFloatProp("atk", true), 7);
    EXPECT_EQ(hero.changeProp->GetFloatProp("atk", true), 0);
}

TEST(CosplayBuffEffect, TheLastOneTurnsBack) {
    Monsters world;
    HeroData& hero = *world.hero;
    for (int32_t id : {1, 2}) world.buffs.AddBuff(id);
    EXPECT_EQ(world.Hp(), 300) << "the same maximum: nothing changes";
    world.buffs.RemoveBuff(1);
    EXPECT_EQ(hero.mCurProp, hero.changeProp);
    EXPECT_EQ(hero.outlook->curModel(), 32);
    world.buffs.AddBuff(1);
    world.buffs.RemoveBuff(2);
    EXPECT_EQ(world.HpMax(), 500);
    hero.coreProp->SetProp("hpMax", 1200);
    world.buffs.RemoveBuff(1);
    EXPECT_EQ(hero.outlook->curModel(), 9);
    EXPECT_EQ(world.HpMax(), 1200) << "what the server has told meanwhile holds";
}

// Of several transformations the newest counts. What is left gives its look and its properties back.
TEST(CosplayBuffEffect, TheRemainingOneComesBack) {
    Monsters world;
    HeroData& hero = *world.hero;
    const int32_t BOTH = 1, BOTH_TOO = 2, LOOK = 7;    // monsters 1, 2 and 2
    struct {
        int32_t first, second, ended;
        int32_t model, hpMax;    // of what is left
    } cases[] = {{BOTH, LOOK, LOOK, 31, 500},
                 {BOTH, LOOK, BOTH, 32, 1000},
                 {LOOK, BOTH, BOTH, 32, 1000},
                 {BOTH, BOTH_TOO, BOTH_TOO, 31, 500},
                 {BOTH_TOO, BOTH, BOTH, 32, 1000}};
    for (auto& c : cases) {
        std::string place = Format("{0} {1} {2}", c.first, c.second, c.ended);
        for (int32_t id : {c.first, c.second}) world.buffs.AddBuff(id);
        world.buffs.RemoveBuff(c.ended);
        EXPECT_EQ(hero.outlook->curModel(), c.model) << place;
        EXPECT_EQ(hero.mCurProp->GetLongProp("hpMax"), c.hpMax) << place;
        EXPECT_EQ(hero.mCurProp == hero.coreProp, !world.buffs.IsHaveEffect(BuffEffectType::CosPlayProp)) << place;
        EXPECT_TRUE(world.buffs.mIsCosPlay) << place;
        world.buffs.ClearData();
        EXPECT_EQ(hero.outlook->curModel(), 9) << place;
        EXPECT_EQ(hero.mCurProp, hero.coreProp) << place;
        EXPECT_EQ(world.HpMax(), 1000) << place;
        EXPECT_FALSE(world.buffs.mIsCosPlay) << place;
    }
}

TEST(BuffEffect, LeavesNothingWhenAListenerEndsIt) {
    struct Ender : Living {
        BuffData* buffs;
        void On(VxData*) {
            for (int32_t id : {5, 6}) buffs->RemoveBuff(id);
        }
    } ender;
    Monsters world;
    HeroData& hero = *world.hero;
    ender.buffs = &world.buffs;
    world.buffs.AddBuff(6);
    for (VxData* node : std::initializer_list<VxData*>{hero.outlook.get(), world.buffs.notify.get()})
        node->Bind(Bind<&Ender::On>(&ender));
    world.buffs.AddBuff(6);    // given again: its first effects end
    EXPECT_FALSE(world.buffs.IsHaveBuff(6, 0) || world.buffs.IsHaveEffect(BuffEffectType::Stun));
    world.buffs.notify->UnBind(Bind<&Ender::On>(&ender));
    world.buffs.AddBuff(5);
    world.After(2);    // the monster's model is shown
    EXPECT_FALSE(world.buffs.IsHaveBuff(5, 0));
    EXPECT_EQ(hero.mCurProp, hero.coreProp);
    EXPECT_EQ(hero.outlook->curModel(), 9);
    EXPECT_EQ(world.HpMax(), 1000);
}

TEST(CosplayBuffEffect, TellsTheScriptsWhichValuesCount) {
    struct Scripts : Living {
        std::map<std::string, std::string> known;
        void On(VxData* bag) {
            for (auto& told : static_cast<PropData*>(bag)->GenAysnList()) known[told->key] = told->value.ToText();
        }
    } scripts;
    Monsters world;    // the hero's values are there before the scripts hear of them, as when he comes
    HeroData& hero = *world.hero;
    for (auto& bag : {hero.coreProp, hero.changeProp}) {
        bag->SetNotifyType(PropNotifyType::ALL);
        bag->Bind(Bind<&Scripts::On>(&scripts));
    }
    auto check = [&](const std::string& moment) {
        world.After(1);
        for (std::string name : {"hp", "hpMax", "level", "fightState"})
            EXPECT_EQ(scripts.known[name], hero.mCurProp->GetProp(name)->totalValue().ToText()) << name << moment;
    };
    for (int64_t team : {1, 3, 5}) {
        hero.coreProp->SetProp("teamId", team);
        world.buffs.AddBuff(1);
        check(" of the monster");
        EXPECT_EQ(scripts.known["teamId"], std::to_string(team)) << "monsters have none";
        hero.ParseProp({{"teamId", team + 1}});    // changes both
        for (int32_t hp : {60, 30}) {
            hero.coreProp->SetProp("hp", hp);
            EXPECT_EQ(scripts.known["hp"], std::to_string(hp)) << "the server tells it of the hero himself";
        }
        world.buffs.RemoveBuff(1);
        check(" of his own");
        EXPECT_EQ(scripts.known["teamId"], std::to_string(team + 1));
    }
}

// What he puts on, or becomes, as a monster is seen afterwards.
TEST(CosplayBuffEffect, HisOwnLookChangesMeanwhile) {
    Monsters world;
    SetTable("player", R"({"2":{"modelId":8}})");
    SetTable("magical_list", R"({"5":{"id":5, "showType":11, "profession":9, "model1":50},
                                 "6":{"id":6, "showType":11, "profession":31, "model1":60}})");
    OutLookData& outlook = *world.hero->outlook;
    world.buffs.AddBuff(1);
    outlook.ParseMagic({5}, true, true);
    EXPECT_EQ(outlook.leftWeaponID, 50);
    outlook.ParseMagic({6}, true, true);
    EXPECT_EQ(outlook.leftWeaponID, 0) << "made for the monster's model";
    for (int32_t model : {8, 12}) {
        world.buffs.AddBuff(1);
        if (model == 8) outlook.UpdateModelID(2);    // its profession
        else outlook.set_curModel(model);
        EXPECT_EQ(outlook.curModel(), 31);
        world.buffs.RemoveBuff(1);
        EXPECT_EQ(outlook.curModel(), model);
    }
    MonsterData* wolf = world.AddMonster(2);    // its own model is set when it gets its view
    wolf->SetMode(EntityMode::SINGLE);
    wolf->buffData->AddBuff(1);
    wolf->outlook->set_curModel(12);
    EXPECT_EQ(wolf->outlook->curModel(), 31);
    wolf->buffData->RemoveBuff(1);
    EXPECT_EQ(wolf->outlook->curModel(), 12);
}

TEST(CosplayBuffEffect, AnUnknownMonsterChangesNothing) {
    Monsters world;
    LogWatch log;
    world.buffs.AddBuff(3);
    EXPECT_EQ(log.text, "BuffData:Cosplay() can't find monsterID = 3 !!\n");
    EXPECT_FALSE(world.buffs.mIsCosPlay);
    EXPECT_EQ(world.hero->outlook->curModel(), 9);
    world.buffs.RemoveBuff(3);
    EXPECT_FALSE(world.buffs.IsHaveEffect(BuffEffectType::CosPlay));
}

TEST(CosplayBuffEffect, KeepsItsHpUntilTheServerTellsTheMonsters) {
    Monsters world;
    world.hero->SetMode(EntityMode::MULT);
    world.buffs.AddBuff(1, 1, 0, 9000, 0);
    EXPECT_EQ(world.hero->mCurProp, world.hero->changeProp);
    EXPECT_EQ(world.Hp(), 300);
    EXPECT_EQ(world.HpMax(), 1000);
}
