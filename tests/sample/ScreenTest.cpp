#include "context/GlobalContext.h"
#include "engine/widgets/Text.h"
#include "sample/SampleGame.h"
#include "script/LuaManager.h"

using namespace Orvane;

namespace {
bool IsShown(std::string_view words) {
    for (Text* text : SceneObject::FindAllByType<Text>())
        if (text->text() == words) return true;
    return false;
}
}

// The servers go on telling the hero's real life, so the test sets it again in each frame.
using GameScreen = SampleGame;
TEST_F(GameScreen, TellsOfTheHerosFallOnlyUntilHeWakes) {
    auto live = [](const char* share) {
        GlobalContext::luaManager->TestDoString(
            Format("local hero = require('World').hero "
                   "if hero and hero.fullLife then hero.life = hero.fullLife * {0} end",
                   share));
    };
    EXPECT_TRUE(PlayUntil([&] { return live("0"), IsShown("You have fallen"); }));
    EXPECT_TRUE(PlayUntil([&] { return live("1"), !IsShown("You have fallen"); }));
}
