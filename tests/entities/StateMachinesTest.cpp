#include "context/AppMgr.h"
#include "data/BuffData.h"
#include "data/EntityHandlers.h"
#include "entities/MonsterSM.h"
#include "entities/NpcSM.h"
#include "entities/PetSM.h"
#include "entities/PlayerSM.h"
#include "entities/StateNames.h"
#include "entities/StateParam.h"
#include "support/World.h"

using namespace Orvane;
using S = EntityState;
using P = StateParam;

namespace {
struct StateMachinesTest : testing::Test, World {
    std::shared_ptr<VxState> state;
    StateMachinesTest() {
        GlobalContext::appMgr = AppMgr::Instance();
        SetTable("world", R"({"2": {"notAllowOper": [5]}})");
        Start<PlayerSM>();
    }
    template <class T> void Start() {
        state = Make<T>();
        state->Create();
    }
    void Set(std::initializer_list<int32_t> params, bool value = true) {
        for (int32_t param : params) state->SetParamValue(param, value);
    }
    void SetHp(int64_t hp, bool mayDie = true) {
        state->SetParamValue(P::PARAM_HP, hp);
        state->SetParamValue(P::PARAM_CHECK_DIE, FuncParamHandler([=] { return mayDie; }));
    }
    int32_t Next() {
        state->Loop();
        return state->GetCurState();
    }
    // Stands for `seconds` and returns the state that follows.
    int32_t After(double seconds) {
        Frame::Run(seconds);
        return Next();
    }
};
}

// The next state, by the kind of entity, its current state, the parameters set, its hp and whether it may die.
TEST_F(StateMachinesTest, TakesTheFirstPossibleTransition) {
    enum Kind { Player, Monster, Pet, Deputy, Npc };
    struct {
        Kind kind;
        int32_t from;
        std::vector<int32_t> params;
        int64_t hp;
        bool mayDie;
        int32_t to;
    } cases[] = {{Player, S::Stand, {}, 0, false, S::Stand},
                 {Player, S::Stand, {}, 0, true, S::Die},
                 {Player, S::Stand, {P::PARAM_COLLECT}, 0, true, S::Collect},
                 {Player, S::Stand, {P::PARAM_ATTACK, P::PARAM_ROLL}, 9, true, S::Sprint},
                 {Player, S::Stand, {P::PARAM_RIGIDITY, P::PARAM_MOVE}, 9, true, S::Run},
                 {Player, S::Run, {P::PARAM_MOVE, P::PARAM_ATTACK}, 9, true, S::Run},
                 {Player, S::Run, {P::PARAM_ATTACK}, 9, true, S::Stand},
                 {Player, S::FloorDown, {P::PARAM_MOTION_DONE}, 0, true, S::Die},
                 {Player, S::Die, {P::PARAM_MOTION_DONE}, 0, true, S::Die},
                 {Player, S::Die, {}, 5, true, S::Climbup},
                 {Player, S::Emoji, {}, 9, true, S::Emoji},
                 {Player, S::Jump, {P::PARAM_MOTION_DONE}, 9, true, S::Stand},
                 {Player, S::Throne, {P::PARAM_MOTION_DONE}, 9, true, S::Throne},
                 {Monster, S::FloorDown, {P::PARAM_MOTION_DONE}, 0, true, S::DisAppear},
                 {Monster, S::Die, {P::PARAM_MOTION_DONE}, 5, true, S::DisAppear},
                 {Monster, S::Appear, {P::PARAM_ATTACK}, 9, true, S::Skill},
                 {Pet, S::FloorDown, {P::PARAM_MOTION_DONE}, 5, true, S::Climbup},
                 {Pet, S::FloorDown, {P::PARAM_MOTION_DONE}, 0, true, S::DisAppear},
                 {Pet, S::Die, {P::PARAM_MOTION_DONE}, 5, true, S::Climbup},
                 {Deputy, S::Appear, {P::PARAM_RIGIDITY, P::PARAM_MOVE}, 9, true, S::Rigidity},
                 {Npc, S::Stand, {P::PARAM_FLOAT, P::PARAM_ATTACK}, 0, true, S::Stand},
                 {Npc, S::Stand, {P::PARAM_SHOW}, 0, true, S::Show},
                 {Npc, S::Appear, {P::PARAM_MOTION_DONE}, 0, true, S::Stand}};
    for (auto& c : cases) {
        void (StateMachinesTest::*starts[])() = {&StateMachinesTest::Start<PlayerSM>,
                                                 &StateMachinesTest::Start<MonsterSM>, &StateMachinesTest::Start<PetSM>,
                                                 &StateMachinesTest::Start<DeputySM>, &StateMachinesTest::Start<NpcSM>};
        (this->*starts[c.kind])();
        state->SetCurState(c.from);
        SetHp(c.hp, c.mayDie);
        for (int32_t param : c.params) Set({param});
        EXPECT_EQ(Next(), c.to) << "case " << &c - cases;
    }
}

