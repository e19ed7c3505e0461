/*
 * Decides when a state machine changes state. Transition::Update asks its pipelines in the order
 * they were added, and the first whose conditions all hold sets the new state. AddAwaited instead
 * gathers the functions that the pipelines still depend on.
 */
#include "core/Transition.h"

#include <algorithm>

#include "core/StateMachine.h"

namespace Orvane {

void Pipeline::AddCondition(const Condition& condition) {
    if (!std::ranges::count(mConditions, condition)) mConditions.push_back(condition);
}

// A pipeline without conditions always holds.
bool Pipeline::Check(const StateMachine& fsm) const {
    for (size_t i = 0; i < mConditions.size(); ++i)
        if (!mConditions[i].Check(fsm)) return false;
    return true;
}

void Pipeline::AddAwaited(const StateMachine& fsm, std::vector<FuncParamHandler>& awaited) const {
    size_t before = awaited.size();
    for (auto& condition : mConditions) {
        const Param* param = fsm.GetParam(condition.paramName());
        // Functions are gathered without being checked. If another condition fails, the list goes
        // back to its old length: with 2 entries from earlier pipelines and 1 added here, 2
        // remain.
        if (param && param->type == ParamType::Func) awaited.push_back(param->funcValue);
        else if (!condition.Check(fsm)) return awaited.resize(before);
    }
}

std::vector<std::shared_ptr<Pipeline>> Transition::GetPipeline(int32_t srcStateName, int32_t targetStateName) const {
    // A copy, so the erasing leaves the transition's own list alone.
    auto found = mPipelines;
    std::erase_if(found,
                  [&](auto& p) { return p->srcStateName() != srcStateName || p->targetStateName != targetStateName; });
    return found;
}

void Transition::AddPipeline(std::shared_ptr<Pipeline> pipeline) {
    if (!std::ranges::count(mPipelines, pipeline)) mPipelines.push_back(std::move(pipeline));
}

void Transition::AddAwaited(const StateMachine& fsm, std::vector<FuncParamHandler>& awaited) const {
    for (auto& pipeline : mPipelines) pipeline->AddAwaited(fsm, awaited);
}

bool Transition::Update(StateMachine& fsm) {
    for (size_t i = 0; i < mPipelines.size(); ++i) {
        if (!mPipelines[i]->Check(fsm)) continue;
        fsm.SetCurState(mPipelines[i]->targetStateName);
        return true;
    }
    return false;
}

}
