#include "components/BaseEffect.h"

#include <gmock/gmock.h>

#include "components/VxListener.h"
#include "core/CommonHelper.h"
#include "effects/SfxTrail.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "support/EffectStage.h"

using namespace Orvane;
using testing::ElementsAre;

namespace {
// The effects of one entity, with its bus.
struct BaseEffectTest : testing::Test, EffectStage {
    LogWatch log;
    VxListener listener;
    VxEffect list;
    std::string path = "Effect/spark.prefab";

    BaseEffectTest() {
        list.AddEventListener(&listener);
        list.Create();
    }
    ~BaseEffectTest() override { list.Destroy(); }

    BaseEffect* Add(const std::string& fields = "", bool useCache = false, bool isLoadWait = false) {
        FlxMap row = FlxValue::Parse(FlxValue::Write(Json::Parse(R"({"effectId":5)" + fields + "}"))).AsMap();
        return list.AddEffect(path, row, useCache, isLoadWait, false);
    }
    static bool IsSeen(const BaseEffect& effect) {
        return effect.transform() && effect.transform()->object().GetComponent<MeshRenderer>()->enabled();
    }
    static bool IsAnyShown() {    // whether PerformManager counts an effect as visible
        PerformManager::MAX_EFFECT = 0;
        return !GlobalContext::performManager->CanShowEffect();
    }
    void Loop(int times = 1) {
        for (int i = 0; i < times; ++i) list.Loop();
    }
};
}

TEST_F(BaseEffectTest, HasFewerParticlesAtLowQualityAndGivesThemBack) {
    loader->furnish = [](SceneObject& object) {
        object.AddComponent<MeshRenderer>();
        for (int count : {10, 25, 100}) {
            auto* system = SceneObject::Create("part", &object.transform)->AddComponent<ParticleSystem>();
            system->maxParticles = count;
            system->rateOverTimeMultiplier = 2;
            system->bursts = {{0, 3, count}};
        }
    };
    GlobalContext::performManager->mQuality = PerformManager::LOW;
    BaseEffect* effect = Add();
    SceneObject* object = &effect->transform()->object();
    auto counts = [&] {
        std::vector<int> all;
        for (auto* system : object->GetComponentsInChildren<ParticleSystem>(true)) {
            all.push_back(system->maxParticles);
            EXPECT_EQ(system->bursts[0].max, system->maxParticles);
        }
        return all;
    };
    EXPECT_THAT(counts(), ElementsAre(6, 16, 61));    // rounded up from single precision
    auto* first = object->GetComponentInChildren<ParticleSystem>();
    EXPECT_EQ(first->bursts[0].min, 2);
    EXPECT_FLOAT_EQ(first->rateOverTimeMultiplier, 1.2f);
    effect->ScaleParticleCount(PerformManager::MID);
    EXPECT_THAT(counts(), ElementsAre(8, 20, 80));
    list.RemoveAll();
    EXPECT_THAT(counts(), ElementsAre(10, 25, 100));
    EXPECT_EQ(first->rateOverTimeMultiplier, 2);
    EXPECT_EQ(log.text, "");
}

TEST_F(BaseEffectTest, EndsAsItsRowSays) {
    struct {
        const char* rule;
        bool endsWithMotion, breaksWithMotion;
    } cases[] = {{"", false, false},
                 {R"(,"isMotionBreakRemove":true,"isMotionEndBreak":true)", false, true},
                 {R"(,"isMotionEndBreak":true)", true, false}};
    for (auto& c : cases) {
        for (bool breaks : {false, true}) {
            BaseEffect* effect = Add(c.rule);
            listener.Post(breaks ? ComEvent::MOTION_BREAK_EVENT : ComEvent::MOTION_PLAY_END_EVENT, "run");
            EXPECT_EQ(effect->IsDestory(), breaks ? c.breaksWithMotion : c.endsWithMotion) << c.rule << breaks;
            list.RemoveAll();
        }
    }

    BaseEffect* dust = Add(R"(,"isMovePlay":true)");
    EXPECT_FALSE(dust->IsPlaying());
    list.MoveStateChange(true);
    EXPECT_TRUE(dust->IsPlaying());
    list.MoveStateChange(false);
    EXPECT_FALSE(dust->IsPlaying());

    BaseEffect* timed = Add(R"(,"duration":0.05)");
    EXPECT_EQ(timed->id(), dust->id() + 1);
    EXPECT_GT(dust->id(), int64_t(INT32_MAX));
    Tick(0.03);
    Loop();
    EXPECT_TRUE(timed->IsPlaying());
    Loop();
    EXPECT_TRUE(timed->IsDestory());
}

