/*
 * Runs a small state machine and checks the order in which it calls its states, tests its
 * transitions and tells its listeners. States, log and change event append to one string, so a
 * single comparison covers both what happened and in which order. An update first executes the
 * current state and then tries the transitions of whichever state is current by then. Conditions
 * read typed parameters, and a blackboard carries objects by name.
 */
#include <gtest/gtest.h>

#include "core/SMHelper.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
enum { INT = 1, LONG, DOUBLE, BOOL, FUNC, FLOAT };

struct StateMachineTest : testing::Test {
    struct State : BaseState {
        std::string& heard;
        // Lets a test act from within a step, for example to change the state while the machine is
        // updating.
        std::function<void()> onExecute;
        State(int name, std::string& heard) : BaseState(name), heard(heard) {}
        void Say(const char* what) { heard += what + std::to_string(name()) + " "; }
        void Init(StateMachine&) override { Say("init"); }
        void EnterState(StateMachine&) override { Say("enter"); }
        void LeaveState(StateMachine&) override { Say("leave"); }
        void Excute(StateMachine&) override {
            Say("do");
            if (onExecute) onExecute();
        }
    };
    StateMachine fsm;
    std::string heard;
    StateMachineTest() {
        Log::isOnConsole = false;
        // Log messages land in the same string, so an unexpected error also breaks the comparison.
        Log::Subscribe([this](std::string text, std::string, LogKind) { heard += text; });
        for (int name : {1, 2, 3}) fsm.AddState(Make<State>(name, heard));
        fsm.AddParam(INT, ParamType::Int);
        fsm.AddParam(LONG, ParamType::Long);
        fsm.AddParam(DOUBLE, ParamType::Double);
        fsm.AddParam(BOOL, ParamType::Boolean);
        fsm.AddParam(FUNC, ParamType::Func);
        fsm.AddParam(FLOAT, ParamType::Float);
        fsm.CurStateChangedEvent.Add(
            [this](StateMachine* machine) { heard += "now" + std::to_string(machine->CurState()->name()) + " "; });
    }
    // Empties the string as well, so the next comparison sees just what came after it.
    std::string Take() { return std::exchange(heard, ""); }
    std::string Update() {
        fsm.Update();
        return Take();
    }
};
}

TEST_F(StateMachineTest, GoesWhereTheFirstOpenTransitionLeads) {
    // Both conditions for going from 1 to 2 must hold, INT == 1 and LONG > 5, since the third call
    // extends this transition. State 9 doesn't exist, and its transition is passed over silently.
    SMHelper::TransitionTo(fsm, 1, 2, {{INT, 1, ConditionType::Equals}});
    SMHelper::TransitionTo(fsm, 1, 3, {{BOOL, true, ConditionType::Equals}});
    SMHelper::TransitionTo(fsm, 1, 2, {{LONG, 5, ConditionType::Greater}});    // joins the first call's
    SMHelper::TransitionTo(fsm, 9, 2, {{INT, 1, ConditionType::Equals}});
    EXPECT_EQ(Update(), "");
    fsm.SetCurState(1);
    EXPECT_EQ(Take(), "enter1 now1 ");
    // Init comes late, when the transitions of a state are first tried, and so after its first
    // step.
    EXPECT_EQ(Update(), "do1 init1 ");
    fsm.SetParamValue(INT, 1);
    fsm.SetParamValue(INT, true);    // another slot: the condition doesn't see it
    EXPECT_EQ(Update(), "do1 ");
    fsm.SetParamValue(BOOL, true);
    fsm.SetParamValue(LONG, int64_t(6));
    // Both ways are open now; the one to 2 was added first and wins.
    EXPECT_EQ(Update(), "do1 leave1 enter2 now2 ");
    fsm.SetCurState(2);
    EXPECT_EQ(Take(), "");
    fsm.SetCurState(1);
    EXPECT_EQ(Take(), "leave2 enter1 now1 ");
    EXPECT_EQ(Update(), "do1 ");    // nothing new since it was tried
    // Any parameter set anew makes the machine try again. The way to 2 closes with this value,
    // while BOOL still opens the one to 3.
    fsm.SetParamValue(INT, 0);
    EXPECT_EQ(Update(), "do1 leave1 enter3 now3 ");
}

