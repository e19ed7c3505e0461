#pragma once
#include "components/VxState.h"

namespace Orvane {

// The state machine of those who don't fight: they appear, stand, run, and show a motion from time to time.
class NpcSM : public VxState {
protected:
    void InitState() override;
    void InitParam() override;
    void InitTransition() override;
};

}
