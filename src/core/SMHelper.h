#pragma once
#include "core/StateMachine.h"

namespace Orvane {

// Builds the transitions of a state machine. Their order is their priority.
class SMHelper {
public:
    // Repeated for the same two states, all conditions must hold together, unless `addInSameStateNameTransition` is off:
    // then each call opens a further way. Nothing happens without conditions or for an unknown source.
    static void TransitionTo(StateMachine& fsm, int32_t srcStateName, int32_t targetStateName,
                             const std::vector<Condition>& conditions, bool addInSameStateNameTransition = true);
    static std::pair<std::shared_ptr<Transition>, std::shared_ptr<Pipeline>> GetTransitionAndPipeline(
        StateMachine& fsm, int32_t srcStateName, int32_t targetName, bool addInSameStateNameTransition);
};

}