TEST_F(BaseEffectTest, IsUnseenWhileItsOwnerHides) {
    Add();
    list.RemoveAll();    // its object is in the cache, so the next effect gets it at once
    ASSERT_EQ(GlobalContext::sceneManager->GetGOCacheCount(), 1);
    list.set_inHide(true);
    BaseEffect* hidden = Add();
    ASSERT_TRUE(hidden->transform());
    EXPECT_FALSE(IsSeen(*hidden));
    EXPECT_FALSE(IsAnyShown());
    list.set_inHide(false);
    BaseEffect* shown = Add();
    EXPECT_TRUE(IsSeen(*shown));
    list.set_inHide(true);
    EXPECT_FALSE(IsSeen(*shown));
    list.set_inHide(false);
    EXPECT_TRUE(IsSeen(*shown));
    EXPECT_FALSE(IsSeen(*hidden));    // it was never played
}

TEST_F(BaseEffectTest, IsSeenWhenItIsPlayedAgainAtOnce) {
    Add();
    list.RemoveAll();    // its object is in the cache
    list.set_inHide(true);
    Add("", true, true)->Stop();    // before it was loaded
    list.set_inHide(false);
    BaseEffect* effect = Add("", true);
    EXPECT_TRUE(effect->IsPlaying());
    EXPECT_TRUE(IsSeen(*effect));
}

// Its object is kept far away, and the trail would lead there.
TEST_F(BaseEffectTest, TakesItsTrailAlong) {
    loader->furnish = [](SceneObject& object) {
        auto* trail = object.AddComponent<SfxTrail>();
        trail->baseGO = trail->tipGO = &object.transform;
    };
    Add();
    Tick();
    EXPECT_TRUE(SceneObject::Find("Trail"));
    list.RemoveAll();
    Tick();
    EXPECT_FALSE(SceneObject::Find("Trail"));
}

TEST_F(BaseEffectTest, StaysEndedWhenItsObjectArrivesTooLate) {
    loader->frames = 2;
    BaseEffect* effect = Add();
    Loop();
    effect->Stop();
    Tick(0.02, 3);
    ASSERT_TRUE(effect->transform());
    EXPECT_TRUE(effect->IsDestory());
    EXPECT_FALSE(IsSeen(*effect));
    EXPECT_FALSE(IsAnyShown());
    Loop();
    EXPECT_EQ(GlobalContext::sceneManager->GetGOCacheCount(), 1);
}

TEST_F(BaseEffectTest, EndsWithItsObjectOrWithoutOne) {
    BaseEffect* effect = Add();
    EXPECT_TRUE(IsAnyShown());
    DestroyNow(&effect->transform()->object());
    Loop();
    EXPECT_TRUE(effect->IsDestory());
    EXPECT_FALSE(IsAnyShown());
    EXPECT_NE(Add("", true), effect);    // the lost effect isn't used again

    path = "missing.prefab";
    EXPECT_TRUE(Add()->IsDestory());
}

// Listeners that are told of an object that can't be loaded may remove the effect and play another one.
TEST_F(BaseEffectTest, MayGoWhileItsObjectIsAskedFor) {
    struct Hearer : Living {
        BaseEffectTest& test;
        explicit Hearer(BaseEffectTest& test) : test(test) {}
        void OnError(int64_t, std::string) {
            test.list.RemoveAll();
            test.path = "Effect/spark.prefab";
            other = test.Add();
        }
        BaseEffect* other = nullptr;
    } hearer(*this);
    GlobalContext::eventDispatcher->Register(VxEventType::OnResourceLoadedError, Bind<&Hearer::OnError>(&hearer));
    path = "missing.prefab";
    EXPECT_FALSE(Add());
    Loop();
    ASSERT_TRUE(hearer.other);
    EXPECT_TRUE(hearer.other->IsPlaying());
    EXPECT_TRUE(IsSeen(*hearer.other));
}

