/*
 * Checks how the scene treats player and hero data from frame to frame: which players are shown,
 * whether the hero's changes are told, and which mode a level gives him. SceneStage supplies the
 * scene; the tests change data, call Pass() so that the managers can react, and then look at the
 * result.
 */
#include "scene/DataMgr.h"

#include <gtest/gtest.h>

#include "data/BuffData.h"
#include "scene/SceneStage.h"

using namespace Orvane;

TEST(DataMgr, ShowsTheNearestPlayersUntilTheyLeave) {
    SceneStage stage;
    SetTable("config", R"({"maxPlayer":2})");
    stage.EnterScene();
    std::vector<PlayerData*> players;
    // Player 1 stands at x = 4 and player 4 at x = 1, so with room for two, players 3 and 4 are
    // shown.
    for (int i = 0; i < 4; ++i) players.push_back(stage.AddPlayer(i + 1, {float(4 - i), 0, 0}));
    auto shown = [&] {
        std::string names;
        for (auto* player : players)
            if (!player->isInHide()) names += std::to_string(player->id());
        return names;
    };
    stage.Pass(1);
    EXPECT_EQ(shown(), "34");
    players[0]->coreData->set_position({});    // nearer than the others
    stage.Pass(60);
    EXPECT_EQ(shown(), "34");
    // Frees a place, which goes to player 1 at distance 0 and not to player 2 at 3.
    players[2]->coreData->set_position({0, 0, -100});    // behind the camera
    stage.Pass(60);
    EXPECT_EQ(shown(), "14");
    EXPECT_EQ(stage.scene.GetInViewPlayerCount(), 2);
    // He must get his own place back; counting him as new would make three in view.
    players[0]->set_isInHide(true);    // like a player that has left and come back between two counts
    stage.Pass(60);
    EXPECT_EQ(shown(), "14");
    EXPECT_EQ(stage.scene.GetInViewPlayerCount(), 2);
}

TEST(DataMgr, TellsOfTheHeroWhileTheCameraLooksElsewhere) {
    SceneStage stage;
    stage.EnterScene();
    HeroData& hero = *stage.scene.GetHeroData();
    stage.scene.GetEntity(hero.id())->set_position({0, 0, -100});    // behind the camera
    stage.Pass(60);
    // Both must be false, or one of them could be the reason why the change is told.
    EXPECT_FALSE(hero.isInView || hero.IsSingleMode());
    Ear ear(hero.coreProp.get());
    hero.coreProp->SetProp("hp", int64_t(7));
    stage.Pass(60);
    EXPECT_GT(ear.Take(), 0);
}

TEST(DataMgr, SinglePlayerLevelsChangeTheHerosModeForATime) {
    SceneStage stage;
    SetTable("scene", R"({"1":{"sceneName":"Cave"}})");
    SetTable("level", R"({"5001":{"sceneId":1, "singleScene":true}, "5002":{"sceneId":1}, "5003":{"sceneId":1}})");
    auto enter = [&](int32_t level) {
        EXPECT_TRUE(stage.scene.UpdateLevelData(level, 0));
        stage.EnterScene();
        return stage.scene.GetHeroData()->GetMode();
    };
    EXPECT_EQ(enter(5002), EntityMode::MULT);
    EXPECT_EQ(enter(5001), EntityMode::SINGLE);
    EXPECT_EQ(enter(5003), EntityMode::MULT);
    enter(5001);
    // Leaving the level puts the earlier mode back only if the hero still has the one the level
    // gave him; a mode set in between stays.
    stage.scene.GetHeroData()->SetMode(EntityMode::NONE);    // as a script does
    EXPECT_EQ(enter(5002), EntityMode::NONE);
}
