#include "core/BaseState.h"

#include <algorithm>

#include "base/Text.h"
#include "core/StateMachine.h"

namespace Orvane {

std::string BaseState::ToString() const { return Format("state name : {0}", mName); }

std::vector<std::shared_ptr<Transition>> BaseState::GetTransition(int32_t srcStateName, int32_t targetStateName) const {
    auto found = mTransitions;
    std::erase_if(
        found, [&](auto& t) { return t->srcStateName() != srcStateName || t->targetStateName() != targetStateName; });
    return found;
}

void BaseState::AddTransition(std::shared_ptr<Transition> value) {
    if (!std::ranges::count(mTransitions, value)) mTransitions.push_back(std::move(value));
    mTriedChanges = 0;
}

void BaseState::RemoveTransition(const std::shared_ptr<Transition>& value) {
    std::erase(mTransitions, value);
    mTriedChanges = 0;
}

void BaseState::Update(StateMachine& fsm) {
    if (!mIsInited) {
        mIsInited = true;
        Init(fsm);
    }
    if (!mNeedUpdate) return;
    mNeedUpdate = false;
    if (mTriedChanges == fsm.changes() && std::ranges::none_of(mAwaited, [](auto& func) { return func(); })) return;
    uint64_t changes = fsm.changes();
    mTriedChanges = 0;    // until all have been tried
    mAwaited.clear();
    for (size_t i = 0; i < mTransitions.size(); ++i) {
        if (mTransitions[i]->Update(fsm)) return;
        mTransitions[i]->AddAwaited(fsm, mAwaited);
    }
    mTriedChanges = changes;
}

}
