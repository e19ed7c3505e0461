#pragma once
#include <string>
#include <string_view>
#include <typeinfo>
#include <unordered_map>

#include "base/Multicast.h"
#include "base/OrderedMap.h"
#include "core/BaseState.h"

namespace Orvane {

// Objects that the states of a machine share, by name.
class Blackboard {
public:
    bool HaveDatas() const { return !mStore.empty(); }
    void AddData(std::string_view name, Value data) { mStore.Set(name, std::move(data)); }
    void UpdateData(std::string_view name, Value data) {
        if (Value* known = mStore.Find(name)) *known = std::move(data);
    }
    Value RemoveData(std::string_view name);
    void Clear() { mStore.clear(); }

    // Null when there is none, or when its life is over; an object of another class throws.
    template <class T> T* GetData(std::string_view name) const {
        const Value* data = mStore.Find(name);
        T* object = data ? data->As<T>() : nullptr;
        if (!object && data && !data->IsNone() && !(data->object() && data->object()->life.IsOver()))
            throw std::bad_cast();
        return object;
    }

private:
    ValueMap mStore;
};

// Has one current state, and changes to another when the conditions of a transition hold. Its owner calls Update
// once a frame.
class StateMachine : public Living {
public:
    Blackboard blackboard;
    BaseState* CurState() const { return mCurState.get(); }
    BaseState* LastState() const { return mLastState.get(); }    // the current one when the last change was complete
    // Sets the pointer only: calls neither LeaveState nor EnterState, and raises no event.
    void set_CurState(std::shared_ptr<BaseState> state) { mCurState = std::move(state); }

    Param& AddParam(int32_t name, ParamType type);    // throws when it is there with another type
    void AddParam(const Param& param) {
        mParams.try_emplace(param.name, param);
        ++mChanges;
    }
    void RemoveParam(int32_t name) {
        mParams.erase(name);
        ++mChanges;
    }
    const Param* GetParam(int32_t name) const;
    int32_t GetIntParamValue(int32_t name) const;     // -1 when there is none
    int64_t GetLongParamValue(int32_t name) const;    // -1 when there is none
    bool GetBoolParamValue(int32_t name) const;

    // Fills the slot of exactly the value's type, whatever the parameter's, and makes the current state dirty.
    void SetParamValue(int32_t name, FuncParamHandler value) { SetSlot(name, &Param::funcValue, std::move(value)); }
    template <std::same_as<int32_t> T> void SetParamValue(int32_t name, T value) {
        SetSlot(name, &Param::intValue, value);
    }
    template <std::same_as<int64_t> T> void SetParamValue(int32_t name, T value) {
        SetSlot(name, &Param::longValue, value);
    }
    template <std::same_as<double> T> void SetParamValue(int32_t name, T value) {
        SetSlot(name, &Param::doubleValue, value);
    }
    template <std::same_as<bool> T> void SetParamValue(int32_t name, T value) {
        SetSlot(name, &Param::boolValue, value);
    }

    void AddState(std::shared_ptr<BaseState> state);    // does nothing when there is one with this name
    void RemoveState(int32_t name) { mStates.erase(name); }
    BaseState* GetState(int32_t name) const;

    uint64_t changes() const { return mChanges; }    // another number after each change of a value

    void Update();
    void SetCurState(int32_t stateName);    // an unknown name is logged, and leaves the machine without a state
    void Clear();                           // no state, no shared objects, no values; the states and transitions stay

    Multicast<StateMachine*> CurStateChangedEvent;

private:
    template <class T> void SetSlot(int32_t name, T Param::*slot, T value) {
        auto found = mParams.find(name);
        if (found == mParams.end()) return;
        T& known = found->second.*slot;
        if (!(known == value)) ++mChanges;
        known = std::move(value);
        if (mCurState) mCurState->DirtyState();
    }

    uint64_t mChanges = 1;
    std::unordered_map<int32_t, Param> mParams;
    std::unordered_map<int32_t, std::shared_ptr<BaseState>> mStates;
    std::shared_ptr<BaseState> mCurState, mLastState;
};

}
