#include <gtest/gtest.h>

#include <random>
#include <set>

#include "data/EffectData.h"
#include "data/FeatureData.h"
#include "data/OutLookData.h"
#include "support/Buffs.h"

using namespace Orvane;

namespace {
constexpr int32_t BUFFS = 13;

// A monster whose listeners add and remove buffs at random, and may remove it.
struct Actor : Living {
    Actor(BuffWorld& world, int64_t id, uint32_t seed) : world(world), data(world.AddMonster(id)), random(seed) {
        data->SetMode(EntityMode::SINGLE);
        data->coreProp->Parse({{"hpMax", 1000}, {"hp", 300}, {"atk", 100}, {"rideId", 5}});
        data->outlook->set_curModel(9);
        data->buffData->notify->Bind(Bind<&Actor::OnBuff>(this));
        for (VxData* node :
             std::initializer_list<VxData*>{data->buffData->notify.get(), data->outlook.get(), data->cosPlayData.get(),
                                            data->skillHandler.get(), data->moveHandler.get(), data->effect.get()})
            node->Bind(Bind<&Actor::OnChange>(this));
        for (auto* name : {"rideId", "hadeState", "isFobidSprint", "hpMax", "atk", "hp"})
            for (auto& bag : {data->coreProp, data->changeProp}) bag->GetProp(name)->Bind(Bind<&Actor::OnChange>(this));
    }
    void OnBuff(VxData* node) {
        auto& told = *static_cast<BuffNotifyData*>(node);
        if (told.buffEvent == BuffEvent::DEL) {
            shown.erase(told.buffID);
            std::erase_if(effects, [&](auto& entry) { return entry.second == told.buffID; });
        } else {
            shown.insert(told.buffID);
            if (told.effectID > 0) effects[told.effectID] = told.buffID;
        }
    }
    void OnChange(VxData*) {
        if (depth == 3 || random() % 3) return;
        ++depth;
        Act();
        --depth;
    }
    void Act() {
        if (isGone) return;
        BuffData& buffs = *data->buffData;
        int32_t id = int32_t(random() % BUFFS) + 1;
        switch (random() % 16) {
            case 0: return buffs.ClearData();
            case 1: return buffs.RemoveBuffByType(id % 3);
            case 2:
                if (random() % 8) return;
                isGone = true;
                return world.datas().UnregEntityData(data->id(), false);
            case 3:
            case 4:
            case 5:
            case 6:
            case 7: return buffs.RemoveBuff(id);
            default: return buffs.AddBuff(id);
        }
    }

    BuffWorld& world;
    MonsterData* data;
    std::mt19937 random;
    std::set<int32_t> shown;
    std::map<int32_t, int32_t> effects;    // that the view shows, and the buff with which each is hidden
    int depth = 0;
    bool isGone = false;
};
}

// Whatever the listeners do, only buffs that exist have effects, and in the end nothing is left of them.
TEST(BuffSeries, ListenersMayAct) {
    const char* overlay = R"("overlayType":1)";
    BuffWorld world(
        {{1, R"("type":1, "keepEffectId":1)", R"({"effectType":11, "effectValue1":"1"})"},
         {2, R"("type":2, "isRemoveEnterChange":true)", R"({"effectType":11, "effectValue1":"2"})"},
         {3, overlay, R"({"effectType":10, "effectValue1":"3"}, {"effectType":5})"},
         {4, R"("keepEffectId":1)", R"({"effectType":11, "effectValue1":"1", "heartbeat":0.5}, {"effectType":12})"},
         {5, "", R"({"effectType":12}, {"effectType":18}, {"effectType":2, "effectValue1":"atk=atk*0.5"})"},
         {6, R"("mutexId":1)", R"({"effectType":2, "effectValue1":"atk=7"}, {"effectType":16})"},
         {7, R"("mutexId":1)", R"({"effectType":19}, {"effectType":2, "effectValue1":"atk=atk+1"})"},
         {8, "", R"({"effectType":20, "effectValue1":"3"}, {"effectType":9})"},
         {9, R"("type":1, "keepEffectId":2)", R"({"effectType":6, "effectValue1":"1"}, {"effectType":8})"},
         {10, R"("waitTime":1)", R"({"effectType":10, "effectValue1":"2"}, {"effectType":18})"},
         {11, R"("duration":1, "keepEffectId":1)", R"({"effectType":11, "effectValue1":"3"}, {"effectType":12})"},
         {12, R"("isRemoveQuitChange":true, "keepEffectId":2)", R"({"effectType":5}, {"effectType":12})"},
         {BUFFS, R"("type":2)", R"({"effectType":7, "effectValue1":"1"})"}});
    SetTable("monster", R"({"1":{"configId":1, "modelId":31, "isUseFormula":true, "base_hpMax":"500"},
                            "2":{"configId":2, "modelId":32, "isUseFormula":true, "base_hpMax":"1000"},
                            "3":{"configId":3, "modelId":33, "isUseFormula":true, "base_hpMax":"700"}})");
    LogWatch log;
    for (uint32_t seed = 1; seed <= 400 && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Actor actor(world, 100 + seed, seed);
        for (int step = 0; step < 8 && !actor.isGone; ++step) {
            actor.Act();
            if (step % 3 == 2) world.After(0.7);
        }
        if (actor.isGone) continue;

        MonsterData& data = *actor.data;
        BuffData& buffs = *data.buffData;
        actor.depth = 3;    // from this depth on listeners don't act
        std::set<int32_t> known, effects, lasting;
        std::unordered_map<int32_t, int32_t> states;
        for (auto& [id, buff] : buffs.mBuffDic) {
            known.insert(id);
            if (buff->isActive && buff->config.keepEffectId > 0) lasting.insert(buff->config.keepEffectId);
            for (int32_t type : {5, 8, 9, 10, 11, 12, 16, 18, 19})
                if (buff->isActive && buff->IsHaveEffect(type)) ++states[type];
        }
        EXPECT_EQ(actor.shown, known);
        for (auto& [effect, buff] : actor.effects) effects.insert(effect);
        EXPECT_EQ(effects, lasting);
        for (auto& [type, count] : buffs.mStateDic) EXPECT_EQ(count, states[type]) << "state " << type;
        EXPECT_EQ(buffs.mIsCosPlay, states[10] + states[11] > 0);
        EXPECT_EQ(data.coreProp->GetBoolProp("hadeState"), states[12] > 0);
        EXPECT_EQ(data.coreProp->GetBoolProp("isFobidSprint"), states[18] + states[19] > 0);

        buffs.ClearData();
        EXPECT_EQ(data.outlook->curModel(), 9);
        EXPECT_EQ(data.mCurProp, data.coreProp);
        EXPECT_EQ(data.coreProp->GetLongProp("hpMax"), 1000);
        for (auto& bag : {data.coreProp, data.changeProp}) EXPECT_EQ(bag->GetProp("atk")->variation(), 0);
        EXPECT_FALSE(buffs.mIsCosPlay || data.featureData->mIsCosPlay || data.cosPlayData->isChangeProp);
        EXPECT_EQ(data.cosPlayData->beforeID() + data.cosPlayData->afterID() + data.cosPlayData->monsterID(), 0);
        world.datas().UnregEntityData(data.id(), false);
    }
    EXPECT_EQ(log.text, "");
}
