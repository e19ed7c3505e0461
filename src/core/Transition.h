#pragma once
#include <memory>
#include <vector>

#include "base/Make.h"
#include "core/Condition.h"

namespace Orvane {

// A set of conditions for a change to another state: all must hold. It is built before the machine runs.
class Pipeline : public Living {
public:
    Pipeline(int32_t srcStateName, int32_t targetStateName)
        : targetStateName(targetStateName), mSrcStateName(srcStateName) {}

    int32_t srcStateName() const { return mSrcStateName; }
    int32_t targetStateName;
    const std::vector<Condition>& conditions() const { return mConditions; }

    void AddCondition(const Condition& condition);    // does nothing when it is already there
    void AddConditions(const std::vector<Condition>& conditions) {
        for (auto& condition : conditions) AddCondition(condition);
    }
    void RemoveCondition(const Condition& condition) { std::erase(mConditions, condition); }
    bool Check(const StateMachine& fsm) const;
    // Adds the functions among its conditions if all others hold.
    void AddAwaited(const StateMachine& fsm, std::vector<FuncParamHandler>& awaited) const;

private:
    int32_t mSrcStateName;
    std::vector<Condition> mConditions;
};

// The possible changes from one state to another; the first whose conditions hold is taken.
class Transition : public Living {
public:
    Transition(int32_t srcStateName, int32_t targetStateName)
        : mSrcStateName(srcStateName), mTargetStateName(targetStateName) {}

    int32_t srcStateName() const { return mSrcStateName; }
    int32_t targetStateName() const { return mTargetStateName; }
    const std::vector<std::shared_ptr<Pipeline>>& pipelines() const { return mPipelines; }

    std::vector<std::shared_ptr<Pipeline>> GetPipeline(int32_t srcStateName, int32_t targetStateName) const;
    void AddPipeline(std::shared_ptr<Pipeline> pipeline);    // does nothing when it is already there
    void AddPipelines(const std::vector<std::shared_ptr<Pipeline>>& pipelines) {
        for (auto& pipeline : pipelines) AddPipeline(pipeline);
    }
    void RemovePipeline(const std::shared_ptr<Pipeline>& pipeline) { std::erase(mPipelines, pipeline); }
    void ClearPipelines() { mPipelines.clear(); }
    bool Update(StateMachine& fsm);    // true when the state has changed
    void AddAwaited(const StateMachine& fsm, std::vector<FuncParamHandler>& awaited) const;

private:
    int32_t mSrcStateName, mTargetStateName;
    std::vector<std::shared_ptr<Pipeline>> mPipelines;
};

}
