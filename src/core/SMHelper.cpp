#include "core/SMHelper.h"

namespace Orvane {

void SMHelper::TransitionTo(StateMachine& fsm, int32_t srcStateName, int32_t targetStateName,
                            const std::vector<Condition>& conditions, bool addInSameStateNameTransition) {
    if (conditions.empty()) return;
    auto [transition, pipeline] =
        GetTransitionAndPipeline(fsm, srcStateName, targetStateName, addInSameStateNameTransition);
    if (pipeline) pipeline->AddConditions(conditions);
}

std::pair<std::shared_ptr<Transition>, std::shared_ptr<Pipeline>> SMHelper::GetTransitionAndPipeline(
    StateMachine& fsm, int32_t srcStateName, int32_t targetName, bool addInSameStateNameTransition) {
    BaseState* state = fsm.GetState(srcStateName);
    if (!state) return {};
    std::shared_ptr<Transition> transition;
    std::shared_ptr<Pipeline> pipeline;
    if (addInSameStateNameTransition) {
        if (auto known = state->GetTransition(srcStateName, targetName); !known.empty()) transition = known[0];
        if (auto known = transition ? transition->GetPipeline(srcStateName, targetName)
                                    : std::vector<std::shared_ptr<Pipeline>>();
            !known.empty())
            pipeline = known[0];
    }
    if (!transition) state->AddTransition(transition = Make<Transition>(srcStateName, targetName));
    if (!pipeline) transition->AddPipeline(pipeline = Make<Pipeline>(srcStateName, targetName));
    return {transition, pipeline};
}

}
