#pragma once
#include "entities/FightSM.h"

namespace Orvane {

// The state machine of players. It adds collecting, meditating, jumping, dancing and emotes.
class PlayerSM : public FightSM {
protected:
    void InitState() override;
    void InitParam() override;
    void InitTransition() override;
};

}
