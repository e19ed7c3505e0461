#include <functional>
#include <random>
#include <set>

#include <gtest/gtest.h>

#include "base/Text.h"
#include "components/BaseEffect.h"
#include "components/VxAnimation.h"
#include "context/EventDispatcher.h"
#include "core/TweenManager.h"
#include "data/BuffData.h"
#include "data/StateData.h"
#include "entities/FightStage.h"
#include "scene/AoiMgr.h"
#include "scene/ServerMessages.h"

using namespace Orvane;

namespace {
// Figures come up to nine frames after they were asked for.
struct SlowFigures : SampleFigures {
    std::mt19937& dice;
    explicit SlowFigures(std::mt19937& dice) : dice(dice) {}
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t priority) override {
        for (auto frames = dice() % 9; frames > 0; --frames) co_await NextFrame();
        co_return co_await SampleFigures::LoadGameObjectAsync(path, callback, priority);
    }
};

// What the server knows of one entity, a boar or a player, and what it tells the client of it at random.
struct AoiSeries : testing::Test, FightStage {
    static constexpr int64_t ID = 7;
    static constexpr int STUN = 3;
    static constexpr const char* SKILLING = R"(,"speed":300,"isSkilling":1)";
    SceneManager& scene = *GlobalContext::sceneManager;
    std::mt19937 dice{1};
    std::string story;
    Vector3 from, to;
    double start = 0;    // since then it walks from `from` to `to`
    double come = 0;     // time when it was added
    int life = 100;
    bool isPlayer = false;    // or a boar
    std::set<int> buffs;

