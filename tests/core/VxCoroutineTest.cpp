#include "core/VxCoroutine.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/objects/Frame.h"
#include "engine/system/Waits.h"

using namespace Orvane;

namespace {
std::string done;
struct Note : VxCoroutine::IQueueCmd {
    explicit Note(std::string text, bool again = false) : text(std::move(text)), again(again) {}
    void Execute() override {
        done += text;
        if (again) VxCoroutine::Instance()->AddCmd(std::make_unique<Note>("+"), false);
    }
    std::string text;
    bool again;
};
Task<> Count(int frames) {
    while (frames-- > 0) {
        done += ".";
        co_await NextFrame();
    }
    done += "!";
}
}

TEST(VxCoroutine, RunsTheCommandsOfOtherThreads) {
    VxCoroutine& host = *VxCoroutine::Instance();
    std::thread([&] {
        for (auto text : {"a", "b"}) host.AddCmd(std::make_unique<Note>(text), true);
        for (auto text : {"1", "2", "3"}) host.AddCmd(std::make_unique<Note>(text, *text == '2'), false);
    }).join();
    Frame::Run(0.01);
    EXPECT_EQ(done, "a123+");    // what a command adds runs in the same frame
    Frame::Run(0.01);
    EXPECT_EQ(done, "a123+b");
    Frame::Quit();
}

TEST(VxCoroutine, DestroysOneObjectAFrameTheNewestFirst) {
    Ref<SceneObject> objects[3];
    for (auto& object : objects) VxCoroutine::Instance()->SafeDestroy(object = SceneObject::Create("object"));
    DestroyNow(objects[1]);
    Frame::Run(0.01);
    EXPECT_TRUE(objects[0] && !objects[2]);
    Frame::Run(0.01);
    EXPECT_TRUE(objects[0]);
    Frame::Run(0.01);
    EXPECT_FALSE(objects[0]);
    Frame::Quit();
}

TEST(VxCoroutine, HostsRoutinesAsLongAsItLives) {
    EXPECT_FALSE(VxCoroutine::Execute([] { return Count(1); }));
    EXPECT_EQ(done, "");
    VxCoroutine::Instance()->AddCmd(std::make_unique<Note>("never"), false);
    EXPECT_TRUE(VxCoroutine::Execute([] { return Count(1); }));
    Ref<Routine> stopped = VxCoroutine::Execute([] { return Count(9); });
    VxCoroutine::Execute([] { return Count(99); });
    stopped->Stop();
    DestroyNow(SceneObject::Find("Managers"));
    Frame::Run(0.01, 3);
    EXPECT_EQ(done, "...");
    Frame::Quit();
}
