#include <gtest/gtest.h>

#include "base/File.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Picture.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "flow/FlowManager.h"
#include "pack/PackageWriter.h"
#include "scriptapi/ClientTypes.h"
#include "server/SampleServers.h"
#include "support/Cdn.h"
#include "support/LoadingScene.h"

using namespace Orvane;

namespace {
// The colour at a point of the screen as red, green and blue. x and y are from 0 to 1, measured from the upper left.
std::array<int, 3> ColorAt(const Picture& picture, double x, double y) {
    size_t at = (size_t(y * picture.height) * size_t(picture.width) + size_t(x * picture.width)) * 4;
    return {picture.pixels[at], picture.pixels[at + 1], picture.pixels[at + 2]};
}
}

// The client as ./run starts it: its scripts log in without input. On a phone everything is downloaded first.
struct Road : testing::TestWithParam<Platform> {};
INSTANTIATE_TEST_SUITE_P(Of, Road, testing::Values(Platform::WindowsPlayer, Platform::Android),
                         [](auto& info) { return info.param == Platform::Android ? "Phone" : "Desktop"; });

TEST_P(Road, LeadsFromTheFirstSceneIntoTheGame) {
    App::platform = GetParam();
    std::string errors;
    Log::isOnConsole = false;
    Log::Subscribe([&](std::string text, std::string, LogKind kind) {
        if (kind == LogKind::Error || kind == LogKind::Exception) errors += text + "\n";
    });
    AddClientTypes();
    Graphics::Start(Output::Headless);
    PackageWriter("sample", App::packagePath).Write();
    SampleServers servers("sample", App::packagePath);
    Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
    Scenes::Load("loading");

    auto isIn = [](const char* scene) { return Scenes::active()->name == scene && Scenes::active()->isLoaded; };
    RunUntil([&] { return SceneObject::Find("reswindow_new") != nullptr; });
    Frame::Run(0.02, 2);
    auto loading = ColorAt(Graphics::Capture(), 0.68, 0.42);
    EXPECT_GT(loading[1], 220) << "the sun of the loading picture";

    RunUntil([&] { return isIn("WorldDusk") && !servers.logic.requests("enterComplete").empty(); });
    RunUntil([] { return GlobalContext::flowManager->isHeroShow(); });    // until the loading window is closed
    Frame::Run(0.02, 100);                                                // and its picture has faded
    Picture game = Graphics::Capture();
    auto grass = ColorAt(game, 0.2, 0.9), sky = ColorAt(game, 0.9, 0.05);
    EXPECT_TRUE(grass[1] > grass[0] && grass[1] > grass[2]) << "grass";
    EXPECT_TRUE(sky[2] > sky[1]) << "an evening sky";

    ASSERT_EQ(servers.logic.requests("createPlayer").size(), 1u);
    EXPECT_EQ(servers.logic.requests("createPlayer")[0]["name"].text(), PlayerInfo::player().name);
    EXPECT_EQ(servers.logic.requests("tryScene")[0]["sceneId"].ToInt(), 1001);
    EXPECT_FALSE(GlobalContext::flowManager->isChangingScene());

    GlobalContext::appMgr->Relogin(true);    // the same way again, once the player has pressed the button
    RunUntil([] { return SceneObject::Find("msgPanel") != nullptr; });
    ConfirmPanel();
    RunUntil([&] { return isIn("WorldDusk") && servers.logic.requests("enterComplete").size() == 2; });
    EXPECT_EQ(servers.logic.requests("createPlayer").size(), 1u);
    EXPECT_EQ(servers.logic.requests("logout").size(), 1u);
    Frame::Quit();
    RunUntil([&] { return servers.logic.requests("logout").size() == 2; });
    EXPECT_EQ(errors, "");
}
