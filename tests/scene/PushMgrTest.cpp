#include "scene/PushMgr.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "context/Whereabouts.h"
#include "data/FeatureData.h"
#include "flow/ChangeController.h"
#include "scene/SceneStage.h"

using namespace Orvane;

namespace {
enum { CHANGE_SCENE = 105, REVISE = 119, DAMAGE = 122, FIGHT_BACK = 141, FEATURES = 143 };

// The hero attacks monster 7 with three hit boxes, in the first, third and fifth frame after the attack.
struct Strikes : SceneStage {
    Strikes() {
        SetTable("frame_bullet", R"({"9":{"checkBox":[{"time":0}], "hitBox":[{"time":0.17, "hurtRate":0.2},
                                         {"time":0.24, "hurtRate":0.3}, {"time":0.31, "hurtRate":0.5}]}})");
        EnterScene();
        AddMonster(7);
    }
    void Strike(const char* record) {
        Push(DAMAGE, "EntityDamage", Format(R"({{"eid":50, "step":1, "bullet":9, "list":[{0}]}})", record));
    }
};
}

TEST(PushMgr, HandlesOneOfEachTypeInAFrame) {
    SceneStage stage;
    stage.EnterScene();
    for (int id = 7; id < 10; ++id) stage.Push(FIGHT_BACK, "AddFightBack", Format(R"({{"eid":{0}}})", id));
    stage.Tell(*stage.scene.mPushMgr, &PushMgr::PushEvent, 200, "?");    // isn't base64
    stage.Push(FEATURES, "FeatureUpdate", R"({"adds":[], "dels":[]})");
    auto& struckBy = stage.scene.GetHeroData()->mFightBackList;
    stage.Pass(1);
    EXPECT_EQ(struckBy, std::vector<int64_t>{7});
    EXPECT_EQ(stage.scene.GetPushCacheCount(), 2);
    EXPECT_TRUE(Contains(stage.log.text, "PushMgr: parse type error 200")) << stage.log.text;

    stage.Push(REVISE, "PositionRevise", R"({"pos":{"x":100, "y":0, "z":0}})");
    stage.scene.DoChangeBefore();
    EXPECT_EQ(stage.scene.GetPushCacheCount(), 2) << "a position belongs to its scene";
    stage.EnterScene();
    stage.Pass(2);
    EXPECT_EQ(struckBy, (std::vector<int64_t>{7, 8, 9}));
}

// The server may order the next change while the player still loads the last scene.
TEST(PushMgr, AnOrderToChangeTheSceneWaitsForTheLastChange) {
    SceneStage stage;
    GlobalContext::flowManager = FlowManager::Instance();
    stage.EnterScene();
    auto& player = Whereabouts::player();
    auto asked = [] { return GlobalContext::flowManager->changeController != nullptr; };
    player.Ask();
    stage.Push(CHANGE_SCENE, "PushChangeScene",
               R"({"sceneId":5, "pos":{"x":0, "y":0, "z":0}, "type":1, "dungeonId":0})");
    stage.Pass(2);
    EXPECT_FALSE(asked());
    player.Enter();    // the server doesn't know it yet
    stage.Pass(2);
    EXPECT_FALSE(asked());
    player.EndChange();
    stage.Pass(1);
    ASSERT_TRUE(asked()) << stage.log.text;
    EXPECT_EQ(GlobalContext::flowManager->changeController->preSceneId, 5);
    EXPECT_EQ(stage.scene.GetPushCacheCount(), 0);
}

TEST(PushMgr, DamageComesInTheSharesOfTheHitBoxes) {
    Strikes strikes;
    EventEar ear({54});
    strikes.Strike(R"({"eid":7, "damage":1000, "revenge":5}, {"eid":99, "damage":1})");
    std::string heard;
    for (int frame = 0; frame < 6; ++frame) strikes.Pass(1), heard += ear.TakeHeard() + "| ";
    const char* healed = "OnRoleDamage(50,7,5,6,true) ";
    EXPECT_EQ(heard, Format("{0}{0}{0}OnRoleDamage(50,7,200,1,true) | | OnRoleDamage(50,7,300,1,true) | | "
                            "OnRoleDamage(50,7,500,1,true) | | ",
                            healed));
}

TEST(PushMgr, DamageHasItsKindOfNumber) {
    Strikes strikes;
    EventEar ear({54});
    struct {
        const char* record;
        const char* first;    // the first event
    } cases[] = {{R"({"eid":7, "damage":1000, "isDodge":true})", "0,4,true"},
                 {R"({"eid":7, "damage":1000, "isCrit":true})", "200,3,true"},
                 {R"({"eid":7, "damage":1000, "isCrit":true, "pvpAttr":7})", "200,22,true"},
                 {R"({"eid":7, "damage":1000, "isCrit":true, "spAttr":3, "eleDamage":1})", "200,37,true"},
                 {R"({"eid":7, "damage":1000, "eleDamage":1})", "200,23,true"},
                 {R"({"eid":7, "damage":0, "isImmune":true})", "0,5,true"},
                 {R"({"eid":50, "damage":1000, "isCrit":true})", "200,2,true"}};
    for (auto& c : cases) {
        strikes.Strike(c.record);
        strikes.Pass(6);
        std::string heard = ear.TakeHeard();
        std::string target = Contains(c.record, "\"eid\":50") ? "50" : "7";
        EXPECT_TRUE(heard.starts_with(Format("OnRoleDamage(50,{0},{1}) ", target, c.first))) << c.record << heard;
    }
    strikes.Strike(R"({"eid":7, "damage":1000, "isBlock":true})");
    strikes.Pass(1);
    EXPECT_EQ(ear.TakeHeard(), "OnRoleDamage(50,7,200,1,true) OnRoleDamage(50,7,200,13,true) ");
}

// Listeners of damage may end the scene inside the message.
TEST(PushMgr, ListenersMayEndTheScene) {
    Strikes strikes;
    int how = 0;
    auto onDamage = Delegate<void(ValueList)>([&](ValueList) {
        if (how == 0) return strikes.scene.DoChangeBefore();
        if (how == 2) return strikes.scene.DoClean();
        strikes.scene.ReconnectClearData();
        strikes.scene.ReconnectInitData();
    });
    strikes.scene.AddEvent(MgrEvent::OnRoleDamage, onDamage);
    for (; how < 3; ++how) {
        if (how > 0) strikes.EnterScene(), strikes.AddMonster(7);
        strikes.Strike(R"({"eid":7, "damage":1000, "revenge":5, "isBlock":true}, {"eid":7, "damage":1000})");
        strikes.Push(REVISE, "PositionRevise", R"({"pos":{"x":100, "y":0, "z":0}})");
        strikes.Pass(1);
        EXPECT_EQ(strikes.scene.GetPushCacheCount(), 0) << how;
        strikes.Pass(5);
    }
}
