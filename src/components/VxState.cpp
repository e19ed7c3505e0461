#include "components/VxState.h"

#include "components/VxListener.h"
#include "core/SMHelper.h"

namespace Orvane {

void VxState::Init() {
    mFsm->CurStateChangedEvent.Add(Bind<&VxState::OnStateChange>(this));
    if (isInit) return;
    isInit = true;
    InitState();
    InitParam();
    InitTransition();
}

void VxState::UnInit() {
    mFsm->CurStateChangedEvent.Remove(Bind<&VxState::OnStateChange>(this));
    mFsm->Clear();
}

void VxState::Loop() {
    if (!mPause) mFsm->Update();
}

int32_t VxState::GetCurState() {
    BaseState* state = mFsm->CurState();
    return state ? state->name() : -1;
}

void VxState::OnStateChange(StateMachine* fsm) {
    if (fsm->CurState()) SendEvent(ComEvent::STATE_CHANGE_EVENT, int64_t(fsm->CurState()->name()));
}

void VxState::TransitionTo(int32_t srcStateName, int32_t targetStateName, const std::vector<Condition>& conditions) {
    SMHelper::TransitionTo(*mFsm, srcStateName, targetStateName, conditions);
}

}
