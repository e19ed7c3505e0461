/*
 * Plays short fights on a FightStage and checks what they leave behind: states, hp, shown damage
 * numbers and the targets of a box. The fixture hands ROWS to the stage in its constructor, so
 * that skills, monsters and motions with known timings exist before the first entity is made. A
 * test places entities, starts a skill with Use, lets the scene run with After and then compares.
 * The moment at which After stops is part of what is tested: 0.2 s, for example, lies between a
 * check at 0.1 and its hit at 0.3. Helpers such as Numbers listen to the data while the strikes
 * are running.
 */
#include <gtest/gtest.h>

#include "components/VxAnimation.h"
#include "components/VxAttack.h"
#include "core/GlobalConstant.h"
#include "data/ActionConfig.h"
#include "data/AoiSkillData.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/EntityTables.h"
#include "data/GestSkillData.h"
#include "data/OutLookData.h"
#include "data/SkillCDData.h"
#include "entities/FightStage.h"
#include "resources/ConfigHelper.h"

using namespace Orvane;
using S = EntityState;

namespace {
// Neither 101 nor 201 has a row under "monster" in ROWS, so both must come from the tables that
// the stage brings along.
constexpr int32_t BOAR = 101, ELDER = 201;                     // monsters
constexpr int32_t GORE = 3001, CHARGE = 3011, STAMP = 3111;    // skills of the sample
// These must match the ids under "expression_skill" in ROWS. 92 and 94 have no name here because
// they are only reached as followers of 91 and 93. OTHER has no row in "initiative_skill_level":
// it is never used directly, only played in place of GORE.
constexpr int32_t COMBO = 91, PARTS = 93, ALL = 95, THREE = 96, REACH = 97, OTHER = 98;
// The keys of "initiative_skill_level" are the id with the level behind it: skill 91 at level 1 is
// "911". The motion "stand" checks for targets at 0.1 s and hits at 0.3 s in both models; model
// 201 has a box 20 wide, model 202 one of 1 with targetCheck. A skill with the action "stand"
// therefore behaves differently depending on who uses it. Monster 94 leads to model 203, whose
// motion prefab doesn't exist.
constexpr const char* ROWS = R"({
    "expression_skill": {
        "91": {"id": 91, "selectType": 2, "triggerDistance": [0, 8, 120], "actionName": "attack", "recordPoint": 0.2,
               "hitBackPoint": 0.7, "canRunPoint": 0.8, "nextPartPoint": -1, "headInputSkill": 91, "nextInputSkill": 92},
        "92": {"id": 92, "selectType": 2, "triggerDistance": [0, 8, 120], "actionName": "special", "recordPoint": -1,
               "hitBackPoint": -1, "canRunPoint": 0.8, "nextPartPoint": -1, "headInputSkill": 91, "nextInputSkill": 91},
        "93": {"id": 93, "selectType": 2, "triggerDistance": [0, 8, 120], "actionName": "attack", "recordPoint": -1,
               "hitBackPoint": -1, "canRunPoint": -1, "nextPartPoint": -1, "nextPartSkill": 94},
        "94": {"id": 94, "selectType": 2, "triggerDistance": [0, 8, 120], "actionName": "special", "recordPoint": -1,
               "hitBackPoint": -1, "canRunPoint": -1, "nextPartPoint": -1, "headPartSkill": 93, "hitNextPartSkill": 3001},
        "95": {"id": 95, "selectType": 2, "triggerDistance": [0, 1, 120], "actionName": "stand", "targetQuantity": 0,
               "recordPoint": -1, "hitBackPoint": -1, "canRunPoint": -1, "nextPartPoint": -1},
        "96": {"id": 96, "selectType": 2, "triggerDistance": [0, 1, 120], "actionName": "stand", "targetQuantity": 3,
               "recordPoint": -1, "hitBackPoint": -1, "canRunPoint": -1, "nextPartPoint": -1},
        "97": {"id": 97, "selectType": 2, "triggerDistance": [0, 9, 120], "actionName": "stand", "targetQuantity": 1,
               "recordPoint": -1, "hitBackPoint": -1, "canRunPoint": -1, "nextPartPoint": -1},
        "98": {"id": 98, "selectType": 2, "triggerDistance": [0, 8, 120], "actionName": "special", "skillCD": 2,
               "recordPoint": -1, "hitBackPoint": -1, "canRunPoint": -1, "nextPartPoint": -1}},
    "initiative_skill_level": {"911": {"id": 91, "level": 1, "exprId": 91}, "931": {"id": 93, "level": 1, "exprId": 93},
        "951": {"id": 95, "level": 1, "exprId": 95}, "961": {"id": 96, "level": 1, "exprId": 96},
        "971": {"id": 97, "level": 1, "exprId": 97}},
    "monster": {"91": {"configId": 91, "modelId": 201, "monsterType": 1, "isUseFormula": true, "base_hpMax": "2",
                       "base_speed": "3", "fixDamage": 1, "dieFlyRate": 1},
                "94": {"configId": 94, "modelId": 203, "monsterType": 1, "isUseAppearMotion": true},
                "93": {"configId": 93, "modelId": 202, "monsterType": 1, "base_speed": "3"},
                "92": {"configId": 92, "modelId": 201, "monsterType": 1, "isUseFormula": true, "base_hpMax": "99",
                       "base_speed": "3", "isEndure": true, "monsterCamp": 7}},
    "model": {"203": {"modelId": 203, "path": "Model/Boar", "modelPrefabName": "boar.prefab",
                      "motionPrefabName": "missing.prefab"}},
    "frame_action": {
        "201": [{"name": "stand", "loops": 1,
                 "checkBox": [{"time": 0.1, "hurtRate": 1, "hitBoxCenter": [0, 1, 0], "hitBoxSize": [20, 2, 20]}],
                 "hitBox": [{"time": 0.3, "targetMotion": "rigidity", "hurtRate": 1}]}],
        "202": [{"name": "stand", "loops": 1, "checkBox": [{"time": 0.1, "hurtRate": 1, "targetCheck": true,
                 "hitBoxCenter": [0, 1, 0], "hitBoxSize": [1, 2, 1]}],
                 "hitBox": [{"time": 0.3, "targetMotion": "rigidity", "hurtRate": 1}]}]}})";

