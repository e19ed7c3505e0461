/*
 * Checks the states of a player between scenes: a loss is reported once, and again only after a
 * completed return or a new login.
 */
#include "context/Whereabouts.h"

#include <gtest/gtest.h>

using namespace Orvane;
using Link = Whereabouts::Link;

TEST(Whereabouts, ALossIsToldOnceUntilThePlayerIsBack) {
    Whereabouts player;
    ASSERT_TRUE(player.Enter());
    EXPECT_TRUE(player.Lose());
    EXPECT_FALSE(player.Lose() || player.isInScene);
    player.Decide();
    player.Return();
    player.LogIn();    // the chain isn't over yet
    EXPECT_FALSE(player.Lose() || player.Enter());
    player.EndReturn();
    EXPECT_TRUE(player.Enter() && player.Lose());

    player.Leave();
    EXPECT_EQ(player.link(), Link::Leaving);
    EXPECT_FALSE(player.Lose());
    player.LogIn();
    EXPECT_TRUE(player.Lose());
}

TEST(Whereabouts, AGrantedSceneThatWasNeverShownIsAskedForAgain) {
    Whereabouts player;
    player.granted = 1002;
    EXPECT_EQ(player.AskAgain(), 1002);    // there is no other one
    EXPECT_EQ(player.granted, 1002);
    player.shown = 1001;
    EXPECT_EQ(player.AskAgain(), 1002);
    // AskAgain returns the granted scene and sets granted back to the one shown, 1001, so that
    // 1002 can be granted anew.
    EXPECT_EQ(player.granted, 1001);
}
