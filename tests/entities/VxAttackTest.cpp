#include "components/VxAttack.h"

#include "components/VxListener.h"
#include "data/ActionConfig.h"
#include "data/KeyFrameType.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "support/World.h"

using namespace Orvane;

namespace {
// Skill 1 is the first part of a combo with 2; 3 has a next part, and another motion on a mount.
struct VxAttackTest : testing::Test, World {
    VxListener bus;
    std::shared_ptr<VxAttack> attack = Make<VxAttack>();
    std::string heard;
    VxAttackTest() {
        SetTable("expression_skill", R"({
            "1": {"id": 1, "headInputSkill": 1, "nextInputSkill": 2, "actionName": "cut"},
            "2": {"id": 2, "headInputSkill": 1, "nextInputSkill": 1, "actionName": "thrust"},
            "3": {"id": 3, "skillCD": 4, "nextPartSkill": 4, "actionName": "jump", "actionNameOnMount": "charge"}})");
        for (auto [event, name] : {std::pair{ComEvent::ATTACK_READY_EVENT, "ready"},
                                   {ComEvent::ATTACK_OVER_EVENT, "over"},
                                   {ComEvent::ATTACK_HIT_BACK_EVENT, "back"},
                                   {ComEvent::ATTACK_USE_NEXT_EVENT, "next"},
                                   {ComEvent::ATTACK_TRIGGER_ACTION, "free"}})
            bus.AddEvent(event, Delegate<void(int64_t)>(
                                    [this, name = name](int64_t id) { heard += name + std::to_string(id) + " "; }));
        bus.AddEvent(ComEvent::ATTACK_CD_EVENT, Delegate<void(int64_t, int32_t)>([this](int64_t id, int32_t isOn) {
                         heard += (isOn ? "cd" : "end") + std::to_string(id) + " ";
                     }));
        attack->AddEventListener(&bus);
        attack->SetID(1);
        attack->Create();
    }
    void Key(KeyFrameType type) { bus.Post(ComEvent::MOTION_KEY_EVENT, int64_t(type), int32_t(0)); }
    std::string Take() { return std::exchange(heard, ""); }
    std::string After(double seconds) {
        Frame::Run(seconds);
        attack->Step();
        return Take();
    }
};
}

TEST_F(VxAttackTest, APressInTheMiddleOfASkillLeadsToTheNextOfItsCombo) {
    EXPECT_EQ(attack->TurnToSkill(1, false), 1);
    attack->SetSkillStart(1);
    EXPECT_EQ(attack->TurnToSkill(1, false), -1);
    Key(KeyFrameType::HITBACK);    // the input came too early
    EXPECT_EQ(Take(), "ready1 ");

    attack->SetSkillStart(1);
    Key(KeyFrameType::RECORD_NEXT);
    EXPECT_EQ(attack->TurnToSkill(1, false), -1);
    EXPECT_EQ(attack->TurnToSkill(3, false), -1);
    Key(KeyFrameType::HITBACK);
    Key(KeyFrameType::HITBACK);
    EXPECT_EQ(Take(), "back2 ");
    EXPECT_EQ(attack->TurnToSkill(1, false), -1);
    Key(KeyFrameType::TRIGGER_ACTION);
    EXPECT_EQ(attack->TurnToSkill(1, false), 2);
    EXPECT_EQ(Take(), "free0 ready2 ");

    bus.Post(ComEvent::MOTION_PLAY_END_EVENT, "stand");
    EXPECT_EQ(Take(), "");
    bus.Post(ComEvent::MOTION_BREAK_EVENT, "cut");
    bus.Post(ComEvent::MOTION_BREAK_EVENT, "cut");
    EXPECT_EQ(Take(), "over0 ");
    EXPECT_EQ(attack->TurnToSkill(1, false), 1);
}

TEST_F(VxAttackTest, OnAMountItIsOverWithAnotherMotion) {
    HeroData* hero = AddHero(1);
    attack->SetSkillStart(3);
    Take();
    bus.Post(ComEvent::MOTION_PLAY_END_EVENT, "jump");
    EXPECT_EQ(Take(), "next4 ");
    hero->isRide = hero->isMagicFightMount = true;
    bus.Post(ComEvent::MOTION_PLAY_END_EVENT, "jump");
    EXPECT_EQ(Take(), "");
    bus.Post(ComEvent::MOTION_PLAY_END_EVENT, "charge");
    EXPECT_EQ(Take(), "next4 ");
}

TEST_F(VxAttackTest, CooldownsEndByThemselvesOrWhenTheyAreCleared) {
    attack->SetSkillStart(3);
    attack->StopAttack();
    EXPECT_EQ(After(3), "cd3 ");
    EXPECT_EQ(attack->TurnToSkill(3, false), -1);
    EXPECT_EQ(attack->TurnToSkill(3, true), 3);
    attack->SetCDSpeed(0.5f);    // speeds below 1 count as 1
    EXPECT_EQ(After(1.1), "ready3 end3 ");
    EXPECT_FALSE(attack->IsSkillAtCD(3));

    attack->SetSkillCD(3, 10);
    attack->SetCDSpeed(2);
    EXPECT_EQ(After(4), "cd3 ");
    EXPECT_EQ(After(1.1), "end3 ");
    attack->SetSkillCD(3, 0);
    attack->ClearCD(3);
    bus.AddEvent(ComEvent::ATTACK_CD_EVENT, Delegate<void(int64_t, int32_t)>([this](int64_t id, int32_t isOn) {
                     if (!isOn) attack->SetSkillCD(int32_t(id), 0);    // cast again inside the event
                 }));
    EXPECT_EQ(After(0.1), "cd3 end3 cd3 ");
    EXPECT_TRUE(attack->IsSkillAtCD(3));
}

TEST_F(VxAttackTest, ABoxHitsEachTargetOnceUnlessItOpensAnew) {
    SceneObject* model = SceneObject::Create("model");
    CheckBoxStruct box;
    box.hitBoxCenter = {0, 1, 2};
    box.hitBoxSize = {2, 2, 4};
    attack->ActiveBox(box, false);    // without a model
    attack->UpdateComponent(model);
    auto* collider = model->GetComponent<BoxCollider>();
    EXPECT_TRUE(collider->isTrigger && !collider->enabled());
    attack->ActiveBox(box, false);
    EXPECT_EQ(attack->bound(), (Bounds{{0, 1, 2}, {1, 1, 2}}));
    EXPECT_FALSE(attack->IsHaveTarget());
    EXPECT_FALSE(attack->IsWork(8));
    EXPECT_TRUE(attack->IsWork(8));
    attack->ActiveBox({}, true);    // one without size hits nobody
    EXPECT_EQ(attack->bound().extents, Vector3());
    EXPECT_TRUE(attack->IsWork(8));
    attack->ActiveBox({}, false);
    EXPECT_FALSE(attack->IsWork(8));

    attack->ReleaseObject();    // the model's next owner must not hit anybody
    EXPECT_FALSE(collider->enabled());
    EXPECT_EQ(attack->bound(), Bounds());
}