    AoiSeries() {
        ResourceHelper::resLoader = std::make_unique<SlowFigures>(dice);
        SceneObject::Find("eye")->tag = "MainCamera";
        GlobalContext::poolParent = SceneObject::Create("Pools");
        GlobalContext::modelParent = SceneObject::Create("Models");
        GlobalContext::performManager->UpdateSetting(PerformManager::IsShowEffect, 1);
        login().entityId = 50;
        scene.DoChangeBefore();
        scene.CreateHero();
        scene.DoChangeAfter();
        GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeAfterEnd, ValueList{});
        After(0.2);
    }
    int Throw(int sides) { return int(dice() % unsigned(sides)); }
    void Tell(int32_t type, const char* name, const std::string& fields) {
        story += Format("{0}{1} ", name, fields);
        ServerMessages told;
        told.messages = {{type, Encoded(name, Format(R"({{"eid":{0}{1}}})", ID, fields))}};
        if (Throw(8) == 0) told.messages.push_back(told.messages[0]);    // servers repeat what they aren't sure of
        scene.mAoiMgr->AoiEvent(told);
    }
    static std::string At(const Vector3& place, const std::string& prefix = "pos") {
        return Format(R"(,"{0}x":{1},"{0}y":0,"{0}z":{2})", prefix, int(std::lround(place.x * 100)),
                      int(std::lround(place.z * 100)));
    }
    Vector3 Place() const { return MoveTowards(from, to, 3 * float(Time::now() - start)); }
    Vector3 Somewhere() { return {float(Throw(100) - 50) / 10, 0, float(Throw(100) - 50) / 10}; }
    static void Pass(double seconds) {
        for (; seconds > 0; seconds -= 0.04) Frame::Run(0.04);
    }
    void Stand(const Vector3& place) { from = to = place; }

    void Add() {
        Stand(Place());
        come = Time::now();
        std::string extra = Encoded(isPlayer ? "PlayerExtraInfo" : "MonsterExtraInfo",
                                    Format(R"({{"extraAttr":{{"hp":{0},"hpMax":100}}}})", life));
        std::vector<std::string> given;
        for (int id : buffs) given.push_back(Given(id));
        Tell(
            1, "EntityAdd",
            Format(R"(,"etype":{0},"objId":{1},"name":"","prof":{2},"level":1,"groupId":0,"extra":"{3}","buffs":[{4}])",
                   isPlayer ? 1 : 2, isPlayer ? 1 : 101, isPlayer ? 1 : 0, extra, Join(given, ",")) +
                At(to) + At({0, 0, 1}, "forward"));
        if (life == 0) Tell(6, "EntityDie", R"(,"isSoul":0)");
    }
    static std::string Given(int buff) {
        return Format(R"({{"id":{0},"curLayer":1,"totalTick":0,"duration":600000,"creator":7}})", buff);
    }
    void Walk(const Vector3& target, int isSkilling = 0) {
        from = Place();
        to = target;
        start = Time::now();
        Tell(3, "EntityMove", At(from, "cur") + At(to, "tar") + Format(R"(,"speed":300,"isSkilling":{0})", isSkilling));
    }
    void Fly() {
        Stand(Place() + Vector3(0, 0, 3));
        Tell(16, "EntityFly", At(to) + R"(,"duration":50)");
    }
    void Roll() {
        Stand(Place() + Vector3(2, 0, 0));
        Tell(5, "EntityRoll", At(to));
    }
    void Skill(const Vector3& place) {
        Stand(place);
        Tell(10, "EntitySkillNew", At(to) + At({0, 0, 1}, "forward") + R"(,"exprId":3001,"tars":[])");
    }
    void Act() {
        // A walk that is told before the client shows the entity ends where it begins. Who is stunned doesn't walk.
        bool isFree = Time::now() > come + 0.15 && !buffs.contains(STUN);
        if (life == 0 && isPlayer && Throw(2)) {
            life = 100;
            return Tell(7, "EntityRevive", "");
        }
        switch (life > 0 ? Throw(11) : 0) {
            case 0:
                if (Throw(3)) return;
                life = 100;
                isPlayer = Throw(2) == 0;
                Tell(2, "EntityDel", "");
                buffs.clear();
                return Add();
            case 1: Stand(Somewhere()); return Tell(15, "TransmitPosition", At(to));
            case 2:
                if (Throw(3)) return;
                Walk(Place());
                life = 0;
                return Tell(6, "EntityDie", R"(,"isSoul":0)");
            case 3:
            case 4: return Walk(isFree ? Somewhere() : Place(), Throw(2));
            case 5: return Walk(Place());
            case 6: return Fly();
            case 10: return isPlayer ? Roll() : void();
            case 7: return Skill(Place());
            case 8: {
                int id = 1 + Throw(5);
                if (!buffs.insert(id).second) return;
                if (id == STUN) Walk(Place());
                return Tell(11, "BuffAdd", Format(R"(,"info":{0})", Given(id)));
            }
            default:
                for (int id : std::exchange(buffs, {})) Tell(12, "BuffRemove", Format(R"(,"id":{0})", id));
        }
    }
    float Deviation() {
        Vector3 place = scene.GetEntity(ID)->position();
        return Distance({place.x, 0, place.z}, Place());
    }
    std::string Seen() {
        EntityData* data = scene.GetEntityData(ID);
        BaseEntity* view = scene.GetEntity(ID);
        if (!data || !view || !view->GetGameObject()) return "nothing";
        int32_t state = data->stateData->state();
        std::string motion = dynamic_cast<VxAnimation*>(view->GetComponent("animation"))->motionName();
        if (state == EntityState::Show) state = EntityState::Stand, motion = "stand";    // it has stood for a while
        std::string text = Format("state {0} hp {1} motion {2} shown {3} buffs", state, Hp(data->AsFight()), motion,
                                  view->GetGameObject()->GetComponentInChildren<MeshRenderer>()->enabled());
        for (int id = 1; id <= 5; ++id) {
            if (data->AsFight()->buffData->IsHaveBuff(id, 0)) text += " " + std::to_string(id);
            auto* effects = dynamic_cast<VxEffect*>(view->GetComponent("effect"));
            if (auto* shown = effects->CreateEffectByPath(300 + id, EffectType::DEFAULT); shown && shown->IsPlaying())
                text += "*";
        }
        return text + Format(" shield {0}", data->propertyData()->GetLongProp("shield"));
    }
};
}

