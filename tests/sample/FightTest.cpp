#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "data/EntityData.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "entities/BaseEntity.h"
#include "flow/ClientTypes.h"
#include "resources/PackageWriter.h"
#include "scene/SceneManager.h"
#include "server/SampleServers.h"

using namespace Orvane;

namespace {
// In real time, by which the servers live, too. False: it took a minute.
template <class F> bool PlayUntil(F isTrue) {
    for (double end = Clock::Stopwatch() + 60; Clock::Stopwatch() < end;) {
        Frame::Run();
        if (isTrue()) return true;
    }
    return false;
}

struct Deaths : Living {
    std::vector<int64_t> ids;
    void Hear(int64_t id) {
        EntityData* data = GlobalContext::sceneManager->GetEntityData(id);
        if (data && data->isDead) ids.push_back(id);
    }
};
}

// The client as ./run starts it, with nobody to help: its scripts lead the hero to a boar, and the server lets it die.
TEST(Fight, GoesFromTheLoginToTheDeathOfABoar) {
    std::string errors;
    Log::isOnConsole = false;
    Log::Subscribe([&](std::string text, std::string, LogKind kind) {
        if (kind == LogKind::Error || kind == LogKind::Exception) errors += text + "\n";
    });
    AddClientTypes();
    Screen::SetResolution(320, 180);    // nobody looks
    Graphics::Start(Output::Headless);
    PackageWriter("sample", App::packagePath).Write();
    SampleServers servers("sample", App::packagePath);
    Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
    Scenes::Load("loading");
    ASSERT_TRUE(PlayUntil([&] { return !servers.logic.requests("enterComplete").empty(); })) << errors;

    SceneManager& scene = *GlobalContext::sceneManager.get();
    Deaths fallen;
    scene.AddEvent(MgrEvent::OnDataUnBind, Bind<&Deaths::Hear>(&fallen));
    ASSERT_TRUE(PlayUntil([&] { return !fallen.ids.empty(); })) << "nobody has died" << errors;
    EXPECT_FALSE(scene.IsEntityExist(fallen.ids[0]));
    EXPECT_FALSE(servers.logic.requests("skill").empty()) << "the hero has fought";
    EXPECT_TRUE(PlayUntil([&] { return scene.IsEntityExist(fallen.ids[0]); })) << "it comes again";
    Frame::Quit();
    EXPECT_EQ(errors, "");
}
