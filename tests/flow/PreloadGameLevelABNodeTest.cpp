/*
 * Fills small tables for one world and checks the list of what to preload for it, with its order
 * and without doubles.
 */
#include <gtest/gtest.h>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "engine/objects/Frame.h"
#include "flow/StartChangeSceneFlowNode.h"
#include "net/LoginManager.h"
#include "support/Tables.h"

using namespace Orvane;

// A bullet leads to the next one, and that back to the first.
TEST(PreloadGameLevelAB, FindsWhatALevelNeeds) {
    GlobalContext::loginManager = LoginManager::Instance();
    PlayerInfo::player().prof = 2;
    SetTable("config", R"({"profCount":2})");
    SetTable("player", R"({"1":{"modelId":1},"2":{"modelId":2}})");
    std::string models;
    // Each prefab is named after its model's id, so M/5 in the result means row 5.
    for (int id = 1; id <= 9; ++id)
        models += Format(R"({0}"{1}":{"path":"M","modelPrefabName":"{1}"})", id > 1 ? "," : "", id);
    SetTable("model", "{" + models + "}");
    SetTable("frame_action",
             R"({"2":[{"actionEffect":[{"effectIds":[50]}],"audios":[{"audioId":60}],"bullet":[{"bulletId":7}]}]})");
    SetTable(
        "frame_bullet",
        R"({"7":{"durationEndBulletId":8,"hitTargetBulletId":0},"8":{"durationEndBulletId":0,"hitTargetBulletId":7}})");
    SetTable("effect", R"({"50":{"modelId":5},"51":{"modelId":6}})");
    SetTable("sound", R"({"60":{"soundPath":"hit"},"61":{"soundPath":"wind"}})");
    SetTable("world", R"({"1001":{"intoEffert":[51,51],"soundId":61}})");
    // Effect 51 is named twice but gives M/6 once. Players 1 and 2 give M/1 and M/2. Row 2 of
    // frame_action gives M/5 by effect 50, hit by audio 60, then bullet 7, which leads to 8; that
    // one points back to 7, where the walk must end. Sound 61 gives wind.
    EXPECT_EQ(Join(PreloadGameLevelABNode::GetPreloadList(1001), " "), "M/6 M/1 M/2 M/5 hit M/7 M/8 wind");
    EXPECT_TRUE(PreloadGameLevelABNode::GetPreloadList(-1).empty());
    Frame::Quit();
}
