/*
 * Holds the states and parameters of a state machine and carries out the change from one state to
 * the next. Update drives the current state, and SetCurState makes a change with its leave and
 * enter calls. mLastState follows mCurState only at the end of such a change, so the two differ
 * while it is under way.
 */
#include "core/StateMachine.h"

#include <stdexcept>

#include "base/Enum.h"
#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane {

Value Blackboard::RemoveData(std::string_view name) {
    Value* known = mStore.Find(name);
    Value data = known ? std::move(*known) : Value();
    mStore.Remove(name);
    return data;
}

Param& StateMachine::AddParam(int32_t name, ParamType type) {
    // try_emplace leaves a known parameter as it is, so adding it again with the same type keeps
    // its value.
    Param& param = mParams.try_emplace(name, Param{name, type}).first->second;
    ++mChanges;
    if (param.type == type) return param;
    throw std::runtime_error(
        Format("StateMachine AddParam name : {0}, is already def, but still add param same name, but type "
               "different, src type : {1}, new type : {2}",
               name, NameOf(param.type), NameOf(type)));
}

const Param* StateMachine::GetParam(int32_t name) const {
    auto found = mParams.find(name);
    return found == mParams.end() ? nullptr : &found->second;
}

int32_t StateMachine::GetIntParamValue(int32_t name) const {
    auto param = GetParam(name);
    return param ? param->intValue : -1;
}
int64_t StateMachine::GetLongParamValue(int32_t name) const {
    auto param = GetParam(name);
    return param ? param->longValue : -1;
}
bool StateMachine::GetBoolParamValue(int32_t name) const {
    auto param = GetParam(name);
    return param && param->boolValue;
}

void StateMachine::AddState(std::shared_ptr<BaseState> state) { mStates.try_emplace(state->name(), std::move(state)); }

BaseState* StateMachine::GetState(int32_t name) const {
    auto found = mStates.find(name);
    return found == mStates.end() ? nullptr : found->second.get();
}

void StateMachine::Update() {
    if (!mCurState) return;
    mCurState->Excute(*this);
    if (mCurState) mCurState->Update(*this);    // perhaps another one by now
}

void StateMachine::SetCurState(int32_t stateName) {
    auto found = mStates.find(stateName);
    auto state = mCurState = found == mStates.end() ? nullptr : found->second;
    // Compares with the last completed change, not the current pointer, so a state set by
    // set_CurState alone is still entered here.
    if (state == mLastState) return;
    if (mLastState) mLastState->LeaveState(*this);
    if (state) {
        state->EnterState(*this);
        CurStateChangedEvent(this);
    } else {
        LogHelper::Error("StateMachine:SetCurState() can't Find State" + std::to_string(stateName));
    }
    // Reads the member again, since the calls above may have moved it.
    mLastState = mCurState;
}

void StateMachine::Clear() {
    blackboard.Clear();
    // Drops the state without calling LeaveState.
    mCurState = mLastState = nullptr;
    ++mChanges;
    for (auto& [name, param] : mParams) param.Clear();
}

}
