#pragma once
#include "components/VxState.h"

namespace Orvane {

// The state machine of characters that don't fight: they appear, stand, run, and play a show motion from time to time.
class NpcSM : public VxState {
protected:
    void InitState() override;
    void InitParam() override;
    void InitTransition() override;
};

}
