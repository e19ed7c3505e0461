/*
 * Puts a drop and pieces of loot on a test stage, lets time pass in short steps and checks where
 * they end up. The fixture is also the Stage, so the tests call its helpers directly: Add takes
 * the data, Show gives the view of it and Pass moves time on. The log watcher lives as long as the
 * fixture, and both tests end by expecting it to have heard nothing.
 */
#include "entities/DropEntity.h"
#include "entities/LootEntity.h"
#include "entities/Stage.h"

using namespace Orvane;

namespace {
struct ItemEntityTest : testing::Test, Stage {
    LogWatch log;
    ItemEntityTest() : Stage({"loot_type", "goods_type"}) {}

    LootData* AddLoot(int64_t id, int32_t row, const std::string& param, int64_t picker) {
        auto core = Make<LootCoreData>();
        core->etype = EntityType::LOOT;
        core->configID = row;
        core->set_id(id);
        // Shared by all cases, so that an x of 2 later means the loot has come down and stayed
        // there.
        core->targetPos = {2, 0, 0};
        core->param = param;
        core->traceEid = picker;
        return dynamic_cast<LootData*>(Add(core));
    }
};
}

TEST_F(ItemEntityTest, ADropSlidesToItsPlaceAndFacesTheCamera) {
    login().mapId = 1001;
    SetTable("world", R"({"1001": {"cameraParameter": [30, 0, 0, 0]}})");
    auto core = Make<DropCoreData>();
    core->etype = EntityType::DROP;
    core->configID = 1;
    core->set_id(5);
    // This is where the slide ends, not where it begins: the view is still at the origin when it
    // is first shown.
    core->set_position({4, 0, 0});
    auto& drop = Show<DropEntity>(Add(core));
    drop.data()->isInView = false;    // it slides although it isn't in view
    EXPECT_EQ(drop.position(), Vector3(0, 0, 0));
    Pass(0.1);
    EXPECT_GT(drop.position().x, 0);
    EXPECT_LT(drop.position().x, 4);
    Pass(0.1, 4);
    EXPECT_NEAR(drop.position().x, 4, 0.01f);
    ASSERT_TRUE(drop.transform());
    // The yaw follows from the first camera parameter: 180 - 30 = 150.
    EXPECT_NEAR(ToEuler(drop.transform()->rotation()).y, 150, 0.1f);
    drop.UpdateVisible(false, true);
    EXPECT_TRUE(drop.isActive());
    drop.Uninit();
    EXPECT_EQ(log.text, "");
}

// Loot follows the player who picks it up, and is Overdue once it has arrived or can't fly.
TEST_F(ItemEntityTest, LootFliesToItsPicker) {
    const char* flight = "[[11, true], [8, 0, 0, 0.3, 0]]";
    PlayerData* picker = AddPlayer(7, {6, 0, 0});
    struct {
        int32_t row;
        const char* param;
        int64_t picker;
        LootState state;
        float x;
    } cases[] = {{1, flight, 7, LootState::Overdue, 9},    // as a model
                 {2, flight, 7, LootState::Overdue, 9},    // as an effect, once the model has faded
                 {1, flight, 0, LootState::Overdue, 2},    // nobody picks it up: it stays where it is
                 {1, "", 7, LootState::Alive, 2},         {1, "[[99, true], []]", 7, LootState::Overdue, 2},
                 {1, "no path", 7, LootState::Overdue, 2}};
    int64_t id = 100;
    for (auto& c : cases) {
        picker->coreData->set_position({6, 0, 0});
        LootData* data = AddLoot(++id, c.row, c.param, c.picker);
        auto& loot = Show<LootEntity>(data);
        Pass(0.1, 6);
        EXPECT_GT(loot.position().y, 1) << c.param;    // it jumps out
        Pass(0.1, 14);
        EXPECT_NEAR(loot.position().x, 2, 0.01f);
        EXPECT_EQ(data->mLootStateHandler->State(), LootState::Alive);
        // The loot already lies at x 2 when its picker moves from 6 to 9. Ending near 9 therefore
        // shows that it flies to where he is now, since the tolerance of 0.4 leaves out his former
        // place.
        picker->coreData->set_position({9, 0, 0});
        Pass(0.1, 40);
        EXPECT_EQ(data->mLootStateHandler->State(), c.state) << c.param;
        EXPECT_NEAR(loot.position().x, c.x, 0.4f) << c.param;
        EXPECT_FALSE(loot.IsShowName());
        loot.Uninit();
        // Checked after Uninit and over the models of earlier cases too, so a child that is left
        // inactive fails the test even if a later case made the next model.
        for (auto& model : models->made) EXPECT_TRUE(model->transform.GetChild(0)->object().activeSelf()) << c.row;
    }
    EXPECT_EQ(log.text, "");
}
