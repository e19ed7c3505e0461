/*
 * Steers a hero through a scene and checks that his state, speed, sound and look stay right when
 * one action interrupts another. Enter must come first in a test: it creates the hero, sets the
 * pointer that the other helpers use, and returns his view. After that a test changes his data,
 * through the stick, properties, buffs or handlers, and Pass runs the frames in which the view
 * follows. ResetLocalData stands for a change of scene, after which the same hero and view go on
 * being used.
 */
#include "entities/HeroEntity.h"

#include "base/Text.h"
#include "components/VxAudio.h"
#include "context/Whereabouts.h"
#include "data/AoiSkillData.h"
#include "data/BuffData.h"
#include "data/EffectData.h"
#include "data/OutLookData.h"
#include "data/StateData.h"
#include "engine/sound/AudioSource.h"
#include "entities/FightStage.h"
#include "entities/SpawnEntity.h"
#include "entities/Stage.h"
#include "entities/StateParam.h"
#include "resources/ResLoaderMgr.h"

using namespace Orvane;
using S = EntityState;

namespace {
constexpr int32_t STAG = 1401, CUT = 1001, BOAR = 101;

const ValueMap LIFE{{"hpMax", 100}, {"hp", 100}};

struct HeroEntityTest : testing::Test, Stage {
    HeroData* hero = nullptr;
    HeroEntityTest()
        : Stage({"config", "player", "magical_list", "level_attribute", "expression_skill", "initiative_skill_level",
                 "initiative_skill", "frame_action", "monster", "jump_path", "buff", "buff_effect"}) {}

    HeroEntity& Enter(EntityMode mode = EntityMode::SINGLE) {
        auto core = Make<PlayerCoreData>();
        core->etype = EntityType::HERO;
        core->set_id(50);
        core->prof = login().level = 1;
        core->mode = mode;
        core->magicalList = {STAG};
        core->propExtras = LIFE;
        hero = dynamic_cast<HeroData*>(Add(core));
        auto& view = Show<HeroEntity>(hero);
        // He has a mount in his magicalList but begins on foot, so that speed and place can be
        // compared with his own.
        hero->coreProp->SetProp("rideId", 0);
        Pass(0.02, 5);
        return view;
    }
    int64_t AddBoar(int64_t id, const Vector3& place) {
        auto core = Make<MonsterCoreData>();
        core->etype = EntityType::MONSTER;
        core->set_id(id);
        core->configID = BOAR;
        core->set_position(place);
        core->initState = S::Stand;
        // In SINGLE mode as in MULT mode the boar needs hp, since one without life wouldn't count
        // as a target.
        core->propList = LIFE;
        Show<SpawnEntity>(Add(core));
        return id;
    }
    float Speed() { return hero->coreProp->GetFloatProp("speed"); }
    // The direction of the stick changes in each frame, as when the camera turns.
    void Steer(int frames) {
        for (; frames > 0; --frames) {
            // The angle is kept from one call to the next, so the direction is new in each frame
            // even across several calls.
            yaw += 0.01f;
            hero->set_stickDirection({std::sin(yaw), 0, std::cos(yaw)});
            Pass(0.02);
        }
    }
    float yaw = 0;
    void Roll(int32_t type) {
        hero->rollHandler->type = type;
        // Setting the type tells nobody; DirtyData calls the listeners, and so the same type can
        // be asked for twice in a row.
        hero->rollHandler->DirtyData();
    }
};

struct StepSound {    // the tables that are added first are those that count
    StepSound() {
        SetTable("config", R"({"runAudio": 5})");
        SetTable("sound", R"({"5": {"soundPath": "steps", "isLoop": true}})");
    }
};
struct HeroStepsTest : StepSound, HeroEntityTest {
    HeroStepsTest() {
        // The clip gets samples of its own, so no sound file is needed. The row of the sound makes
        // it loop, so it goes on until somebody stops it.
        models->assets["steps"] = Make<AudioClip>(1, 8000, size_t(8000), [] { return AudioClip::Samples(8000, 100); });
    }
};
}