struct FightTest : testing::Test, FightStage {
    // A member is built after the base classes, so the log starts empty once the stage stands and
    // holds only what a test causes.
    LogWatch log;
    FightTest() : FightStage(ROWS) {}
    // Uses the skill at level 1 through the entity's view. Without a target it passes -1, which
    // locks nobody. The result is false when the skill is refused, for instance while it cools
    // down or the entity is stunned.
    static bool Use(FightData* data, int32_t skill, int64_t target = -1, bool autoNext = false) {
        return View(data).UseSkill(skill, 1, target, autoNext);
    }
    // Enemies without views, in a row along x.
    std::vector<int64_t> Crowd(int count, float step) {
        std::vector<int64_t> ids;
        for (int i = 0; i < count; ++i) {
            Vector3 place(step * float(i), 0, 0);
            MonsterData* data = AddMonster(1000 + i, place);
            data->SetMode(EntityMode::SINGLE);
            data->set_camp(Camp::Monster);
            data->coreProp->SetProp("hpMax", int64_t(100000));
            data->coreProp->SetProp("hp", int64_t(100000));
            // There is no view that could place the box in which an enemy is hit, so it is set by
            // hand around his place. It is narrow enough that neighbours 0.2 apart can be told
            // from each other.
            data->coreData->behitBox->SetBound({place, {0.1f, 1, 0.1f}});
            ids.push_back(data->id());
        }
        return ids;
    }
};

// The damage numbers of an entity, as "3:25 ".
struct Numbers : Living {
    // Listens to the damage node of one entity, so a test with two enemies needs two of these.
    explicit Numbers(FightData* data) { data->damage->Bind(Bind<&Numbers::On>(this)); }
    void On(VxData* node) {
        auto& told = *static_cast<DamageData*>(node);
        // Each number ends with a space, even the last one. The expected strings need it too, and
        // counting the spaces counts the numbers.
        text += std::to_string(int(told.type)) + ":" + std::to_string(told.value) + " ";
    }
    std::string text;
};
}

