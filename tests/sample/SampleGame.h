#pragma once
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "engine/system/Log.h"
#include "engine/system/Screen.h"
#include "pack/PackageWriter.h"
#include "scriptapi/ClientTypes.h"
#include "server/SampleServers.h"

namespace Orvane {

// The client as ./run starts it, without input, connected to the sample's servers.
struct SampleGame : testing::Test {
    std::string errors;
    std::unique_ptr<SampleServers> servers;

    // Runs frames in real time, since the servers do so, too. False if it took a minute.
    template <class F> static bool PlayUntil(F isTrue) {
        for (double end = Clock::Stopwatch() + 60; Clock::Stopwatch() < end;) {
            Frame::Run();
            if (isTrue()) return true;
        }
        return false;
    }
    void SetUp() override {
        Log::isOnConsole = false;
        Log::Subscribe([&](std::string text, std::string, LogKind kind) {
            bool isLateShader = text.find("isn't in the game's .shadervariants") != text.npos;
            if (kind == LogKind::Error || kind == LogKind::Exception || isLateShader) errors += text + "\n";
        });
        AddClientTypes();
        Screen::SetResolution(320, 180);    // a small picture is enough
        Graphics::Start(Output::Headless);
        PackageWriter("sample", App::packagePath).Write();
        servers = std::make_unique<SampleServers>("sample", App::packagePath);
        Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
        Scenes::Load("loading");
        ASSERT_TRUE(PlayUntil([&] { return Has("enterComplete"); })) << errors;
    }
    bool Has(std::string_view request) const { return !servers->logic.requests(request).empty(); }
    void TearDown() override {
        Frame::Quit();
        EXPECT_EQ(errors, "");
    }
};

}