TEST_F(HeroEntityTest, GoesWhereTheStickPoints) {
    HeroEntity& view = Enter();
    hero->set_stickDirection({0, 0, 1});
    Pass(0.02, 50);
    EXPECT_EQ(hero->stateData->state(), S::Run);
    // 50 frames of 0.02 s are one second, so the way he has gone is his speed. Half a unit is left
    // for getting started.
    EXPECT_NEAR(view.position().z, Speed(), 0.5f);
    hero->set_stickDirection({});
    Pass(0.02, 5);
    EXPECT_EQ(hero->stateData->state(), S::Stand);
    // While he is locked the stick is ignored, though its direction changes.
    hero->isLocked = true;
    hero->set_stickDirection({0, 0, 1});
    Pass(0.02, 5);
    EXPECT_EQ(hero->stateData->state(), S::Stand);
}

TEST_F(HeroEntityTest, StrikesAndRollsWhileHeIsSteered) {
    HeroEntity& view = Enter();
    // Three states to start from and two deeds make six rounds. Steering sets him running first,
    // then the other states are forced on him.
    for (int32_t from : {S::Run, S::Emoji, S::Rigidity})
        for (int32_t deed : {S::Skill, S::Sprint}) {
            Steer(5);
            EXPECT_EQ(view.GetCurState(), S::Run);
            if (from != S::Run) view.SetCurState(from);
            if (deed == S::Sprint) Roll(1);
            else EXPECT_TRUE(view.UseSkill(CUT, 1, -1, false));
            // The deed may begin a few frames late, and steering in the meantime must not swallow
            // it. So it is enough that it is seen once in four frames.
            bool hasBegun = false;
            for (int i = 0; i < 4; ++i) {
                Steer(1);
                hasBegun |= view.GetCurState() == deed;
            }
            EXPECT_TRUE(hasBegun) << from << " " << deed;
            // 80 frames are 1.6 s, in which the deed ends. The stick is still moving, so he must
            // be running again and not stuck in the old state.
            Steer(80);
            EXPECT_EQ(view.GetCurState(), S::Run) << from;
            Pass(3);    // until the skill can be used again
        }
}

// A stick that is held keeps its direction, so nobody calls the hero again.
TEST_F(HeroEntityTest, RunsOnWhileTheStickIsHeld) {
    HeroEntity& view = Enter();
    hero->set_stickDirection({0, 0, 1});
    Pass(0.02, 5);
    // Reset, place, reset: the lock and the wait for a place date from the old scene and must not
    // hold him in the new one.
    auto changeScene = [&] {
        hero->isLocked = hero->isAwaitingPlace = true;    // asked for in the last scene
        view.ResetLocalData();
        view.set_position({});
        view.ResetLocalData();
    };
    // A transmission within the scene: he is locked and stopped, waits three frames, is put
    // elsewhere and released.
    auto transmit = [&] {
        hero->isLocked = true;
        view.StopMove();
        Pass(0.02, 3);
        view.set_position({-5, 0, -5});
        hero->isLocked = false;
    };
    // The skill begins as usual and is ended from outside three frames later, as when a server
    // refuses it.
    auto refuseSkill = [&] {
        EXPECT_TRUE(view.UseSkill(CUT, 1, -1, false));
        Pass(0.02, 3);
        hero->skillHandler->StopAttack();
    };
    std::pair<const char*, std::function<void()>> breaks[] = {
        {"scene", changeScene}, {"transmit", transmit}, {"refused skill", refuseSkill}};
    for (auto& [what, stop] : breaks) {
        stop();
        // The place is read after the break, because two of the breaks move him. Twenty frames
        // must then take him at least 0.5 further, without the stick being set again.
        Vector3 place = view.position();
        Pass(0.02, 20);
        EXPECT_EQ(view.GetCurState(), S::Run) << what;
        EXPECT_GT(view.position().z, place.z + 0.5f) << what;
    }
    hero->set_stickDirection({});
    view.set_position({});
    Pass(0.02, 5);
    EXPECT_EQ(view.GetCurState(), S::Stand);
}

