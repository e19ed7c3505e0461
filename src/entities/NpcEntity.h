#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// Somebody who doesn't fight: a row of "npc".
class NpcEntity : public BaseEntity {
public:
    static float QUICK_SPEED_CHECK();    // from this speed on it runs with its second motion

    void Init() override;
    void OnMoveHandler() override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    void OnStateChange(int64_t curState) override;
};

}
