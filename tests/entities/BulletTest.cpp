/*
 * Lets bullets be shot on a fight stage and follows them until they are gone. Shoot hands a
 * bullet's data to its owner's createHandler, After lets time pass, and Bullets and Hp then tell
 * which bullets exist and whether a target was hurt. A bullet ends by hitting, by running out of
 * time, with its owner or for want of a config row.
 */
#include <gtest/gtest.h>

#include "data/AoiSkillData.h"
#include "entities/BulletEntity.h"
#include "entities/EntityUtil.h"
#include "entities/FightStage.h"

using namespace Orvane;
using S = EntityState;

namespace {
constexpr int32_t BOAR = 101, GORE = 3001;
constexpr int32_t EMBER = 5002, HALO = 98;    // 5003 follows EMBER
constexpr const char* ROWS = R"({
    "model": {"98": {"modelId": 98, "path": "Effect", "modelPrefabName": "halo.prefab", "modelScale": 1}},
    "frame_bullet": {"98": {"pathType": 2, "pathData": "[[0, false], []]", "duration": 100}}})";

struct BulletTest : testing::Test, FightStage {
    LogWatch log;
    FightData* owner;
    BulletTest() : FightStage(ROWS) { owner = Monster(BOAR, {0, 0, 0}, 0, Camp::Player); }

    // Reads owner at the time of the shot, so a test that puts another entity there shoots in its
    // name.
    int64_t Shoot(int32_t bullet, int32_t skill = GORE, int32_t etype = EntityType::BULLET) {
        auto core = Core<BulletCoreData>(etype, bullet, {0, 0.8f, 1});
        core->belongID = owner->id();
        core->skillID = skill;
        core->skillLvl = 1;
        owner->createHandler->AddCreateData(core);
        return core->id();
    }
    // Bullets of the type HERO_BULLET aren't listed.
    std::string Bullets() {    // rows of the bullets in the scene
        std::string ids;
        for (auto& [id, data] : datas().mEntityDatas)
            if (data->coreData->etype == EntityType::BULLET) ids += std::to_string(data->coreData->configID) + " ";
        return ids;
    }
};
}

TEST_F(BulletTest, FliesStrikesAndBursts) {
    FightData* target = Monster(BOAR, {0, 0, 7}, 180);
    int64_t life = Hp(target);
    Shoot(EMBER);
    After(0.3);
    EXPECT_EQ(Bullets(), "5002 ");
    EXPECT_EQ(Hp(target), life);
    // After 0.6 seconds it has struck, and 5003, the bullet that follows it, has taken its place.
    After(0.3);
    EXPECT_LT(Hp(target), life);
    EXPECT_EQ(Bullets(), "5003 ");
    After(0.3);
    EXPECT_EQ(State(target), S::Fly);
    EXPECT_GT(View(target).position().z, 8);    // knocked away from the attacker
    After(0.5);
    EXPECT_EQ(Bullets(), "");
    EXPECT_EQ(log.text, "");
}

TEST_F(BulletTest, BurstsWhenItsTimeIsOver) {
    // Nothing stands in its way, so only the end of its time can make it burst.
    Shoot(EMBER);
    After(0.95);
    EXPECT_EQ(Bullets(), "5003 ");
    After(0.8);
    EXPECT_EQ(Bullets(), "");
}

TEST_F(BulletTest, GoesWithItsOwnerAndFollowsHim) {
    int64_t halo = Shoot(HALO);
    After(0.2);
    View(owner).UpdateToPoint({3, 0, 4});
    After(0.1);
    auto* view = GlobalContext::sceneManager->GetObjectById<BulletEntity>(halo);
    ASSERT_TRUE(view);
    EXPECT_LT(Distance(view->position(), {3, 0, 4}), 0.1f);
    GlobalContext::sceneManager->RemoveEntity(owner->id());
    After(0.2);
    EXPECT_EQ(Bullets(), "");
}

TEST_F(BulletTest, GoesAtOnceWithoutItsRows) {
    Shoot(999);
    // The bullet's own row is there this time, but its skill has none.
    Shoot(EMBER, 999);
    After(0.2);
    EXPECT_EQ(Bullets(), "");
    EXPECT_TRUE(Contains(log.text, "bulletID = 999")) << log.text;
    EXPECT_TRUE(Contains(log.text, "skillID = 999")) << log.text;
}

TEST_F(BulletTest, OfTheHeroTellsTheServerWhomItHits) {
    HeroData* hero = AddHero(5);
    hero->set_isInHide(false);
    FightData* target = Monster(BOAR, {0, 0, 5}, 180);
    // In this mode the hit doesn't take life here: it is only noted in targetList, so the target's
    // life is the same at the end.
    target->SetMode(EntityMode::MULT);
    int64_t life = Hp(target);
    hero->set_camp(Camp::Player);
    owner = hero;
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnDataBind, hero->id());
    int64_t ember = Shoot(EMBER, GORE, EntityType::HERO_BULLET);
    After(0.1);
    FightData* bullet = datas().GetEntityData(ember)->AsFight();
    bullet->SetMode(EntityMode::MULT);
    After(0.1);
    EXPECT_EQ(EntityUtil::GetBullet(bullet->aoiSkillData->seed), -1);    // no target yet
    // The moment of the hit isn't fixed, so it is awaited in steps of 0.02 seconds, for 0.4 at
    // most.
    for (int i = 0; i < 20 && bullet->aoiSkillData->targetList.empty(); ++i) After(0.02);
    EXPECT_EQ(EntityUtil::GetBullet(bullet->aoiSkillData->seed), EMBER);
    EXPECT_EQ(bullet->aoiSkillData->targetList, std::vector{target->id()});
    EXPECT_EQ(Hp(target), life);
}