TEST_F(HeroEntityTest, DoesntCastWhenHeIsRevivedWhatWasPressedWhileHeWasDead) {
    HeroEntity& view = Enter(EntityMode::MULT);
    hero->ParseProp({{"hp", 0}});
    Pass(0.02, 5);
    ASSERT_EQ(view.GetCurState(), S::Die);
    // The result isn't checked, since what matters is that the press isn't remembered. If it were
    // kept, it would be cast after the revival.
    view.UseSkill(CUT, 1, -1, false);
    hero->ParseProp(LIFE);
    // Each of the 200 frames is checked, 4 s in all, because a late cast would be over again by
    // the end.
    for (int i = 0; i < 200; ++i) {
        Pass(0.02);
        ASSERT_NE(view.GetCurState(), S::Skill);
    }
    EXPECT_EQ(view.GetCurState(), S::Stand);
    EXPECT_TRUE(view.UseSkill(CUT, 1, -1, false));
}

TEST_F(HeroEntityTest, ATeleportEndsHisJump) {
    HeroEntity& view = Enter();
    // With 0 frames the jump has been asked for but not begun, so the teleport must cancel the
    // wish; with 5 it must end the jump itself. In both cases he has to stay exactly where he was
    // put for 60 frames, and then be able to run.
    for (int frames : {0, 5}) {    // before the jump has begun, and in the air
        hero->coreProp->SetProp("jumpId", 1);
        Pass(0.02, frames);
        EXPECT_EQ(view.IsStateOn(S::Jump), frames > 0);
        view.set_position({-20, 0, -20});
        Pass(0.02, 60);
        EXPECT_EQ(view.position(), Vector3(-20, 0, -20));
        EXPECT_EQ(view.GetCurState(), S::Stand);
        hero->set_stickDirection({0, 0, 1});
        Pass(0.02, 5);
        EXPECT_EQ(view.GetCurState(), S::Run);
        hero->set_stickDirection({});
        Pass(0.02, 5);
    }
}

// He keeps his objects while the next scene loads, but nobody calls him.
TEST_F(HeroStepsTest, EndWithTheScene) {
    HeroEntity& view = Enter();
    auto& audio = dynamic_cast<VxAudio&>(*view.GetComponent("audio"));
    // The second round shows that the steps, once ended, begin again in the next scene, although
    // the stick is given the same direction as before.
    for (int scene = 0; scene < 2; ++scene) {
        hero->set_stickDirection({0, 0, 1});
        Pass(0.02, 5);
        ASSERT_TRUE(audio.GetAudio(5));
        EXPECT_TRUE(audio.GetAudio(5)->isPlaying());
        view.ResetLocalData();
        EXPECT_FALSE(audio.GetAudio(5)->isPlaying());
    }
}

TEST_F(HeroStepsTest, GoOnWhenHisShapeChanges) {
    HeroEntity& view = Enter();
    hero->set_stickDirection({0, 0, 1});
    for (bool isBoar : {true, false}) {
        isBoar ? hero->buffData->AddBuff(6) : hero->buffData->RemoveBuff(6);
        Pass(0.02, 5);
        // Fetched anew in each round, because the change of shape may have replaced the source
        // that was playing.
        AudioSource* steps = dynamic_cast<VxAudio&>(*view.GetComponent("audio")).GetAudio(5);
        EXPECT_TRUE(steps && steps->isPlaying()) << isBoar;
    }
}

