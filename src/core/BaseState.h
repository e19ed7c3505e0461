#pragma once
#include "core/Transition.h"

namespace Orvane {

// A state of a StateMachine. Its transitions are tried only while it is dirty; setting any parameter of the machine
// makes it so. When no transition could be taken and no value has changed since, they are tried again only once a
// function that alone has held one up is true.
class BaseState : public Living {
public:
    explicit BaseState(int32_t name) : mName(name) {}
    virtual ~BaseState() = default;

    int32_t name() const { return mName; }
    bool isInited() const { return mIsInited; }
    const std::vector<std::shared_ptr<Transition>>& transitions() const { return mTransitions; }

    virtual std::string ToString() const;
    virtual void Init(StateMachine& fsm) { (void)fsm; }    // once in its life, after its first Excute
    virtual void EnterState(StateMachine& fsm) = 0;
    virtual void LeaveState(StateMachine& fsm) = 0;
    virtual void Excute(StateMachine& fsm) = 0;    // on each step while it is current

    std::vector<std::shared_ptr<Transition>> GetTransition(int32_t srcStateName, int32_t targetStateName) const;
    void AddTransition(std::shared_ptr<Transition> value);    // does nothing when it is already there
    void RemoveTransition(const std::shared_ptr<Transition>& value);
    void DirtyState() { mNeedUpdate = true; }
    void Update(StateMachine& fsm);

private:
    std::vector<std::shared_ptr<Transition>> mTransitions;    // the first whose conditions hold is taken
    // Functions that alone keep a transition from being taken. Nothing else can change while the machine's values stay
    // the same.
    std::vector<FuncParamHandler> mAwaited;
    uint64_t mTriedChanges = 0;    // of the machine, when all were tried last; 0: never
    bool mNeedUpdate = true;
    int32_t mName;
    bool mIsInited = false;
};

}
