/*
 * Checks where a follower stands and when it can be seen. The fixture creates the owner first and
 * then sets the tables; Follow adds a follower to whoever is master at that moment, and MoveMaster
 * changes the owner's place, speed and state, which the follower only notices while Pass runs the
 * frames. The numbers of frames matter, because a follower doesn't look after its owner in every
 * one.
 */
#include "entities/FollowEntity.h"

#include "data/StateData.h"
#include "entities/Stage.h"

using namespace Orvane;

namespace {
struct FollowEntityTest : testing::Test, Stage {
    PlayerData* master = AddPlayer(7);

    FollowEntityTest() : Stage({}) {
        SetTable("config", R"({"followDis": 2, "guardFollow": 1})");
        // The rows differ in showType, which decides the place beside the owner; row 3 has none
        // and so falls back to a general one.
        SetTable("magical_list", R"({"1": {"id": 1, "showType": 22, "model1": 602},
                                     "2": {"id": 2, "showType": 98, "model1": 602},
                                     "3": {"id": 3, "model1": 602}})");
        master->set_isInHide(false);
    }
    FollowEntity& Follow(int64_t id, int32_t row) {
        auto core = Make<FollowCoreData>();
        core->etype = EntityType::FOLLOW;
        core->configID = row;
        core->belongID = master->id();
        core->set_id(id);
        auto& view = Show<FollowEntity>(Add(core));
        dynamic_cast<FollowData&>(*view.data()).set_isCanShow(true);
        return view;
    }
    void MoveMaster(float x, float speed, int32_t state) {
        master->coreData->set_position({x, 0, 0});
        master->coreProp->SetProp("speed", speed);
        master->stateData->set_state(state);
    }
};
}

TEST_F(FollowEntityTest, KeepsItsDistance) {
    auto& guard = Follow(20, 2);    // its place is 1 unit beside its owner
    MoveMaster(20, 5, EntityState::Run);
    // Eleven frames pass without a reaction and the twelfth moves the guard, so the test stops
    // just before and just after it.
    Pass(0.01, 11);
    EXPECT_EQ(guard.position().x, 0);
    Pass(0.01);
    EXPECT_EQ(guard.position().x, 21);    // too far behind: it is moved there at once
    MoveMaster(20.5f, 5, EntityState::Run);
    // The guard's place is now 21.5, only 0.5 away from where it stands. As long as the owner
    // runs, so small a gap isn't closed.
    Pass(0.01, 40);
    EXPECT_EQ(guard.position().x, 21);           // near enough: it stays
    MoveMaster(20.5f, 0, EntityState::Stand);    // the owner stands: its last speed counts
    Pass(0.02, 40);
    EXPECT_NEAR(guard.position().x, 21.5f, 0.01f);
    // The place is 25, a gap of 3.5, which is walked and not jumped. In 24 * 0.02 = 0.48 s a speed
    // of 5 gives at most 2.4, so it can't be past 23.9 yet; 0.8 s more are enough for the rest.
    MoveMaster(24, 5, EntityState::Run);
    Pass(0.02, 24);
    EXPECT_GT(guard.position().x, 22);
    EXPECT_LT(guard.position().x, 24);
    Pass(0.02, 40);
    EXPECT_NEAR(guard.position().x, 25, 0.02f);
}

TEST_F(FollowEntityTest, StandsBeforeItsMasterWithoutAPlaceOfItsOwn) {
    auto& follower = Follow(23, 3);
    MoveMaster(20, 5, EntityState::Run);
    Pass(0.01, 12);
    // The place is 2 ahead of the owner, as much as followDis.
    EXPECT_EQ(follower.position(), Vector3(20, 0, 2));
}

TEST_F(FollowEntityTest, IsHiddenWithItsMaster) {
    auto& follower = Follow(21, 1);
    auto& data = dynamic_cast<FollowData&>(*follower.data());
    // One frame has to pass first, as the follower takes over a change only when it is updated.
    auto isHidden = [&] {
        Pass(0.01);
        return data.isInHide();
    };
    EXPECT_FALSE(isHidden());
    master->set_isInHide(true);
    EXPECT_TRUE(isHidden());
    // Each reason is taken back before the next one is tried, so that each is seen to hide the
    // follower alone.
    master->set_isInHide(false);
    data.set_isAirWarShow(false);
    EXPECT_TRUE(isHidden());
    data.set_isAirWarShow(true);
    data.set_isCanShow(false);
    EXPECT_TRUE(isHidden());

    master = AddHero(8);    // the hero's followers are always shown, unless isAirWarShow is false
    auto& own = Follow(22, 1);
    auto& ownData = dynamic_cast<FollowData&>(*own.data());
    ownData.set_isCanShow(false);
    Pass(0.01);
    EXPECT_FALSE(ownData.isInHide());
    GlobalContext::sceneManager->UpdateFollowEntityVisible(false);
    Pass(0.01);
    EXPECT_TRUE(ownData.isInHide());
}
