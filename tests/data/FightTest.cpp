// A whole fight in SINGLE mode, with data only: entities have no views.
#include <gtest/gtest.h>

#include "base/Text.h"
#include "core/RandomHelper.h"
#include "data/DamageHelper.h"
#include "data/FeatureData.h"
#include "data/HitBoxData.h"
#include "data/StateData.h"
#include "net/ProtoHelper.h"
#include "resources/ConfigHelper.h"
#include "support/Buffs.h"

using namespace Orvane;

namespace {
// Does what the views do: attacks when a skill would, and applies the damage.
struct Fight {
    // Plays the view of one entity. Arrive binds OnHit to the entity's behitBox, so each share
    // that Strike deals comes back here and is taken off the hp.
    struct Fighter : Living {
        Fight* fight;
        FightData* data;
        void OnHit(VxData*) {
            BeHitBoxData& hit = *data->coreData->behitBox;
            // The hp stops at 0, so a hit of 100 on 30 hp is logged with its full 100 but leaves
            // 0. Strike relies on this when it tests for death.
            int64_t hp = std::max<int64_t>(data->mCurProp->GetLongProp("hp") - hit.hurt, 0);
            data->mCurProp->SetProp("hp", hp);
            fight->log += Format("{0}>{1}:{2}={3} ", hit.hitId, data->id(), hit.hurt, hp);
        }
    };

    // Sends a new entity through the same decoding as a server message, then registers it and
    // prepares it for fighting. The extra part is encoded on its own first and nested in the
    // record as text.
    void Arrive(int64_t id, const std::shared_ptr<BaseCoreData>& core, const char* kind, std::string_view type,
                const char* extra) {
        std::string record =
            Format(R"({{"objId":1, "name":"{0}", "prof":0, "level":50, "posx":{1}, "posy":0, "posz":0, {2},
                                             "forwardx":0, "forwardy":0, "forwardz":100, "groupId":0, "extra":"{3}"}})",
                   id, id * 100, kind, World::Encoded(type, extra));
        core->Parse(ProtoHelper::DecodeMsg(World::Encoded("EntityAdd", record), "EntityAdd"), id);
        auto* data = static_cast<FightData*>(world.Add(core));
        data->config = ConfigHelper::GetFlxConfig("monster", core->etype == EntityType::MONSTER ? 1 : 0);
        for (auto& buff : core->buffList) data->buffData->AddBuff(buff);
        // SINGLE has to be set before UpdatePropData, because the mode decides whether a monster's
        // properties come from its row or from the record.
        data->SetMode(EntityMode::SINGLE);
        data->Init();
        data->UpdatePropData();
        // The entity type serves as the feature id: players (etype 1) get feature 1 and monsters
        // (etype 2) get feature 2.
        data->featureData->InitList({core->etype});
        auto& fighter = fighters.emplace_back(std::make_unique<Fighter>());
        fighter->fight = this;
        fighter->data = data;
        core->behitBox->Bind(Bind<&Fighter::OnHit>(fighter.get()));
    }

    bool Strike(FightData& attacker) {    // false: there is no target
        auto around = attacker.GetAttackList(0, true);
        if (attacker.isDead || around.empty()) return false;
        // A stunned attacker skips its attack but still returns true, because it has a target.
        // Returning false could end the fight while everybody left is stunned.
        if (attacker.buffData->IsHaveEffect(BuffEffectType::Stun)) return true;
        // The draw comes from the shared generator, so an added or dropped draw anywhere shifts
        // all later numbers of the run.
        int64_t targetId = around[size_t(RandomHelper::RandomInt(int32_t(around.size()), 0))]->id();
        FightData& target = *world.datas().GetEntityData(targetId)->AsFight();
        attacker.featureData->Trigger(FeaTriggerType::USE_SKILL, &attacker);
        HitBoxData& box = *attacker.coreData->attackBox;
        // Rounding can leave a rest in the box: 7 in shares of 0.4 and 0.6 gives 2 and 4, and 1
        // remains. ClearDamage settles such rests, so it has to come before the new damage is
        // added.
        box.ClearDamage();
        FightList hit{&target};
        attacker.featureData->Trigger(FeaTriggerType::CHECK_BOX, &attacker, &hit);
        target.buffData->SetHurtState();
        box.AddDamage(target.id(), DamageHelper::CalcDamage(&attacker, &target));
        // The damage is calculated once and dealt in two hits. Death is tested only after both, so
        // the log can hold a second hit on a target that is already at 0.
        for (float share : {0.4f, 0.6f}) {
            int32_t hurt = box.GetDamage(target.id())->GetDamage(share);
            Hit hit{{}, attacker.id(), hurt, attacker.coreData->etype};
            hit.isShowBehitEffect = true;
            target.coreData->behitBox->Damage(hit);
        }
        if (target.mCurProp->GetLongProp("hp") > 0) return true;
        target.isDead = true;
        target.stateData->set_state(EntityState::Die);
        target.featureData->Trigger(FeaTriggerType::SELF_DEAD, &target);
        attacker.featureData->Trigger(FeaTriggerType::TARGET_DEAD, &target);
        end += Format("{0} dies, ", target.id());
        return true;
    }

    // Plays one complete fight and leaves its summary in end. The generator is seeded before
    // anybody arrives, so draws made during the set-up repeat as well.
    std::string Run(uint32_t seed) {    // returns a list of all hits
        log = end = "";
        RandomHelper::globalRandom().seed(seed);
        const char* player = R"({"magicalList":[], "extraAttr":{"hpMax":850, "hp":850, "teamId":7, "level":50}})";
        const char* wolf = R"({"isAppearing":false, "magicalList":[], "extraAttr":{"campId":2}})";
        Arrive(1, Make<PlayerCoreData>(), R"("etype":1, "buffs":[])", "PlayerExtraInfo", player);
        // Buff 3 has the same effectType as buff 1, the one that stuns, so player 2 starts out
        // stunned.
        Arrive(2, Make<PlayerCoreData>(),
               R"("etype":1, "buffs":[{"id":3, "curLayer":1, "totalTick":1000, "duration":5000, "creator":1}])",
               "PlayerExtraInfo", player);
        for (int64_t id : {3, 4, 5})
            Arrive(id, Make<MonsterCoreData>(), R"("etype":2, "buffs":[])", "MonsterExtraInfo", wolf);
        int turns = 0;
        for (bool isOn = true; isOn; ++turns) {
            world.After(0.5);
            isOn = false;
            // The |= does not short-circuit, so every fighter gets its turn even when an earlier
            // one has already struck. The last round, in which nobody finds a target, is counted
            // too.
            for (auto& fighter : fighters) isOn |= Strike(*fighter->data);
        }
        for (auto& fighter : fighters)
            if (!fighter->data->isDead)
                end += Format("{0} has {1} hp left, ", fighter->data->id(), fighter->data->mCurProp->GetLongProp("hp"));
        end += Format("{0} turns", turns);
        // Fighters hold plain pointers to the entities, so they go first. The ids 1 to 5 must then
        // be free again, because the next Run registers them anew in the same world.
        fighters.clear();
        for (int64_t id = 1; id <= 5; ++id) world.datas().UnregEntityData(id, false);
        return log;
    }

    BuffWorld world{{{1, R"("duration":1.5)", R"({"effectType":5})"},    // stuns
                     {2, R"("duration":3, "isRemoveBeHit":true)", R"({"effectType":2, "effectValue1":"hpMax=500"})"},
                     {3, "", R"({"effectType":5})"}}};
    // Callbacks hold the address of each Fighter, so each one is allocated separately and stays
    // put when the vector grows. Being declared after world, the vector is also destroyed before
    // it.
    std::vector<std::unique_ptr<Fighter>> fighters;
    std::string log, end;
};
}

