#include "data/AoiSkillData.h"

#include <gtest/gtest.h>

#include "support/World.h"

using namespace Orvane;

TEST(AoiSkillData, AsksForStaleTargets) {
    World world;
    auto* hero = world.AddHero(1);
    world.AddMonster(5);
    world.AddMonster(6)->mCurProp->SetReqTime();
    hero->aoiSkillData->QueryTargets({0, 5, 6, 7}, *hero);
    EXPECT_EQ(hero->aoiSkillData->targetList, (std::vector<int64_t>{0, 5, 6}));
    EXPECT_FALSE(hero->mCurProp->CanReq() || world.datas().GetEntityData(5)->mCurProp->CanReq());
    hero->aoiSkillData->QueryTargets({}, *hero);
    EXPECT_TRUE(hero->aoiSkillData->targetList.empty());
}