TEST_F(StateMachineTest, TriesTheStateThatItsStepLedTo) {
    static_cast<State*>(fsm.GetState(1))->onExecute = [this] { fsm.SetCurState(2); };
    fsm.SetCurState(1);
    Take();
    // State 2 gets its Init in this update but no step of its own, as the step was already spent
    // on 1.
    EXPECT_EQ(Update(), "do1 leave1 enter2 now2 init2 ");
}

TEST_F(StateMachineTest, IsWithoutAStateAfterAnUnknownName) {
    fsm.SetCurState(1);
    Take();
    fsm.SetCurState(7);
    // The old state is left before the search fails, so the machine ends up with no state and the
    // change event stays silent.
    EXPECT_EQ(Take(), "leave1 StateMachine:SetCurState() can't Find State7");
    EXPECT_EQ(Update(), "");
    fsm.SetCurState(2);
    EXPECT_EQ(Take(), "enter2 now2 ");
    fsm.SetParamValue(INT, 5);
    fsm.blackboard.AddData("root", &fsm);
    // Resets parameters and blackboard but keeps the states: 1 can be entered again below, and 2
    // is dropped without its leave call.
    fsm.Clear();
    EXPECT_EQ(fsm.GetIntParamValue(INT), 0);
    EXPECT_EQ(fsm.blackboard.GetData<StateMachine>("root"), nullptr);
    fsm.SetCurState(1);
    EXPECT_EQ(Take(), "enter1 now1 ");
}

TEST_F(StateMachineTest, Conditions) {
    fsm.SetParamValue(INT, 5);
    fsm.SetParamValue(LONG, int64_t(-1));
    fsm.SetParamValue(DOUBLE, 2.5);
    using enum ConditionType;
    // Numbers compare by value even when the argument is an int and the parameter a double.
    // Booleans know just equal and not equal, and an empty argument counts as false. Parameter 0
    // fails although it gets added below, and so does 99, which was not added.
    struct {
        int param;
        Value args;
        ConditionType type;
        bool holds;
    } cases[] = {{INT, 6, Less, true},          {INT, 5, Less, false},       {INT, 5, ConditionType(5), false},
                 {INT, 5, LessEquals, true},    {INT, 5, Equals, true},      {INT, 4, Greater, true},
                 {INT, 5, GreaterEquals, true}, {INT, 5, NotEquals, false},  {INT, 5, None, false},
                 {INT, 5, Func, false},         {LONG, 0, LessEquals, true}, {DOUBLE, 2.5, Equals, true},
                 {DOUBLE, 2, Greater, true},    {BOOL, false, Equals, true}, {BOOL, true, NotEquals, true},
                 {BOOL, true, Less, false},     {BOOL, {}, Equals, true},    {FUNC, {}, Func, false},
                 {0, 0, Equals, false},         {99, 0, Equals, false}};
    fsm.AddParam({0, ParamType::Int});
    for (auto& c : cases)
        EXPECT_EQ(Condition(c.param, c.args, c.type).Check(fsm), c.holds) << c.param << ' ' << int(c.type);
    fsm.SetParamValue(FUNC, [] { return true; });
    // For a function parameter the function's result decides, whatever the condition type says.
    EXPECT_TRUE(Condition(FUNC, {}, None).Check(fsm));
    EXPECT_THROW(Condition(FLOAT, 1, Equals).Check(fsm), std::runtime_error);
    // A name can't be registered again with another type.
    EXPECT_THROW(fsm.AddParam(INT, ParamType::Long), std::runtime_error);
}

TEST(Blackboard, KnowsTheClassOfItsObjects) {
    struct Data : Living {
        // A virtual function makes the class polymorphic, without which the real class of an
        // object can't be told at run time.
        virtual ~Data() = default;
    };
    struct FightData : Data {
    } data;
    Blackboard blackboard;
    blackboard.AddData("root", &data);
    // Updating doesn't add: the name is unknown, so the lookup below finds nothing.
    blackboard.UpdateData("?", &data);
    EXPECT_EQ(blackboard.GetData<Data>("root"), &data);
    EXPECT_EQ(blackboard.GetData<Data>("?"), nullptr);
    // A wrong class throws, while a missing name gives null.
    EXPECT_THROW(blackboard.GetData<StateMachine>("root"), std::bad_cast);
    EXPECT_EQ(blackboard.RemoveData("root").As<FightData>(), &data);
    EXPECT_FALSE(blackboard.HaveDatas());
}
