#pragma once
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "data/ScriptList.h"

namespace Orvane {

class StateData : public VxData {
public:
    StateData() : VxData(DataDefine::State, true, false) {}

    int32_t state() const { return mState; }
    void set_state(int32_t state) {
        if (mState == state) return;
        mState = state;
        DirtyData();
    }
    const VxKeyValues& GetAysnData() {    // for the scripts: {id, state}, always the same list
        if (!stateKeyValue) {
            stateKeyValue->UpdateID(mID);
            stateKeyValue->AddValue("state", mState);
        }
        stateKeyValue->UpdateValue(0, mID);
        stateKeyValue->UpdateValue(1, mState);
        return stateKeyValue->GetList();
    }
    void Destroy() override {
        stateKeyValue.Return();
        VxData::Destroy();
    }

    int32_t mState = 0;    // an EntityState

private:
    ScriptList stateKeyValue;
};

// The model that is shown; the entity's view sets it once the model is loaded.
class ModelData : public VxData {
public:
    ModelData() : VxData(DataDefine::Model, true, false) {}
    int32_t modelId = 0;
};

}