// Four boars show whom a strike may reach: the enemy 1.5 in front loses hp and staggers, the one
// 1.5 behind and the one of the striker's own camp don't.
TEST_F(FightTest, AStrikeHitsTheEnemyInFrontAndStaggersHim) {
    FightData* boar = Monster(BOAR, {0, 0, 0}, 0, Camp::Player);
    FightData* front = Monster(BOAR, {0, 0, 1.5f}, 180);
    FightData* behind = Monster(BOAR, {0, 0, -1.5f});
    FightData* friendly = Monster(BOAR, {0.5f, 0, 1.5f}, 180, Camp::Player);
    int64_t life = Hp(front);
    // Other tests reckon with the same 440, so a changed boar row is noticed here first.
    ASSERT_EQ(life, 440);
    EXPECT_TRUE(Use(boar, GORE));
    After(0.45);
    EXPECT_EQ(State(boar), S::Skill);
    EXPECT_LT(Hp(front), life);
    EXPECT_EQ(State(front), S::RigiditySlight);
    EXPECT_EQ(Hp(behind), life);
    EXPECT_EQ(Hp(friendly), life);
    // The times add up: at 0.45 + 0.6 = 1.05 s the motion is over but the cooldown of 1.3 s isn't,
    // and at 1.45 s both are.
    After(0.6);
    EXPECT_EQ(State(boar), S::Stand);
    EXPECT_FALSE(Use(boar, GORE));    // it cools down for 1.3 s
    After(0.4);
    EXPECT_EQ(State(front), S::Stand);
    EXPECT_TRUE(Use(boar, GORE));
}

TEST_F(FightTest, ADeadMonsterFallsAndDisappears) {
    FightData* boar = Monster(BOAR, {0, 0, 0}, 0, Camp::Player);
    FightData* victim = Monster(BOAR, {0, 0, 1.5f}, 180);
    // The id is kept because the entity is gone at the end, when the pointer can't be used any
    // more.
    int64_t id = victim->id(), before = Hp(victim);
    int strikes = 0;
    while (Hp(victim) > 0 && strikes < 99) {
        // Use gives 1 when the strike is accepted and 0 when it is refused, so trying again every
        // 0.1 s counts only real strikes, not the attempts during the cooldown.
        strikes += Use(boar, GORE);
        After(0.1);
        EXPECT_LE(Hp(victim), before);
        before = Hp(victim);
    }
    After(0.1);
    EXPECT_NEAR(strikes, 4, 2);    // each takes 8 % of the hp twice, and up to 50 more
    EXPECT_TRUE(victim->isDead);
    EXPECT_EQ(victim->dieHandler->killerID(), boar->id());
    EXPECT_EQ(victim->buffData->GetLastEnemy(), boar->id());
    EXPECT_TRUE(State(victim) == S::Die || State(victim) == S::Fly) << State(victim);
    // Even when a move is forced with true, a dead monster must stay where it is.
    EXPECT_FALSE(View(victim).CanMove(true));
    After(8);
    EXPECT_FALSE(datas().GetEntityData(id));
}

TEST_F(FightTest, AMonsterWithoutMotionsAppearsAndDies) {
    // Row 94 has isUseAppearMotion but a motion prefab that is missing. The states Appear and Die
    // must still come to an end, though no motion is there to finish them.
    auto core = Core(EntityType::MONSTER, 94, {});
    core->initState = S::Appear;
    int64_t id = GlobalContext::sceneManager->CreateEntity(core);
    After(2);
    FightData* ghost = datas().GetEntityData(id)->AsFight();
    ghost->SetMode(EntityMode::MULT);
    EXPECT_EQ(State(ghost), S::Stand);
    // Nobody strikes him: hp and isDead are both set directly, and the states have to follow from
    // the data alone.
    ghost->coreProp->SetProp("hp", 0);
    ghost->isDead = true;
    After(3);
    EXPECT_EQ(State(ghost), S::DisAppear);
}

TEST_F(FightTest, AStampThrowsThemIntoTheAirAndTheyGetUpAgain) {
    FightData* elder = Monster(ELDER, {0, 0, 0}, 0, Camp::Player);
    FightData* near = Monster(BOAR, {0, 0, 2}, 180);
    FightData* far = Monster(BOAR, {0, 0, 5.5f}, 180);
    EXPECT_TRUE(Use(elder, STAMP));
    std::string states;
    // The state is noted only when it differs from the last one. As last begins with 0, the first
    // state is noted too. The 300 steps of 0.02 s make 6 s, enough to be thrown up, to fall and to
    // stand again, so the list begins and ends with the same number.
    for (int i = 0, last = 0; i < 300; ++i) {
        After(0.02);
        if (State(near) != std::exchange(last, State(near))) states += std::to_string(last) + " ";
        // The step is over when i is compared: 40 means 41 * 0.02 = 0.82 s, and 57 means 1.16 s.
        // In between the larger box reaches the boar at 5.5, which the first one left alone.
        if (i == 40) EXPECT_EQ(State(far), S::Stand);
        if (i == 57) EXPECT_EQ(State(far), S::Rigidity);    // the second box is larger
    }
    EXPECT_EQ(states, "1 6 8 9 1 ");
    // The whole sequence must pass without a message in the log.
    EXPECT_EQ(log.text, "");
}

