/*
 * Checks how received messages are handed on in portions and how the loss of a link is told to the
 * game. Received data waits until RecvData passes it to the callback given to Connect; a loss
 * comes out as events, which the tests collect.
 */
#include "net/NetworkManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "engine/objects/Frame.h"
#include "support/Client.h"
#include "support/Online.h"

using namespace Orvane;

TEST(NetworkManager, HandsOnSoManyMessagesAtATime) {
    Online online;
    auto& network = *GlobalContext::networkManager;
    size_t heard = 0, cleanAt = 0;
    network.Connect(
        "127.0.0.1", online.logicServer.port(),
        [&](const Bytes& buff) {
            // Sizes run from 0 to 6 and begin again, so a lost or swapped message shows, and empty
            // ones have to arrive too.
            EXPECT_EQ(buff.size(), heard++ % 7);
            if (heard == cleanAt) network.DoClean();
        },
        false);
    auto receive = [&](size_t count) {
        for (size_t i = 0; i < count; ++i) network.OnRecvDataEvent(Bytes(i % 7));
    };
    receive(600);
    network.RecvData();
    // One call hands on 501 of the 600 and leaves 99 for the next.
    EXPECT_EQ(heard, 501u);
    network.RecvData();
    EXPECT_EQ(heard, 600u);

    heard = 0;
    cleanAt = 3;
    receive(9);
    // The third callback cleans up from within RecvData; the six messages behind it must not come
    // any more.
    network.RecvData();
    EXPECT_EQ(heard, 3u);
}

TEST(NetworkManager, TellsOnceThatTheLinkIsLost) {
    Clock::Set(1000, 0);
    Online online;
    online.EnterGame();
    GlobalContext::currContextType = GlobalContext::ContextType::Game;
    auto& network = *GlobalContext::networkManager;
    auto& app = *GlobalContext::appMgr;
    EventEar ear({VxEventType::OnShowOrHideWaitCircle, VxEventType::OnNetError});
    auto restore = [&] {
        ear.TakeHeard();
        online.Connect();
        app.set_isLoadComplete(true);
    };
    auto pauseFor = [&](double seconds) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnPause, ValueList{});
        Clock::Advance(seconds);
        GlobalContext::eventDispatcher->Execute(VxEventType::OnResume, ValueList{});
    };
    restore();
    // The clock stands at 1000, so a pause time of 0 that was never set would look like a sleep
    // far beyond the 160 seconds that cut the link.
    GlobalContext::eventDispatcher->Execute(VxEventType::OnResume, ValueList{});    // it never slept
    pauseFor(159);
    EXPECT_TRUE(network.IsConnected());
    pauseFor(160);
    EXPECT_FALSE(network.IsConnected());
    EXPECT_EQ(ear.TakeHeard(), "OnNetError(-100) OnShowOrHideWaitCircle(false,) ");

    restore();
    online.logicServer.Drop();
    EXPECT_TRUE(Online::Wait([&] { return !app.isLoadComplete(); }));
    // The loss was told already, so this second look adds no event.
    network.CheckNet();
    EXPECT_EQ(ear.TakeHeard(), "OnShowOrHideWaitCircle(true,) OnNetError(-100) OnShowOrHideWaitCircle(false,) ");
}

TEST(ConnectParams, NamesTheDoor) {
    // 12 goes before the serverId, while 0 and a text that is no number fall back to it.
    struct {
        const char *serverId, *masterId, *door;
    } cases[] = {{"3", "0", "server3"}, {"3", "12", "server12"}, {"3", "none", "server3"}};
    for (auto& c : cases) {
        ConnectParams params;
        params.serverId = c.serverId;
        params.masterId = c.masterId;
        EXPECT_EQ(params.GetDoor(), c.door);
    }
}
