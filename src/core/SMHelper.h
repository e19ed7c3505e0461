#pragma once
#include "core/StateMachine.h"

namespace Orvane {

// Builds the transitions of a state machine. Their order is their priority.
class SMHelper {
public:
    // A second call for the same two states adds its conditions to the first: all must hold. With
    // `addInSameStateNameTransition` off it makes a transition of its own. Without conditions, or for an unknown source
    // state, it does nothing.
    static void TransitionTo(StateMachine& fsm, int32_t srcStateName, int32_t targetStateName,
                             const std::vector<Condition>& conditions, bool addInSameStateNameTransition = true);
    static std::pair<std::shared_ptr<Transition>, std::shared_ptr<Pipeline>> GetTransitionAndPipeline(
        StateMachine& fsm, int32_t srcStateName, int32_t targetName, bool addInSameStateNameTransition);
};

}