TEST_F(HeroEntityTest, KeepsHisLookWhenHeMountsAndDismounts) {
    LoadShaders({"Role", "Common"});
    GlobalContext::resMgr = ResLoaderMgr::Instance();
    auto cloth = Make<Material>(Bundle::Find<Shader>("Assets/Shader/Orvane/Role/VxCharacter.shader"));
    // Every model is built with one tagged skin that uses the same material, so the number of
    // skins tells how many figures hang on the hero. The material is captured by value and lives
    // as long as the templates do.
    for (auto& [path, build] : models->templates)
        build = [cloth](SceneObject& object) {
            auto* skin = AddSkin(*AddChild(object, "figure"), "cloth", {&object});
            skin->object().tag = "RenderObjectMesh";
            skin->set_sharedMaterial(cloth);
        };
    HeroEntity& view = Enter();
    // Off, on and off again, for stealth as well as for riding, so that the way back is tested
    // too. The mount that appears while he is stealthed must be transparent at once, and what
    // remains afterwards must have its usual shader.
    for (bool isStealthed : {false, true, false}) {
        hero->coreProp->SetProp("hadeState", isStealthed);    // as a buff does
        hero->effect->Trigger({SpecialEffect::Fade, hero->id(), hero->id(), isStealthed});
        for (bool isRiding : {false, true, false}) {
            hero->coreProp->SetProp("rideId", int32_t(isRiding));
            Pass(0.02, 5);
            EXPECT_EQ(hero->isRide, isRiding);
            auto skins = view.GetGameObject()->GetComponentsInChildren<SkinnedMeshRenderer>();
            EXPECT_EQ(skins.size(), isRiding ? 2u : 1u);
            for (auto* skin : skins)
                EXPECT_EQ(skin->sharedMaterial()->shader()->name,
                          isStealthed ? "Orvane/Common/TextureForceTransparent" : "Orvane/Role/VxPlayer(Xray)")
                    << isRiding;
        }
        hero->buffData->AddBuff(6);    // another shape, with materials of its own
        Pass(0.02, 5);
        hero->buffData->RemoveBuff(6);
        Pass(0.02, 5);
    }
}

// Sprinting and riding don't add up: only the last one counts. A speed that is set meanwhile stays.
TEST_F(HeroEntityTest, IsFasterInOneWayAtATime) {
    HeroEntity& view = Enter();
    float own = Speed();
    Roll(2);
    EXPECT_FLOAT_EQ(Speed(), own * 1.5f);
    hero->coreProp->SetProp("rideId", 1);
    // The mount replaces the sprint: it is 1.6 times his own speed and not 1.5 * 1.6 = 2.4 times.
    EXPECT_FLOAT_EQ(Speed(), own * 1.6f);
    // The factor must be applied to his own speed each time. If it were applied to the current
    // one, three resets would multiply it again and again.
    for (int i = 0; i < 3; ++i) view.ResetLocalData();    // as when the scene changes
    hero->outlook->DirtyData();
    EXPECT_FLOAT_EQ(Speed(), own * 1.6f);
    Pass(0.02, 5);
    EXPECT_TRUE(hero->isRide);
    hero->coreProp->SetProp("speed", 3.0f);
    view.ResetLocalData();
    // The 3 is taken as his own speed, although it was set while he was riding: mounted he has
    // 4.8, and on foot 3 again.
    EXPECT_FLOAT_EQ(Speed(), 3 * 1.6f);
    hero->coreProp->SetProp("rideId", 0);
    EXPECT_FLOAT_EQ(Speed(), 3);
    EXPECT_FALSE(hero->isRide);
    hero->buffData->AddBuff(6);    // a boar can't ride
    hero->coreProp->SetProp("rideId", 1);
    EXPECT_FLOAT_EQ(Speed(), 3);
    // The rideId has stayed 1 all the time, so he mounts as soon as he has his own shape again.
    hero->buffData->RemoveBuff(6);
    EXPECT_FLOAT_EQ(Speed(), 3 * 1.6f);
}

TEST_F(HeroEntityTest, RollsWhereHeLooks) {
    HeroEntity& view = Enter();
    Roll(1);
    // 15 frames are 0.3 s, in the middle of the roll; 70 more bring it to its end, 4 units ahead.
    Pass(0.02, 15);
    EXPECT_EQ(hero->stateData->state(), S::Sprint);
    EXPECT_GT(view.position().z, 1);
    Pass(0.02, 70);
    EXPECT_NEAR(view.position().z, 4, 0.1f);
    EXPECT_EQ(hero->stateData->state(), S::Stand);
}

TEST_F(HeroEntityTest, CanActInTheNextSceneWhateverHeDidInTheLast) {
    HeroEntity& view = Enter();
    EXPECT_TRUE(view.UseSkill(CUT, 1, -1, false));
    Pass(0.02, 5);
    EXPECT_EQ(view.GetCurState(), S::Skill);
    // The skill is cut off in the middle, so its own end, which would have set him free, never
    // comes.
    view.ResetLocalData();
    Pass(0.02, 3);
    EXPECT_EQ(view.GetCurState(), S::Stand);
    hero->set_stickDirection({0, 0, 1});
    Pass(0.02, 3);
    EXPECT_EQ(view.GetCurState(), S::Run);
}

