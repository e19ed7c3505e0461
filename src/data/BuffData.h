#pragma once
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// The buffs of an entity.
class BuffData : public VxData {
public:
    BuffData() : VxData(DataDefine::Buff, true, false) {}

    void SetMode(EntityMode mode) { mMode = mode; }
    void DelayExcute() {}                    // fresh properties have come
    bool IsNeedAsyn() { return false; }      // there is something new for the scripts

    EntityMode mMode = EntityMode::NONE;
};

}
