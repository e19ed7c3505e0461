#include "core/VxSingleton.h"

#include <gtest/gtest.h>

#include "core/FrameSingleton.h"
#include "core/Singleton.h"
#include "engine/objects/Frame.h"

using namespace Orvane;

namespace {
std::string calls;

class Plain : public VxSingleton<Plain> {
public:
    void Init() override { calls += "init "; }
    void Loop() override { calls += "loop "; }
    void LateLoop() override { calls += "late "; }
    void Uninit() override { calls += "uninit "; }
};
class Ticked : public FrameSingleton<Ticked> {
public:
    void Init() override {
        FrameSingleton::Init();
        calls += "init ";
    }
    void Loop() override { calls += "loop "; }
    void LateLoop() override { calls += "late "; }
    void Breath() override { calls += "breath "; }
    void Uninit() override { calls += "uninit "; }
};
}

TEST(VxSingleton, LivesUnderManagersFromItsFirstUse) {
    Plain* plain = Plain::Instance();
    EXPECT_EQ(calls, "init ");
    EXPECT_EQ(plain->transform().parent()->object().name, "Managers");
    EXPECT_EQ(Plain::Instance(), plain);
    Frame::Run(0.01);
    EXPECT_EQ(calls, "init loop late ");
    DestroyNow(SceneObject::Find("Managers"));
    EXPECT_EQ(calls, "init loop late uninit ");
    EXPECT_FALSE(Plain::Exists());
    EXPECT_TRUE(Plain::Instance());    // another one
    Frame::Quit();
}

TEST(VxSingleton, TakesTheOneInTheSceneAndIgnoresDuplicates) {
    auto* mine = SceneObject::Create("mine")->AddComponent<Plain>();
    auto* other = SceneObject::Create("other")->AddComponent<Plain>();
    EXPECT_EQ(Plain::Instance(), mine);
    EXPECT_FALSE(SceneObject::Find("Managers"));
    DestroyNow(&other->object());
    EXPECT_EQ(calls, "init init uninit ");
    EXPECT_EQ(Plain::Instance(), mine);
    Frame::Quit();
}

TEST(FrameSingleton, TicksByItsPeriodUnlessPaused) {
    Ticked* ticked = Ticked::Instance();
    EXPECT_EQ(calls, "");
    ticked->ChangeFramePeriod(3);
    ticked->ChangeFramePeriod(0);    // ignored
    Frame::Run(0.01, 3);
    EXPECT_EQ(calls, "init breath loop late ");
    Frame::Run(0.01, 2);
    ticked->DoPauseLoop(true);
    Frame::Run(0.02, 5);
    ticked->DoPauseLoop(false);
    calls.clear();
    Frame::Run(0.001);    // goes on where it stopped
    EXPECT_EQ(calls, "loop late ");
    EXPECT_NEAR(ticked->GetDeltaTime(), 0.121, 1e-4);
    ticked->Delete();
    EXPECT_TRUE(Ticked::Exists());
    Frame::Run(0.001);
    EXPECT_FALSE(Ticked::Exists());
    EXPECT_TRUE(Ticked::Instance());    // another one
    Frame::Quit();
}

TEST(Singleton, ExistsFromItsFirstUse) {
    struct Thing : Singleton<Thing> {};
    EXPECT_FALSE(Thing::Exists());
    Thing* thing = Thing::Instance();
    EXPECT_TRUE(Thing::Exists() && Thing::Instance() == thing);
}
