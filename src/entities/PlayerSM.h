#pragma once
#include "entities/FightSM.h"

namespace Orvane {

// The state machine of players: they also collect, meditate, jump, dance and show how they feel.
class PlayerSM : public FightSM {
protected:
    void InitState() override;
    void InitParam() override;
    void InitTransition() override;
};

}
