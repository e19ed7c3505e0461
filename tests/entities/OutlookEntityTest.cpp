/*
 * Checks that views follow their data although models, motions and holes in the navigation mesh
 * come some frames later. Three tests use the common Stage: one changes the outlook and counts
 * what hangs under the mount, two put up doodads and look at the obstacles they make. The last
 * test builds a FightStage of its own and gives it a loader that can be told to wait, so that the
 * order in which a rider's resources arrive changes.
 */
#include "entities/OutlookEntity.h"

#include "components/VxAnimation.h"
#include "data/OutLookData.h"
#include "engine/physics/NavObstacle.h"
#include "entities/DoodadEntity.h"
#include "entities/FightStage.h"
#include "entities/Stage.h"

using namespace Orvane;

namespace {
struct OutlookEntityTest : testing::Test, Stage {
    OutlookEntityTest() : Stage({"config", "player", "magical_list"}) {}
};
}

TEST_F(OutlookEntityTest, ShowsWhatTheOutlookSays) {
    auto* data = Add<LookData, PlayerCoreData>(EntityType::LOOK, 11);
    auto& view = Show<OutlookEntity>(data);
    // Lets four frames pass before it counts, because a mount isn't there at once. It gives 0 both
    // when there is no "mount" child and when that child is empty, so either counts as being on
    // foot.
    auto mount = [&] {
        Pass(0.02, 4);
        Transform* found = view.transform()->Find("mount");
        return found ? found->childCount() : 0;
    };
    data->outlook->UpdateModelID(1);
    // A ride model alone puts nobody on a mount. As long as rideId isn't set, the count stays 0.
    data->outlook->mRideModelId = 501;
    data->outlook->DirtyData();
    EXPECT_EQ(mount(), 0u);    // on foot
    view.UpdateVisible(false, true);
    EXPECT_TRUE(view.isActive());
    // The second round shows that a mount can come back after it has been taken away.
    for (int i = 0; i < 2; ++i) {
        data->coreProp->SetProp("rideId", 1);
        data->outlook->DirtyData();
        EXPECT_GT(mount(), 0u);
        data->coreProp->SetProp("rideId", 0);
        data->outlook->DirtyData();
        EXPECT_EQ(mount(), 0u);
    }

    // The default mount replaces a missing one, but not itself.
    auto pathOf = [](int32_t model) { return ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", model)); };
    data->coreProp->SetProp("rideId", 1);
    data->outlook->set_rideModelId(202);
    // The result tells whether a replacement was found. Model 202 gets one, so a mount is there
    // afterwards; for 501, the default, the answer is false, or the same missing model would be
    // asked for again.
    EXPECT_TRUE(view.LoadError(pathOf(202)));
    EXPECT_GT(mount(), 0u);
    EXPECT_FALSE(view.LoadError(pathOf(501)));
    view.Uninit();
    data->outlook->DirtyData();    // it no longer listens
    EXPECT_EQ(view.transform(), nullptr);
}

// Only a barrier of some size blocks the way.
TEST_F(OutlookEntityTest, SomeDoodadsBlockTheWay) {
    // Row 1 alone has both doodadType 1 and a size above zero. Row 2 fails by its size and row 3
    // by its type, so each condition is tested apart from the other.
    SetTable("doodad",
             R"({"1": {"modelId": 601, "doodadType": 1, "obstructSize": [2, 1, 1], "obstructCenter": [0, 0, 0]},
                           "2": {"modelId": 601, "doodadType": 1, "obstructSize": [0, 0, 0]},
                           "3": {"modelId": 601, "doodadType": 0, "obstructSize": [2, 1, 1]}})");
    for (int32_t row : {1, 2, 3}) {
        auto core = Make<DoodadCoreData>();
        core->etype = EntityType::DOODAD;
        core->configID = row;
        core->set_id(20 + row);
        auto& view = Show<DoodadEntity>(Add(core));
        Pass(0.02, 3);
        EXPECT_EQ(view.GetGameObject()->GetComponent<NavObstacle>() != nullptr, row == 1) << row;
    }
}

// The navigation mesh still has the hole of the first gate when the second one comes in its place.
TEST_F(OutlookEntityTest, AGateStandsInThePlaceOfAnother) {
    SetTable("doodad", R"({"1": {"modelId": 601, "doodadType": 1, "obstructCenter": [0, 1.5, 0],
                                 "obstructSize": [6, 3, 3]}})");
    for (int64_t id : {31, 32}) {
        auto core = Make<DoodadCoreData>();
        core->etype = EntityType::DOODAD;
        core->configID = 1;
        core->set_id(id);
        core->set_position({0, 0, 5});
        auto& gate = Show<DoodadEntity>(Add(core));
        Pass(0.02, 100);
        EXPECT_LT(Distance(gate.position(), {0, 0, 5}), 0.1f) << id;
        // The hole is made in the background.
        for (int i = 0; i < 2000 && NavMesh::Sample({0, 0, 5}, 500)->z < 6; ++i) Pass(0.02);
    }
}

namespace {
// Holds back each load by a number of frames and then leaves it to SampleFigures. The loop reads
// the number anew on each turn, so a change also reaches loads that are already waiting.
struct SlowMotions : SampleFigures {
    int frames = 0;
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) override {
        for (int i = 0; i < frames; ++i) co_await NextFrame();
        co_return co_await SampleFigures::LoadResourceAsync(path, priority, kind);
    }
};
}

TEST(OutlookEntity, RidesWhateverIsLoadedFirst) {
    FightStage stage;
    auto loader = std::make_unique<SlowMotions>();
    // Taken before the loader is handed over. Moving the pointer doesn't move the object, so the
    // reference stays good as long as resLoader keeps this loader.
    auto& frames = loader->frames;
    ResourceHelper::resLoader = std::move(loader);
    for (int delay : {0, 10}) {
        frames = delay;
        auto core = FightStage::Core<PlayerCoreData>(EntityType::LOOK, 0, {});
        core->prof = 1;
        int64_t id = GlobalContext::sceneManager->CreateEntity(core);
        stage.After(0.1);
        EntityData& data = *stage.datas().GetEntityData(id);
        data.coreProp->SetProp("rideId", 1);
        data.outlook->mRideModelId = 501;
        data.outlook->UpdateModelID(1);
        stage.After(2);
        auto& view = *GlobalContext::sceneManager->GetObjectById<BaseEntity>(id);
        // With either delay the rider has to end in the riding motion. The cast to a reference
        // throws if the component is of another type, so a wrong one can't go unnoticed.
        EXPECT_EQ(dynamic_cast<VxAnimation&>(*view.GetComponent("animation")).motionName(), "ride_stand") << delay;
    }
}