TEST_F(FightTest, ACheckBoxTakes29TargetsOrTheNearestAndTheLockedOne) {
    FightData* boar = Monster(BOAR, {9, 0, 0}, 0, Camp::Player);
    std::vector<int64_t> crowd = Crowd(40, 0.2f);    // from 0 to 7.8
    // Reads the list that the check fills, in its own order, which is part of what is compared.
    auto targets = [&] {
        std::vector<int64_t> ids;
        for (auto& [id, hurt] : boar->coreData->attackBox->damageList) ids.push_back(id);
        return ids;
    };
    EXPECT_TRUE(Use(boar, ALL));
    // After 0.2 s the check at 0.1 has filled the list and the hit at 0.3 is still to come.
    After(0.2);
    // In the order in which they came into the scene.
    EXPECT_EQ(targets(), std::vector(crowd.begin(), crowd.begin() + 29));
    // The attack is stopped before its hit, and 0.1 s later the boar is free for the next skill.
    View(boar).StopAttack();
    After(0.1);
    EXPECT_TRUE(Use(boar, THREE));
    After(0.2);
    // Three targets are chosen from the first 29 only. The boar stands at 9, and crowd[39] at 7.8
    // would be nearest, but the last one taken in is crowd[28] at 5.6; then come 5.4 and 5.2.
    EXPECT_EQ(targets(), (std::vector{crowd[28], crowd[27], crowd[26]}));
    View(boar).StopAttack();
    After(0.1);
    EXPECT_TRUE(Use(boar, THREE, crowd[35]));
    After(0.2);
    // crowd[35] isn't among the first 29 either, but it is locked. It takes the last of the three
    // places, so crowd[26] drops out.
    EXPECT_EQ(targets(), (std::vector{crowd[28], crowd[27], crowd[35]}));
}

TEST_F(FightTest, ABoxWithTargetCheckReachesItsTarget) {
    FightData* elder = Monster(ELDER, {0, 0, 0}, 0, Camp::Player);    // his model is scaled up
    FightData* passed = Monster(BOAR, {0, 0, 3}, 180);
    FightData* locked = Monster(BOAR, {0, 0, 6}, 180);
    int64_t life = Hp(locked);
    // A box of 1 around the elder would reach neither the boar at 3 nor the one at 6. With
    // targetCheck the locked one is hit all the same, and the one standing between them is spared.
    EXPECT_TRUE(Use(elder, REACH, locked->id()));
    After(0.4);
    EXPECT_LT(Hp(locked), life);
    EXPECT_EQ(Hp(passed), life);
}

