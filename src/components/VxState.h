#pragma once
#include "components/VxComponent.h"
#include "core/StateMachine.h"

namespace Orvane {

// The state machine of an entity. Each subclass adds its states, parameters and transitions once.
class VxState : public VxComponent {
public:
    VxState() : VxComponent("state") {}

    virtual void Pause(bool enable) { mPause = enable; }
    virtual void SetCurState(int32_t stateName) { mFsm->SetCurState(stateName); }
    virtual int32_t GetCurState();    // -1: none
    virtual void AddData(std::string name, Value data) { mFsm->blackboard.AddData(name, std::move(data)); }
    virtual void SetParamValue(int32_t name, FuncParamHandler value) { mFsm->SetParamValue(name, std::move(value)); }
    template <std::same_as<int64_t> T> void SetParamValue(int32_t name, T value) { mFsm->SetParamValue(name, value); }
    template <std::same_as<bool> T> void SetParamValue(int32_t name, T value) { mFsm->SetParamValue(name, value); }
    virtual bool GetBoolValue(int32_t name) { return mFsm->GetBoolParamValue(name); }

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    virtual void InitState() {}    // these three are called once for each object, in this order
    virtual void InitParam() {}
    virtual void InitTransition() {}
    void AddState(std::shared_ptr<BaseState> state) { mFsm->AddState(std::move(state)); }
    Param& AddParam(int32_t name, ParamType type) { return mFsm->AddParam(name, type); }
    void TransitionTo(int32_t srcStateName, int32_t targetStateName, const std::vector<Condition>& conditions);

    std::shared_ptr<StateMachine> mFsm = Make<StateMachine>();

private:
    void OnStateChange(StateMachine* fsm);
    bool isInit = false, mPause = false;
};

}