// The hero follows the joystick again as soon as it may move, whatever had stopped it.
TEST_F(StateMachinesTest, AHeroRunsOnWhereTheStickPoints) {
    HeroData* hero = AddHero(1);
    hero->stickData->value = {1, 0, 0};
    struct Stick : Living {
        VxState& state;
        int heard = 0;
        explicit Stick(VxState& state) : state(state) {}
        void On(VxData*) { heard += !state.GetBoolValue(P::PARAM_NO_MOVE); }
    } stick(*state);
    hero->stickData->Bind(Bind<&Stick::On>(&stick));
    state->AddData(DataDefine::Root, Value(Ref<EntityData>(hero)));
    SetHp(9);
    struct {
        int32_t state, param, buffEffect;
    } cases[] = {{S::Stun, P::PARAM_STUN, 5}, {S::Frozen, P::PARAM_FROZEN, 16}, {S::Sprint, 0, 0}, {S::Climbup, 0, 0}};
    for (auto& c : cases) {
        state->SetCurState(S::Stand);
        Set({P::PARAM_MOTION_DONE}, false);
        stick.heard = 0;
        if (c.buffEffect) hero->buffData->AddState(c.buffEffect);
        state->SetCurState(c.state);
        EXPECT_TRUE(state->GetBoolValue(P::PARAM_NO_MOVE));
        EXPECT_EQ(Next(), c.state);
        if (c.buffEffect) hero->buffData->RemoveState(c.buffEffect);
        else Set({P::PARAM_MOTION_DONE});
        EXPECT_EQ(Next(), S::Stand);
        EXPECT_EQ(stick.heard, 1) << c.state;
    }
}

TEST_F(StateMachinesTest, WhoStandsShowsAMotionOrSitsDown) {
    HeroData* hero = AddHero(1);
    hero->config = FlxValue::Parse(FlxValue::Write(Value::Map({{"id", 1}}))).AsMap();
    state->AddData(DataDefine::Root, Value(Ref<EntityData>(hero)));
    state->SetCurState(S::Stand);
    SetHp(9);
    EXPECT_EQ(After(5), S::Stand);
    hero->SetFightState(1);
    EXPECT_EQ(After(20), S::Stand);
    hero->SetFightState(0);
    EXPECT_EQ(Next(), S::Show);

    state->SetCurState(S::Stand);
    hero->coreProp->SetProp("throneMagicId", 3);
    login().mapId = 2;    // where thrones are forbidden
    EXPECT_EQ(After(20), S::Show);
    state->SetCurState(S::Stand);
    login().mapId = 1;
    EXPECT_EQ(After(20), S::Throne);
}

TEST_F(StateMachinesTest, MonstersShowAsOftenAsTheirRowSays) {
    for (auto [percent, isShown] : {std::pair{0, false}, {100, true}, {-1, false}}) {
        MonsterData* monster = AddMonster(10 + percent);
        monster->config = FlxValue::Parse(FlxValue::Write(Value::Map({{"showProbability", percent}}))).AsMap();
        Start<MonsterSM>();
        state->AddData(DataDefine::Root, Value(Ref<EntityData>(monster)));
        state->SetCurState(S::Stand);
        SetHp(9);
        Next();
        int shown = 0;
        for (int i = 0; i < 300; ++i) {
            shown += After(8) == S::Show;
            state->SetCurState(S::Stand);
        }
        EXPECT_EQ(shown > 0, isShown) << percent;
    }
}

TEST_F(StateMachinesTest, StatesHaveTheNamesOfTheTables) {
    LogWatch log;
    EXPECT_EQ(StateNames::GetStateName(S::Dance), "DanceId");
    EXPECT_EQ(StateNames::GetStateName(S::Throne), "Stand");
    EXPECT_EQ(StateNames::GetStateID("Stand"), S::Stand);
    EXPECT_EQ(StateNames::GetStateID("Throne"), 0);
    EXPECT_EQ(log.text, "");
    EXPECT_EQ(StateNames::GetStateName(0), "Stand");
    EXPECT_NE(log.text, "");
}
