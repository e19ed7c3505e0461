#include <algorithm>

#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/objects/SceneObject.h"
#include "sample/SampleGame.h"

using namespace Orvane;

// The scene stays when the client connects again, so the scripts must take away their old screen themselves.
using Reconnect = SampleGame;
TEST_F(Reconnect, LeavesOneScreen) {
    auto countScreens = [] {
        const auto& children = SceneObject::Find("PopupLayer")->transform.children();
        return std::ranges::count_if(children, [](auto* child) { return child->object().name == "screen"; });
    };
    ASSERT_TRUE(PlayUntil([&] { return countScreens() == 1; }));
    Ref<SceneObject> old = &SceneObject::Find("PopupLayer")->transform.Find("screen")->object();
    servers->logic.Drop();
    ASSERT_TRUE(PlayUntil([] { return !GlobalContext::appMgr->isLoadComplete(); })) << "the loss is told";
    GlobalContext::appMgr->Reconnect();
    ASSERT_TRUE(PlayUntil([&] { return servers->logic.requests("enterComplete").size() == 2; })) << errors;
    EXPECT_TRUE(PlayUntil([] { return GlobalContext::appMgr->isLoadComplete(); }));
    EXPECT_TRUE(PlayUntil([&] { return !old; }));
    EXPECT_EQ(countScreens(), 1);
}
