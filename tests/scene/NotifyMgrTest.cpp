#include "scene/NotifyMgr.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "data/DamageData.h"
#include "data/EntityHandlers.h"
#include "scene/SceneStage.h"

using namespace Orvane;

TEST(NotifyMgr, CreatesAndRemovesWhatDataAskFor) {
    SceneStage stage;
    EntityData* npc = stage.Add<NpcData, NpcCoreData>(EntityType::NPC, 7);
    int64_t old = stage.Create(EntityType::NPC);
    stage.Pass(1);
    auto follower = Make<FollowCoreData>();
    follower->etype = EntityType::FOLLOW;
    npc->createHandler->AddCreateData(follower);    // before NotifyMgr listens
    npc->delHandler->AddDelData(old);
    stage.scene.SendEvent(MgrEvent::OnDataBind, int64_t(7));
    EXPECT_EQ(npc->createHandler->GetFollowList(), std::vector{follower->id()});
    stage.Pass(1);
    EXPECT_FALSE(stage.scene.IsEntityExist(old));
    npc->createHandler->AddCreateData(Make<FollowCoreData>());    // without a type: no follower is created
    EXPECT_EQ(npc->createHandler->GetFollowList().size(), 1u);
}

TEST(NotifyMgr, TellsOfDamageThatConcernsTheHero) {
    SceneStage stage;
    stage.AddHero(1);
    stage.AddPlayer(2);
    FightData* monster = stage.AddMonster(3);
    stage.AddOwned<PetData, PetCoreData>(EntityType::PET, 4, 1);
    stage.AddOwned<PetData, PetCoreData>(EntityType::PET, 5, 2);
    for (int64_t id : {1, 3}) stage.scene.SendEvent(MgrEvent::OnDataBind, id);
    SetTable("scene", R"({"1":{"sceneName":"Cave"}})");
    SetTable("level", R"({"5001":{"sceneId":1, "singleScene":true}})");
    EventEar ear({54});
    struct {
        int64_t hitter;
        FightData* target;
        DamageType type;
        const char* told;
    } cases[] = {{1, monster, DamageType::CRIT, "OnRoleDamage(1,3,9,3,true) "},
                 {2, monster, DamageType::HURT, ""},
                 {4, monster, DamageType::HURT, "OnRoleDamage(4,3,9,1,true) "},
                 {5, monster, DamageType::HURT, ""},
                 {3, stage.scene.GetHeroData(), DamageType::CRIT, "OnRoleDamage(3,1,9,2,true) "},
                 {99, monster, DamageType::HURT, ""}};
    for (auto& c : cases) {
        c.target->damage->Trigger(c.type, c.hitter, 9, false);
        EXPECT_EQ(ear.TakeHeard(), c.told) << c.hitter;
    }
    EXPECT_TRUE(stage.scene.UpdateLevelData(5001, 0));
    monster->damage->Trigger(DamageType::HURT, 2, 9, false);
    EXPECT_EQ(ear.TakeHeard(), "OnRoleDamage(2,3,9,1,false) ") << "nobody else plays there";
}
