/*
 * Plays pets and a deputy on a fight stage. The fixture makes a hero and a fox that belongs to
 * him; the tests then move the hero through his data, change his speed or add other entities, and
 * let time pass with After before they measure. Distances are taken between the fox's view and the
 * hero's data, as he has no view.
 */
#include <gtest/gtest.h>

#include "core/GlobalConstant.h"
#include "entities/FightStage.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
// A fox and its owner, which has no view.
struct PetTest : testing::Test, FightStage {
    HeroData* master = AddHero(5);
    FightData* fox;
    // The owner comes first, because a pet stays hidden until its owner is known. belongID has to
    // be his id, 5.
    PetTest() {
        master->coreProp->SetProp("speed", 5.0f);
        master->set_isInHide(false);
        auto core = Core<PetCoreData>(EntityType::PET, 1, {1, 0, -1});
        core->belongID = 5;
        int64_t id = GlobalContext::sceneManager->CreateEntity(core);
        After(0.3);
        fox = datas().GetEntityData(id)->AsFight();
    }
    void MoveMaster(const Vector3& place) { master->coreData->set_position(place); }
    float Away() { return Distance(View(fox).position(), master->coreData->position()); }
};
}

TEST_F(PetTest, StaysBehindItsMaster) {
    After(0.5);
    // The fox was put at {1, 0, -1}, and the root of 1 + 1 is 1.41: it hasn't moved from there.
    EXPECT_NEAR(Away(), 1.41f, 0.05f);
    EXPECT_GT(View(fox).forward().z, 0.5f);    // it looks at its owner
    MoveMaster({0, 0, 10});
    After(0.5);
    EXPECT_EQ(State(fox), EntityState::Run);
    master->coreProp->SetProp("speed", 0.0f);    // its owner stands
    After(4);
    EXPECT_LT(Away(), 4.5f);
    EXPECT_GT(Away(), 1);
    // The fox was within 4.5 of its owner, so it has at least 30 - 4.5 - 2.5 = 23 units to cover
    // in 0.4 seconds. Running after him wouldn't be enough.
    MoveMaster({0, 0, 40});
    After(0.4);
    EXPECT_LT(Away(), 2.5f);
}

TEST_F(PetTest, ComesToAMasterWhoHasNotWalkedYet) {
    master->coreProp->SetProp("speed", 0.0f);
    auto core = Core<PetCoreData>(EntityType::PET, 1, {0, 0, -9});
    core->belongID = 5;
    int64_t id = GlobalContext::sceneManager->CreateEntity(core);
    After(4);
    // It began 9 units behind its owner and has to come within 4.5, the same distance as in the
    // test above, although his speed has been 0 since before it was made.
    EXPECT_GT(datas().GetEntityData(id)->coreData->position().z, -4.5f);
}

TEST_F(PetTest, WhoseMasterIsUnknownTellsTheLogOnce) {
    GlobalConstant::IS_SHOW_LOG = true;
    LogWatch log;
    auto core = Core<PetCoreData>(EntityType::PET, 1, {});
    core->belongID = 77;
    int64_t id = GlobalContext::sceneManager->CreateEntity(core);
    After(0.5);
    std::string line = "Pet " + std::to_string(id) + " stays hidden until its owner 77 is known.\n";
    // Splitting at the line gives one piece more than there are lines: two pieces mean that it was
    // written once, three would mean twice.
    EXPECT_EQ(Split(log.text, line).size(), 2u) << log.text;
}

TEST_F(PetTest, NeverDies) {
    fox->coreData->behitBox->Damage({{}, 9, 1000, EntityType::MONSTER});
    After(1);
    EXPECT_EQ(Hp(fox), 1);
    EXPECT_EQ(State(fox), EntityState::Stand);
}

TEST_F(PetTest, ADeputyShootsForItsPlayer) {
    auto core = Core<DeputyCoreData>(EntityType::DEPUTY, 1, {5, 0, 0});
    core->prof = 2;
    core->propExtras.Set("hpMax", int64_t(300));
    int64_t id = GlobalContext::sceneManager->CreateEntity(core);
    FightData* boar = Monster(101, {5, 0, 7}, 180);
    FightData* deputy = datas().GetEntityData(id)->AsFight();
    EXPECT_EQ(Hp(deputy), 300);
    int64_t life = Hp(boar);
    EXPECT_TRUE(View(deputy).UseSkill(2001, 1, boar->id(), false));
    After(1.2);
    EXPECT_EQ(Hp(boar), life);    // the setting for effects also hides bullets of other entities
    // The next shot has the same skill and target as the one that did no harm, so the difference
    // in the boar's life comes from these settings.
    GlobalContext::performManager->mIsShowEffect = true;
    PerformManager::MAX_EFFECT = 99;
    EXPECT_TRUE(View(deputy).UseSkill(2001, 1, boar->id(), false));
    After(1.2);
    EXPECT_LT(Hp(boar), life);
}