TEST_F(HeroEntityTest, DoesntJumpWhileTheSceneChangesButAfterwards) {
    HeroEntity& view = Enter();
    for (bool isChanging : {true, false}) {
        Whereabouts::player().isChangingScene = isChanging;
        hero->coreProp->SetProp("jumpId", 1);
        Pass(0.02, 3);
        EXPECT_EQ(view.IsStateOn(S::Jump), !isChanging);
        // A jump that is refused puts the jumpId back to 0. In the second round 1 is therefore a
        // change again, and it stays while he jumps.
        EXPECT_EQ(hero->coreProp->GetIntProp("jumpId"), isChanging ? 0 : 1);
    }
}

// Listeners of everything that the hero does may log out.
TEST_F(HeroEntityTest, CanBeRemovedInTheMiddleOfAnything) {
    HeroEntity* view = &Enter();
    auto set = [&](const char* prop, int32_t value) { hero->coreProp->SetProp(prop, value); };
    // Each deed sets off a chain of events, in which the view may be taken away at some point.
    std::function<void()> deeds[] = {
        [&] { set("rideId", 1); },
        [&] { set("jumpId", 1); },
        [&] { set("throneMagicId", 1501), set("throneStates", 1); },
        [&] { set("isSoul", 1); },
        [&] { set("subProf", 2); },
        [&] { set("emoji", 1); },
        [&] { Roll(1); },
        [&] { Roll(2); },
        [&] { view->UseSkill(CUT, 1, -1, false); },
        [&] {
            view->MoveToPoint({3, 0, 3}, false, false);
        },
        [&] { view->ResetLocalData(); },
        [&] { hero->outlook->DirtyData(); },
        [&] { hero->buffData->AddBuff(6); },
    };
    struct Leaver : Living {
        HeroEntity* view = nullptr;
        void On(VxData*) {
            // The pointer is cleared before Uninit is called, so that events raised by Uninit
            // itself don't call it a second time.
            if (view) std::exchange(view, nullptr)->Uninit();
        }
    } leaver;
    std::vector<VxData*> nodes = {hero->effect.get(),       hero->outlook.get(),      hero->stateData.get(),
                                  hero->modelData.get(),    hero->clickData.get(),    hero->aoiSkillData.get(),
                                  hero->skillHandler.get(), hero->createHandler.get()};
    for (const char* prop : {"speed", "rideId", "jumpId", "throneStates", "isSoul", "rideMagicId"})
        nodes.push_back(hero->coreProp->GetProp(prop));
    float own = Speed();
    int left = 0;
    for (VxData* node : nodes) {
        // An even i rides and an odd one walks, and i / 2 is the deed: i = 5 is the third deed on
        // foot.
        for (size_t i = 0; i < 2 * std::size(deeds); ++i) {    // each once while riding and once on foot
            bool isRiding = i % 2 == 0;
            SCOPED_TRACE(Format("deed {0} until {1}, riding: {2}", i / 2, node->name(), isRiding));
            isRiding ? set("rideId", 1) : view->MoveToPoint({3, 0, 3}, false, false);
            Pass(0.02, 2);
            // Armed only now, so that mounting or setting off doesn't already use it up.
            leaver.view = view;
            node->Bind(Bind<&Leaver::On>(&leaver));
            deeds[i / 2]();
            Pass(0.02, 3);
            node->UnBind(Bind<&Leaver::On>(&leaver));
            // An empty pointer means that the listener was called, so this counts the removals and
            // disarms the listener for the next round at the same time.
            left += !std::exchange(leaver.view, nullptr);

            // Called in each round, even when the listener has already done it, so a second Uninit
            // must do no harm. Then the data is put back and the view is set up from the beginning
            // with the same hero.
            view->Uninit();
            hero->buffData->ClearData();
            hero->set_isInHide(false);
            for (const char* prop : {"jumpId", "throneStates", "isSoul", "emoji"}) set(prop, 0);
            view->set_id(hero->id());
            view->InitData(std::static_pointer_cast<EntityData>(hero->shared_from_this()));
            view->Init();
            set("rideId", 0);
            Pass(0.02, 3);
            EXPECT_EQ(view->GetCurState(), S::Stand);    // the view is used again and must be reset
            EXPECT_EQ(Speed(), own);
            EXPECT_FALSE(view->GetBoolValue(StateParam::PARAM_NO_MOVE));
        }
    }
    // Most deeds don't touch every node, but if hardly any did, the test would prove nothing.
    EXPECT_GT(left, 20);
}