TEST(Fight, GivesTheSameNumbersEveryTime) {
    Fight fight;
    // Run brings its own entity 1, so that id has to be free beforehand.
    fight.world.datas().UnregEntityData(1, false);
    SetTable("config", "{}");
    SetTable("monster", R"({"1":{"modelId":5, "isUseFormula":true, "base_hpMax":"x=100*40", "clientConsumeHp":300}})");
    SetTable("feature", R"({"1":[{"effects":[{"triggerOccasion":9, "executeChance":2500, "trueEffect":1}]}],
                            "2":[{"effects":[{"triggerOccasion":8, "executeChance":5000, "cd":2000, "trueEffect":2}]}]})");
    SetTable("feature_effect", R"({"1":[{"type":1, "effectTarget":2, "value":"1"}],
                                   "2":[{"type":1, "effectTarget":1, "value":"2"}]})");
    std::string first = fight.Run(7);
    // Run overwrites end, so it is compared before the next fight. The text depends on the number
    // and order of all random draws, and a harmless reordering in the fight code can change it.
    EXPECT_EQ(fight.end, "1 dies, 4 dies, 2 dies, 3 has 1272 hp left, 5 has 857 hp left, 44 turns");
    // The same seed in the same world must give the same log, which shows that a finished fight
    // leaves nothing behind that alters the next one.
    EXPECT_EQ(fight.Run(7), first);
    EXPECT_NE(fight.Run(8), first);
}