TEST_F(BaseEffectTest, IsResetForItsNextUse) {
    Transform& hand = SceneObject::Create("hand")->transform;
    hand.set_position({1, 2, 3});
    Ref<BaseEffect> first = Add(R"(,"bindRoleType":3)");
    first->SetInitialParent(&GlobalContext::effectParent->transform);
    first->SetIntialTransform({5, 0, 0}, FromEuler(0, 90, 0));
    first->SetPosTranform(&hand);
    first->SetTagID(7);
    list.RemoveAll();
    EXPECT_FALSE(first);
    BaseEffect* next = Add(R"(,"bindRoleType":3)");
    next->SetInitialParent(&GlobalContext::effectParent->transform);
    Loop();
    EXPECT_EQ(next->GetTagID(), 0);
    EXPECT_EQ(next->position(), Vector3());
    EXPECT_EQ(next->transform()->eulerAngles(), Vector3());
}

// Components that end after VxEffect post events, whose listeners may play effects.
TEST_F(BaseEffectTest, TakesNoEffectsWhileItsEntityEnds) {
    Add();
    list.Destroy();
    EXPECT_FALSE(Add());
    EXPECT_FALSE(IsAnyShown());
    list.Create();
    EXPECT_TRUE(Add());
}

// It loads after 16 frames, and waits while the frame rate is low.
TEST_F(BaseEffectTest, LoadsLaterWhenItMayWait) {
    list.set_inHide(true);
    BaseEffect* effect = Add("", false, true);
    PerformManager::Instance()->mLowState = true;
    Loop(20);
    PerformManager::Instance()->mLowState = false;
    Loop(16);
    EXPECT_EQ(loader->loads, 0);
    Loop();
    EXPECT_EQ(loader->loads, 1);
    EXPECT_TRUE(effect->transform());
}

TEST_F(BaseEffectTest, FollowsFacesAndStandsOnTheGround) {
    Transform& hand = SceneObject::Create("hand")->transform;
    Transform& root = GlobalContext::effectParent->transform;
    hand.set_position({1, 2, 3});
    hand.set_eulerAngles({0, 90, 0});
    root.set_localScale({2, 2, 2});
    BaseEffect* effect = Add(R"(,"bindRoleType":3)");
    effect->SetInitialParent(&root);
    effect->SetPosTranform(&hand);
    effect->SetRotTranform(&hand);
    effect->SetOffsetPos({0, 1, 0});
    effect->SetSelfRotation(FromEuler(0, 30, 0));
    Loop();
    EXPECT_NEAR(Distance(effect->position(), {1, 4, 3}), 0, 1e-4f);
    EXPECT_NEAR(effect->transform()->eulerAngles().y, 120, 1e-2f);

    BaseEffect* label = Add(R"(,"isBillboard":true)");
    label->SetIntialTransform({10, 5, -10}, {});
    Loop();
    EXPECT_NEAR(label->transform()->eulerAngles().y, 270, 1e-2f);
    DestroyNow(&main->object());
    Loop();    // it keeps its rotation
    EXPECT_NEAR(label->transform()->eulerAngles().y, 270, 1e-2f);

    NavScenery floor;
    floor.ground = {{{-20, 1, -20}, {-20, 1, 20}, {20, 1, 20}, {20, 1, -20}}, {0, 1, 2, 0, 2, 3}};
    NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(floor))));
    BaseEffect* crack = Add(R"(,"isStickFloor":true)");
    crack->SetIntialTransform({3, 4, 3}, {});
    EXPECT_NEAR(crack->position().y, 1, 0.05f);
}
