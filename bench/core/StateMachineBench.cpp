// One step of an entity's state machine: without transitions to try, and with six, each of which calls a function.
#include <functional>

#include <benchmark/benchmark.h>

#include "core/SMHelper.h"

using namespace Orvane;

namespace {
// Its functions are empty, so that only the machine's own work is timed.
struct Stand : BaseState {
    using BaseState::BaseState;
    void EnterState(StateMachine&) override {}
    void LeaveState(StateMachine&) override {}
    void Excute(StateMachine&) override {}
};
struct Hero : Living {
    bool isAsked = false;
    // Kept out of line so that both benchmarks pay for a real call. It returns false throughout,
    // so no transition is taken and each iteration starts from state 1 again.
    [[gnu::noinline]] bool Ask() { return isAsked; }
};

void Step(benchmark::State& state) {
    StateMachine fsm;
    Hero hero;
    for (int i = 1; i <= 7; ++i) {
        fsm.AddState(Make<Stand>(i));
        fsm.AddParam(i, ParamType::Func);
        fsm.SetParamValue(i, Bind<&Hero::Ask>(&hero));
    }
    // Six transitions lead from state 1, to the states 2 to 7, and each asks the parameter with
    // the number of its target.
    for (int i = 2; i <= 7; ++i) SMHelper::TransitionTo(fsm, 1, i, {{i, {}, ConditionType::Func}});
    fsm.SetCurState(1);
    for (auto _ : state) {
        if (state.range(0)) fsm.CurState()->DirtyState();
        fsm.Update();
    }
}
void PlainStep(benchmark::State& state) {
    Hero hero;
    // As many conditions as state 1 has transitions. All return false, so the break is not reached
    // and all six are called.
    std::vector<std::function<bool()>> conditions(6, [&] { return hero.Ask(); });
    for (auto _ : state)
        for (auto& condition : conditions)
            if (condition()) break;
}
}
BENCHMARK(Step)->ArgName("dirty")->Arg(0)->Arg(1);
BENCHMARK(PlainStep);