// In MULT mode the hero reports its targets to the server, the locked one first.
TEST_F(HeroEntityTest, TellsTheServerWhomHeStrikes) {
    HeroEntity& view = Enter(EntityMode::MULT);
    int64_t near = AddBoar(61, {0.5f, 0, 1.5f}), far = AddBoar(62, {0, 0, 2});
    AddBoar(63, {0, 0, -3});
    Pass(0.02, 20);
    struct Server : Living {
        std::vector<std::vector<int64_t>> told;
        void On(VxData* node) { told.push_back(static_cast<AoiSkillData*>(node)->targetList); }
    } server;
    hero->aoiSkillData->Bind(Bind<&Server::On>(&server));
    EXPECT_TRUE(view.UseSkill(CUT, 1, far, false));
    Pass(0.02, 40);
    // There is exactly one report. The nearer boar comes second because the other one is locked,
    // and the one behind him isn't in it.
    EXPECT_EQ(server.told, (std::vector<std::vector<int64_t>>{{far, near}}));
}

// With isSkillLock a player behind the hero is preferred to a monster in front; without it only targets in front count.
TEST_F(HeroEntityTest, LooksForTheTargetThatMattersMost) {
    HeroEntity& view = Enter(EntityMode::MULT);
    PlayerData* foe = AddPlayer(71, {0, 0, -3});
    // His life is added before he is shown, so that he has hp when the view is set up.
    dynamic_cast<PlayerCoreData&>(*foe->coreData).propExtras = LIFE;
    Show<PlayerEntity>(foe);
    // The level and the pkMode are needed for players to be enemies at all, which the ASSERT below
    // makes sure of.
    for (PlayerData* fighter : {foe, static_cast<PlayerData*>(hero)}) fighter->coreProp->SetProp("level", 20);
    hero->coreProp->SetProp("pkMode", 3);
    AddBoar(72, {0, 0, 6});
    AddBoar(73, {0, 0, 4});
    AddBoar(74, {2, 0, -1});
    ASSERT_TRUE(hero->IsEnemy(foe));
    Pass(0.3);
    hero->isSkillLock = true;
    EXPECT_EQ(view.GetNeerTarget(10, 90, false)->id(), 71);
    hero->isSkillLock = false;
    // Of the two in front, at 6 and 4, the nearer one is taken. The boar at (2, 0, -1) is only 2.2
    // away, but more than 90 degrees from where the hero looks.
    EXPECT_EQ(view.GetNeerTarget(10, 90, false)->id(), 73);
    // Within 3 there is only that boar at his side, and it still doesn't count, so the result is
    // null.
    EXPECT_EQ(view.GetNeerTarget(3, 90, false), nullptr);
}

// Without a server the hero starts with a pet, on its mount, with the login's level.
TEST(HeroEntity, StartsMountedWithoutAServer) {
    // Set before the stage is built and the hero is created, so that both start without a
    // connection.
    GlobalConstant::IS_NETWORK = false;
    FightStage stage;
    stage.login().prof = stage.login().level = 1;
    stage.datas().CreateHero();
    stage.After(0.5);
    HeroData* hero = stage.datas().heroData();
    ASSERT_TRUE(hero);
    EXPECT_TRUE(hero->isRide);
    EXPECT_EQ(hero->stateData->state(), S::Stand);
    // The hp come from the row of level 1, the level given to the login above.
    EXPECT_EQ(stage.Hp(hero), ConfigHelper::GetFlxConfig("level_attribute", 1)["base_hpMax"].AsInt());
}