// Two monsters whose models are missing get the same default model, but have boxes of their own.
TEST_F(FightTest, ADefaultModelStrikesLikeTheMissingOne) {
    FightData* boar = Monster(BOAR, {-20, 0, 0}, 0, Camp::Player);
    FightData* other = Monster(93, {0, 0, 0}, 0, Camp::Player);
    FightData* passed = Monster(BOAR, {0, 0, 3}, 180);
    FightData* locked = Monster(BOAR, {0, 0, 6}, 180);
    // Reports the model's own path as one that couldn't be loaded. True means that the error has
    // been dealt with.
    for (auto [data, model] : {std::pair{boar, 201}, {other, 202}})
        EXPECT_TRUE(View(data).LoadError(ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", model))));
    After(0.2);
    // Both enemies are boars with the same full hp, so one value serves for the hit one and the
    // spared one.
    int64_t life = Hp(locked);
    // The first monster strikes with the wide box of model 201 before the second uses the small
    // one of model 202, although both now show the same default model.
    EXPECT_TRUE(Use(boar, ALL));
    After(0.4);
    EXPECT_TRUE(Use(other, REACH, locked->id()));
    After(0.4);
    EXPECT_LT(Hp(locked), life);
    EXPECT_EQ(Hp(passed), life);
}

// The elder is also given the boar's motions.
TEST_F(FightTest, AMonsterIsSeenInItsNewShape) {
    FightData* boar = Monster(BOAR, {0, 0, 0});
    // Three things have to be true: the view has an object, it is active, and its renderer is
    // switched on. A new shape that is loaded but left hidden fails only at the last one.
    auto isSeen = [&] {
        auto* model = View(boar).GetGameObject();
        return model && View(boar).isActive() && model->GetComponentInChildren<MeshRenderer>()->enabled();
    };
    EXPECT_TRUE(isSeen());
    boar->outlook->set_curModel(202);
    After(0.2);
    EXPECT_TRUE(isSeen());
}

TEST_F(FightTest, CombosAndPartsFollowByThemselves) {
    FightData* boar = Monster(BOAR, {0, 0, 0}, 0, Camp::Player);
    FightData* target = Monster(BOAR, {0, 0, 1.5f}, 180);
    VxAttack& attack = *dynamic_cast<VxAttack*>(View(boar).GetComponent("attack"));
    // Each row holds the skill to use and what curSkill must be 0.5 s, 1 s and 2.5 s later. The
    // combo goes from 91 to 92 and ends there, as the next of 92 is the head 91 again. The parts
    // go from 93 to 94 by nextPartSkill and from there to GORE by hitNextPartSkill.
    for (auto [skill, first, second, last] : {std::array{COMBO, 91, 92, 92}, {PARTS, 93, 94, GORE}}) {
        // Full hp for each round, so that the target can't die of the strikes of the round before
        // and break the chain.
        target->propertyData()->SetProp("hp", int64_t(440));
        EXPECT_TRUE(Use(boar, skill, target->id(), true));
        After(0.5);
        EXPECT_EQ(attack.curSkill(), first);
        After(0.5);
        EXPECT_EQ(attack.curSkill(), second);
        EXPECT_EQ(State(boar), S::Skill);
        After(1.5);
        EXPECT_EQ(attack.curSkill(), last);    // the first part has hit a target
        After(1.5);
    }
    EXPECT_EQ(State(boar), S::Stand);
    target->propertyData()->SetProp("hp", int64_t(0));
    // The target has no hp left. The first part is still played, since it was asked for, but
    // nothing follows it.
    EXPECT_TRUE(Use(boar, COMBO, target->id(), true));
    After(0.8);
    EXPECT_EQ(attack.curSkill(), 91);    // the second part finds no target
}

TEST_F(FightTest, BuffsReplaceSkillsStunAndProtect) {
    FightData* boar = Monster(BOAR, {0, 0, 0}, 0, Camp::Player);
    FightData* target = Monster(BOAR, {0, 0, 1.5f}, 180);
    VxAttack& attack = *dynamic_cast<VxAttack*>(View(boar).GetComponent("attack"));
    // The replacement is entered twice: in the table, which knows the pair of skills, and in the
    // boar's own gestData, which puts it into force for him.
    EntityTables::AddGestSkill(GORE, OTHER);
    boar->gestData->ChangeSkill(GORE, OTHER);
    EXPECT_TRUE(Use(boar, GORE));
    After(0.1);
    EXPECT_EQ(attack.curSkill(), OTHER);
    // The cooldown is also entered for the skill that was asked for, not just for the one that was
    // played.
    EXPECT_TRUE(attack.IsSkillAtCD(GORE));
    // 0.1 + 1.7 = 1.8 s lies between the 1.3 s of GORE and the 2 s that OTHER has as its skillCD.
    After(1.7);
    EXPECT_FALSE(Use(boar, GORE));    // its own cooldown is over, that of its replacement isn't
    boar->gestData->RemoveSkill(GORE);

    Numbers numbers(target);
    target->buffData->AddState(BuffEffectType::Invincible);
    int64_t life = Hp(target);
    // Accepted at once: without the replacement, only GORE's own cooldown counts, and that is
    // over.
    EXPECT_TRUE(Use(boar, GORE));
    After(0.5);
    EXPECT_EQ(Hp(target), life);
    // Both hits of GORE arrive and are shown with the value -1, but they take no hp.
    EXPECT_EQ(numbers.text, "5:-1 5:-1 ");
    boar->buffData->AddBuff(3);
    After(0.1);
    EXPECT_EQ(State(boar), S::Stun);
    // CHARGE hasn't been used yet in this test, so it can't be cooling down; the stun alone
    // refuses it.
    EXPECT_FALSE(Use(boar, CHARGE));
}

TEST_F(FightTest, HitsShowTheirNumbers) {
    FightData* boar = Monster(BOAR, {0, 0, 0});
    Numbers numbers(boar);
    // Each row gives the flags of a hit of 7 and the numbers it must show. A critical hit is 3, a
    // rout 14, both together 15. A block adds a number of its own in front, without lessening the
    // hit. With a pvpAttr, a critical hit shows 15 plus that value instead of 3: 1 gives 16, 6
    // gives 21.
    struct {
        bool isCrit, isRout, isBlock;
        int32_t pvpAttr;
        const char* shown;
    } cases[] = {{false, false, false, 0, "1:7 "},     {true, false, false, 0, "3:7 "},
                 {false, true, false, 0, "14:7 "},     {true, true, false, 0, "15:7 "},
                 {true, false, true, 0, "13:-1 3:7 "}, {true, false, false, 1, "16:7 "},
                 {true, false, false, 6, "21:7 "},     {true, false, false, 7, "22:7 "}};
    auto hit = [&](auto& c) {
        boar->coreData->behitBox->Damage({{c.isCrit, c.isRout, c.isBlock, c.pvpAttr}, 5, 7, EntityType::MONSTER});
    };
    int64_t life = Hp(boar);
    for (auto& c : cases) {
        numbers.text.clear();
        hit(c);
        EXPECT_EQ(numbers.text, c.shown);
        // The life that is expected falls along with the boar's, so each row starts where the last
        // one ended.
        EXPECT_EQ(Hp(boar), life -= 7);
    }
    // The flag holds for a single hit: the first one leaves the hp as they are and uses it up, the
    // second takes 7 again.
    boar->cosPlayData->aysnHp = true;    // the server's hp include the hit already
    hit(cases[0]);
    EXPECT_EQ(Hp(boar), life);
    hit(cases[0]);
    EXPECT_EQ(Hp(boar), life - 7);
}

TEST_F(FightTest, ReportedSkillsArePlayedAndStopped) {
    FightData* boar = Monster(BOAR, {0, 0, 0}, 0, Camp::Player);
    FightData* target = Monster(BOAR, {0, 0, 2}, 180);
    boar->SetMode(EntityMode::MULT);
    target->SetMode(EntityMode::MULT);
    boar->isInView = true;
    // Does what a message from the server does: it fills a record with the skill, the place, the
    // direction and the targets, puts it into the handler and calls UseSkill. The place is 0.5
    // beside the boar, so it can be seen that he is moved there.
    auto report = [&](int32_t skill) {
        auto record = Make<AoiSkillData>();
        record->skillID = skill;
        record->skillLvl = record->step = 1;
        record->pos = {0.5f, 0, 0};
        record->forward = {0, 0, 1};
        record->targetList = {target->id()};
        boar->skillHandler->skillData = record;
        boar->skillHandler->UseSkill();
    };
    report(GORE);
    After(0.5);
    EXPECT_EQ(State(boar), S::Skill);
    EXPECT_NEAR(View(boar).position().x, 0.5f, 0.1f);
    EXPECT_EQ(View(boar).neerTargetID(), target->id());
    EXPECT_EQ(Hp(target), 440);    // the server decides
    boar->skillHandler->StopAttack();
    After(0.1);
    EXPECT_EQ(State(boar), S::Stand);

    // After a pause of the network several messages come at once: a move replaces the skill, which is shown again when
    // it is reported again.
    report(GORE);
    // No After comes between the report and the move, so both reach the boar in the same frame.
    // The move must win.
    View(boar).MoveToPoint({0.5f, 0, 3}, true, false);
    After(0.2);
    EXPECT_EQ(State(boar), S::Run);
    After(2);
    report(GORE);
    After(0.1);
    EXPECT_EQ(State(boar), S::Skill);
    GlobalConstant::IS_SHOW_LOG = true;
    // No row has the id 777. An unknown skill has to end in a message, which is why the log is
    // switched on first.
    report(777);
    EXPECT_TRUE(Contains(log.text, "can't find skill 777")) << log.text;
}

TEST_F(FightTest, WhoIsKnockedAwayAgainInTheAirLandsAtTheNewPlace) {
    FightData* boar = Monster(BOAR, {0, 0, 0});
    // The second push comes 0.1 s after the first, which lasts 0.3 s, so the boar is still on his
    // way to (3, 0, 0) when his goal becomes (3, 0, 3).
    for (const Vector3& to : {Vector3(3, 0, 0), Vector3(3, 0, 3)}) {
        boar->flyHandler->pos = to;
        boar->flyHandler->duration = 0.3f;
        boar->flyHandler->DirtyData();
        After(0.1);
        EXPECT_EQ(State(boar), S::Fly);
    }
    After(1);
    EXPECT_LT(Distance(View(boar).position(), {3, 0, 3}), 0.1f);
}

TEST_F(FightTest, MonstersKeepToTheirRows) {
    FightData* boar = Monster(BOAR, {0, 0, 0}, 0, Camp::Player);
    FightData* frail = Monster(91, {0, 0, 1.5f}, 180);
    EXPECT_EQ(frail->camp(), Camp::Monster);
    EXPECT_TRUE(Use(boar, GORE));
    After(0.5);
    // Row 91 has 2 hp and a fixDamage of 1, so he has 1 left where an ordinary boar would have
    // lost dozens.
    EXPECT_EQ(Hp(frail), 1);
    After(0.4);
    EXPECT_EQ(State(frail), S::Fly);
    // With a dieFlyRate of 1 he is thrown away as he dies: from 1.5 to 4.5, straight away from the
    // striker.
    EXPECT_NEAR(View(frail).position().z, 4.5f, 0.1f);

    auto core = Core(EntityType::MONSTER, 92, {9, 0, 0});
    core->initState = S::Stand;
    int64_t id = GlobalContext::sceneManager->CreateEntity(core);
    After(0.2);
    FightData* hard = datas().GetEntityData(id)->AsFight();
    EXPECT_EQ(hard->camp(), Camp(7));
    auto box = std::make_shared<HitBoxStruct>();
    // Row 92 has isEndure: he can be neither thrown up nor stunned, but he still staggers. The
    // stagger comes last because it is the only one that changes his state.
    for (auto [motion, state] : {std::pair{"float", S::Stand}, {"stun", S::Stand}, {"rigidity", S::Rigidity}}) {
        box->targetMotion = motion;
        hard->coreData->behitBox->Damage({{}, boar->id(), 1, EntityType::MONSTER, box});
        After(0.1);
        EXPECT_EQ(State(hard), state) << motion;
    }
}

// Listeners of each step of a deadly attack remove one of the two entities, or log in again.
TEST_F(FightTest, ListenersMayEndAFight) {
    // Runs its action at the first event only. The action is taken out before it is called,
    // because it may raise the same event again and would otherwise call itself.
    struct Trap : Living {
        explicit Trap(VxData* node, std::function<void()> act) : act(std::move(act)) {
            node->Bind(Bind<&Trap::On>(this));
        }
        void On(VxData*) {
            if (auto now = std::exchange(act, nullptr)) now();
        }
        std::function<void()> act;
    };
    auto& scene = GlobalContext::sceneManager;
    auto fighter = [&](const Vector3& place, float yaw, Camp camp) {
        // Entities that are removed at once.
        auto core = Core<OutlookFightCoreData>(EntityType::OUTLOOK_FIGHT, BOAR, place, yaw);
        core->initState = S::Stand;
        FightData* data = scene->CreateEntityAndData(core)->AsFight();
        data->set_camp(camp);
        After(0.2);
        return data;
    };
    // Seven nodes and four ways to end make 28 fights, each with two new entities.
    for (int node = 0; node < 7; ++node)
        for (int end = 0; end < 4; ++end) {
            FightData* striker = fighter({0, 0, 0}, 0, Camp::Player);
            FightData* target = fighter({0, 0, 1.5f}, 180, Camp::Monster);
            int64_t strikerId = striker->id(), targetId = target->id();
            // With 1 hp left the first hit is deadly, so the nodes of dying are reached as well.
            target->coreProp->SetProp("hp", int64_t(1));
            // Roughly in the order in which a strike touches them: the striker's cooldown and
            // state, then the target's box, its number, death, state and hp.
            VxData* nodes[] = {striker->skillCDData.get(),       striker->stateData.get(),
                               target->coreData->behitBox.get(), target->damage.get(),
                               target->dieHandler.get(),         target->stateData.get(),
                               target->coreProp->GetProp("hp")};
            // The four ends are: the striker is removed, the target is removed, the target's
            // properties are switched, or the scene is cleared and filled again as after a lost
            // connection. The last one also affects entities that the attack is still working
            // with.
            Trap trap(nodes[node], [&] {
                if (end == 0) return scene->RemoveEntity(strikerId);
                if (end == 1) return scene->RemoveEntity(targetId);
                if (end == 2) return void(target->cosPlayData->isChangeProp = true), target->SwichPropData(false);
                scene->ReconnectClearData();
                scene->ReconnectInitData();
            });
            EXPECT_TRUE(Use(striker, GORE));
            After(0.9);
            // An empty action proves that the event came. Without this check a node that is never
            // reached would pass unnoticed.
            EXPECT_FALSE(trap.act) << node;
            // Only the ids are used from here on, since the trap may have removed the entities
            // behind the pointers.
            scene->RemoveEntity(strikerId);
            scene->RemoveEntity(targetId);
            After(0.1);
        }
    // After all this the scene must still be able to create a fighter and let him strike.
    FightData* next = fighter({0, 0, 0}, 0, Camp::Player);
    EXPECT_TRUE(Use(next, GORE));
}

// The skills of the sample's swordsman: how many hits reach which enemy, and which motions are played.
TEST_F(FightTest, TheHeroUsesHisSkills) {
    auto core = Core<PlayerCoreData>(EntityType::HERO, 1, {0, 0, 0});
    core->prof = 1;
    core->propExtras.Set("hpMax", int64_t(900));
    core->propExtras.Set("hp", int64_t(900));
    auto* hero = GlobalContext::sceneManager->CreateEntityAndData(core)->AsFight();
    // The hero is made by hand, so the tables of entities must be told who he is. The shared
    // pointer is taken from the entity itself, so that it shares the ownership instead of starting
    // a second one.
    datas().mHeroID = hero->id();
    datas().mHeroData = std::static_pointer_cast<HeroData>(hero->shared_from_this());
    After(0.3);
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnDataBind, hero->id());
    struct {
        int32_t skill;
        int presses;
        float front, behind;    // positions of the two enemies along z
        const char* motions;
        int frontHits, backHits;
    } cases[] = {{1001, 60, 1.5f, -1.5f, "attack1 attack2 attack3 ", 3, 0},
                 {1011, 1, 1.5f, -1.5f, "whirl ", 4, 4},    // with what is left of the first hit
                 {1021, 1, 5.5f, 3, "leap leap_land ", 1, 1},
                 {1031, 1, 5.5f, -1.5f, "ember ", 2, 0}};    // the ember, and its burst
    // The leap moves him and the enemies differ from case to case, so each case begins with the
    // hero at the origin and a new pair of boars.
    for (auto& c : cases) {
        View(hero).UpdateToPoint({});
        View(hero).SetRotation({}, false, 0);
        FightData* front = Monster(BOAR, {0, 0, c.front}, 180);
        FightData* behind = Monster(BOAR, {0, 0, c.behind});
        for (FightData* boar : {front, behind}) {    // the damage is random, and they mustn't die
            boar->coreProp->SetProp("hpMax", int64_t(100000));
            boar->coreProp->SetProp("hp", int64_t(100000));
        }
        Numbers inFront(front), back(behind);
        std::string motions;
        for (int i = 0; i < 150; ++i) {
            // 60 presses, one every 0.02 s, hold the button for 1.2 s, which is what carries the
            // first skill through its three attacks. The others are pressed once. The 150 steps
            // watch 3 s in all.
            if (i < c.presses) Use(hero, c.skill);
            After(0.02);
            std::string motion = dynamic_cast<VxAnimation*>(View(hero).GetComponent("animation"))->motionName();
            // A motion is added only during a skill and only when it isn't the last one in the
            // list, so a motion that lasts many steps appears once.
            if (State(hero) == S::Skill && !motions.ends_with(motion + " ")) motions += motion + " ";
        }
        EXPECT_EQ(motions, c.motions);
        EXPECT_EQ(std::ranges::count(inFront.text, ' '), c.frontHits) << c.skill << " " << inFront.text;
        EXPECT_EQ(std::ranges::count(back.text, ' '), c.backHits) << c.skill;
        for (FightData* boar : {front, behind}) GlobalContext::sceneManager->RemoveEntity(boar->id());
        After(8);
    }
}