// After any series of messages, in any number of frames, the entity is as one that comes just then.
TEST_F(AoiSeries, EndsAsTheServerHasIt) {
    for (int round = 0; round < 15; ++round) {
        story = Format("{0}: ", round);
        if (!scene.GetEntityData(ID)) Add();
        for (int acts = 1 + Throw(8); acts > 0; --acts) {
            Act();
            if (int frames = Throw(2) * Throw(12)) {
                story += Format("| {0}\n", frames);
                After(0.02 * frames);
            }
        }
        if (buffs.erase(STUN)) {    // its walks were in vain
            Tell(12, "BuffRemove", Format(R"(,"id":{0})", STUN));
            if (life > 0) Walk(Place());
        }
        Pass(12);
        ASSERT_TRUE(scene.GetEntity(ID)) << story;
        if (life == 0) continue;    // bodies fade
        ASSERT_LT(Deviation(), 0.5f) << story;
        std::string seen = Seen();
        Tell(2, "EntityDel", "");
        After(0.2);
        Add();
        Pass(3);
        ASSERT_EQ(seen, Seen()) << story;
    }
}

TEST_F(AoiSeries, IsWhereItWasToldAlsoIfTheWayCantBegin) {
    isPlayer = true;
    Add();
    Pass(2);
    const std::function<void()> cases[] = {
        [&] { Fly(), After(0.8), Roll(); },    // he lies on the ground
        [&] {
            Walk({2, 0, 8}, 1), Tell(3, "EntityMove", At(from, "cur") + At(to, "tar") + SKILLING);
        },
        [&] {
            Walk({-2, 0, 2}, 1), After(0.2), Roll();
        },
        [&] {
            Fly(), After(0.8), Roll(), Skill({-5, 0, 1});
        },
        [&] {
            Roll(), Skill({-2, 0, -3});
        },
        [&] {
            Skill({1, 0, 1}), Walk({9, 0, 1}), Skill({1, 0, 1});
        },
    };
    for (auto& tell : cases) {
        story.clear();
        tell();
        Pass(5);
        EXPECT_LT(Deviation(), 0.5f) << story;
    }
}

TEST_F(AoiSeries, WhoWalksGoesOnWhileToldOfAnotherPlace) {
    Add();
    Pass(2);
    Walk({0, 0, 9});
    After(0.3);
    for (int frame = 0; frame < 30; ++frame) {
        if (frame % 10 == 0) Walk({float(frame) / 10, 0, 9});
        Vector3 before = scene.GetEntity(ID)->position();
        Frame::Run(0.02);
        EXPECT_GT(Distance(scene.GetEntity(ID)->position(), before), 0.04f) << frame;
    }
}

// The same answer of the server tells where he goes then.
TEST_F(AoiSeries, WhoIsThrownFliesBeforeHeGoesOn) {
    auto transmit = [this] { Stand({-3, 0, 1}), Tell(15, "TransmitPosition", At(to)); };
    const std::function<void()> cases[] = {
        [&] { Walk({4, 0, 4}); },   [&] { Roll(); },
        [&] { transmit(); },        [&] { Skill(to); },
        [&] { transmit(), Fly(); }, [&] { transmit(), Fly(), Walk({1, 0, 1}), Skill(to), Roll(); },
    };
    isPlayer = true;
    Add();
    Pass(2);
    for (auto& tell : cases) {
        story.clear();
        Fly();
        tell();
        bool hasFlown = false;
        for (int frames = 0; frames < 150; ++frames) {
            Frame::Run(0.04);
            hasFlown |= scene.GetEntityData(ID)->stateData->state() == EntityState::Fly;
        }
        EXPECT_TRUE(hasFlown) << story;
        EXPECT_LT(Deviation(), 0.5f) << story;
    }
}

// The second time its model and the effects come from the cache, before it has its properties and is shown.
TEST_F(AoiSeries, WhoComesAgainWithBuffsShowsThemAgain) {
    buffs = {2, 4};
    for (bool player : {false, true}) {
        isPlayer = player;
        for (int i = 0; i < 2; ++i) {
            Add();
            Pass(3);
            EXPECT_EQ(Seen(), Format("state 1 hp 100 motion stand shown true buffs 2* 4* shield {0}", player ? 0 : 20));
            Tell(2, "EntityDel", "");
            After(0.2);
        }
    }
}
