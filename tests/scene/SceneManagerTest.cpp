#include "scene/SceneManager.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "context/BaseMgr.h"
#include "scene/SceneStage.h"

using namespace Orvane;

namespace {
std::string NamesOf(const std::vector<std::shared_ptr<BaseMgr>>& managers) {
    std::string names;
    for (auto& manager : managers) names += manager->name() + " ";
    return names;
}

struct Witness : BaseMgr {
    std::string* seen;
    Witness(SceneManager& scene, std::string name, std::string* seen) : BaseMgr(scene, std::move(name)), seen(seen) {}
    void OnBefore() override { *seen += "-" + mName; }
    void OnAfter() override { *seen += "+" + mName; }
    void OnLoop() override {
        *seen += mName;
        if (mName == "a") throw std::runtime_error("a fails");
    }
};
}

TEST(SceneManager, MakesItsManagersInOrder) {
    SceneStage stage;
    EXPECT_EQ(NamesOf(stage.scene.mManagers),
              "SceneMgr LightMgr HudMgr EntityMgr DataMgr NotifyMgr TouchMgr ResourceMgr "
              "HeroMgr NewVoiceMgr AoiMgr PushMgr ");
}

TEST(SceneManager, ListensToNoServerWithoutANetwork) {
    GlobalConstant::IS_NETWORK = false;
    SceneStage stage;
    EXPECT_EQ(NamesOf(stage.scene.mManagers),
              "SceneMgr LightMgr HudMgr EntityMgr DataMgr NotifyMgr TouchMgr ResourceMgr HeroMgr ");
    EXPECT_EQ(stage.scene.mAoiMgr, nullptr);
}

TEST(SceneManager, CallsThemAroundAChangeAndWhenOneFails) {
    SceneStage stage;
    std::string seen;
    stage.scene.mManagers = {Make<Witness>(stage.scene, "a", &seen), Make<Witness>(stage.scene, "b", &seen)};
    stage.scene.mBeforeMgr = {Make<Witness>(stage.scene, "c", &seen)};
    stage.scene.DoChangeBefore();
    stage.scene.DoChangeAfter();
    stage.Pass(1);
    EXPECT_EQ(seen, "-b-a-c+a+b+cabc");
}

TEST(SceneManager, EventsBelow500AreGlobalToo) {
    SceneStage stage;
    EventEar ear({499, 500});
    struct Listener : Living {
        int count = 0;
        void On(int64_t) { ++count; }
        void OnPlace(float, float, float z) { count += z == 0 ? 10 : 100; }
    } listener;
    for (int id : {499, 500}) {
        stage.scene.AddEvent(MgrEvent(id), Bind<&Listener::On>(&listener));
        stage.scene.AddEvent(MgrEvent(id), Bind<&Listener::OnPlace>(&listener));
        stage.scene.SendEvent(MgrEvent(id), int64_t(id));
        stage.scene.SendEvent(MgrEvent(id), 1.0f, 2.0f);
    }
    EXPECT_EQ(listener.count, 22);
    EXPECT_EQ(ear.TakeHeard(), "(499) ");    // an event without an enumerator
}
