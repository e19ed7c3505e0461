#pragma once
#include "entities/BaseEntity.h"

namespace Orvane {

// A character that doesn't fight, a row of "npc".
class NpcEntity : public BaseEntity {
public:
    static float QUICK_SPEED_CHECK();    // at this speed or faster it runs with its second motion

    void Init() override;
    void OnMoveHandler() override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    void OnStateChange(int64_t curState) override;
};

}
