#include <random>
#include <set>

#include <gtest/gtest.h>

#include "base/Text.h"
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
        Tell(1, "EntityAdd",
             Format(R"(,"etype":{0},"objId":{1},"name":"","prof":{2},"level":1,"groupId":0,"extra":"{3}")",
                    isPlayer ? 1 : 2, isPlayer ? 1 : 101, isPlayer ? 1 : 0, extra) +
                 At(to) + At({0, 0, 1}, "forward"));
        if (life == 0) Tell(6, "EntityDie", R"(,"isSoul":0)");
    }
    void Walk(const Vector3& target) {
        from = Place();
        to = target;
        start = Time::now();
        Tell(3, "EntityMove", At(from, "cur") + At(to, "tar") + R"(,"speed":300,"isSkilling":0)");
    }
    void Act() {
        // A walk that is told before the client shows the entity ends where it begins.
        bool isShown = Time::now() > come + 0.15;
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
            case 4: return Walk(isShown ? Somewhere() : Place());
            case 5: return Walk(Place());
            case 6: Stand(Place() + Vector3(0, 0, 3)); return Tell(16, "EntityFly", At(to) + R"(,"duration":50)");
            case 10:
                if (!isPlayer) return;
                Stand(Place() + Vector3(2, 0, 0));
                return Tell(5, "EntityRoll", At(to));
            case 7:
                Stand(Place());
                return Tell(10, "EntitySkillNew", At(to) + At({0, 0, 1}, "forward") + R"(,"exprId":3001,"tars":[])");
            case 8: {
                int id = 1 + Throw(5);
                if (!buffs.insert(id).second) return;
                return Tell(
                    11, "BuffAdd",
                    Format(R"(,"info":{{"id":{0},"curLayer":1,"totalTick":0,"duration":600000,"creator":7}})", id));
            }
            default:
                for (int id : std::exchange(buffs, {})) Tell(12, "BuffRemove", Format(R"(,"id":{0})", id));
        }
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
        for (auto& [id, buff] : data->AsFight()->buffData->mBuffDic) text += " " + std::to_string(id);
        return text;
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
        if (!buffs.empty()) {
            for (int id : std::exchange(buffs, {})) Tell(12, "BuffRemove", Format(R"(,"id":{0})", id));
            if (life > 0) Walk(Place());
        }
        Pass(12);
        ASSERT_TRUE(scene.GetEntity(ID)) << story;
        if (life == 0) continue;    // bodies fade
        Vector3 place = scene.GetEntity(ID)->position();
        ASSERT_LT(Distance({place.x, 0, place.z}, Place()), 0.5f) << story;
        std::string seen = Seen();
        Tell(2, "EntityDel", "");
        After(0.2);
        Add();
        Pass(3);
        ASSERT_EQ(seen, Seen()) << story;
    }
}
