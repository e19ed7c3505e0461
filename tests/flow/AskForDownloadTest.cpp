/*
 * Changes the network while the download question is open and checks that the hint under the
 * question and the visibility of the button follow App::findReach. Labels, managers and the
 * loading scene are set up before Show; the returned ask is done after the tap on the button.
 */
#include "flow/AskForDownload.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/ResourceDefine.h"
#include "engine/objects/Frame.h"
#include "engine/widgets/Text.h"
#include "platform/PlatformManager.h"
#include "resources/LangManager.h"
#include "support/LoadingScene.h"
#include "support/TextLoader.h"

using namespace Orvane;

TEST(AskForDownload, FollowsTheNetworkUntilThePlayerAgrees) {
    // The keys are numbers of hints: the cases below expect 32 for the carrier, 33 for the local
    // network and 37 for none.
    TextLoader::Use().labels["config_msg_cn"].Set("msg", R"({"32":"carrier","33":"wifi","37":"none"})");
    ResourceDefine::hintDefines = {"msg"};
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::langManager = LangManager::Instance();
    GlobalContext::platformManager = PlatformManager::Instance();
    GlobalContext::langManager->DoLoad();
    Frame::Run(0.01, 3);
    OpenLoadingScene();

    auto ask = AskForDownload::Show("Download?", "Now");
    auto* panel = SceneObject::Find("msgPanel");
    ASSERT_TRUE(panel);
    auto& button = panel->transform.Find("btnPanel/sureBtn")->object();
    EXPECT_EQ(button.GetComponentInChildren<Text>()->text(), "Now");
    struct {
        Reach reach;
        const char* text;
        bool mayAgree;
    } cases[] = {{Reach::Carrier, "Download?\ncarrier", true},
                 {Reach::None, "Download?\nnone", false},
                 {Reach::LocalNetwork, "Download?\nwifi", true}};
    for (auto& c : cases) {
        App::findReach = [&] { return c.reach; };
        Frame::Run(0.01, 2);
        EXPECT_EQ(panel->transform.Find("msgText")->object().GetComponent<Text>()->text(), c.text);
        // Without a network the button is hidden. The local network stands last among the cases,
        // so that the button is back for the tap.
        EXPECT_EQ(button.activeSelf(), c.mayAgree);
    }
    Tap(button);
    EXPECT_TRUE(ask.IsDone());
}
