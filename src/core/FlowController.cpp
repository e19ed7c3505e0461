/*
 * Starts a flow, clears it for another run and tells when it has overrun; the time counts from
 * Construct, before DoProto and DoInit.
 */
#include "core/FlowController.h"

#include "base/Clock.h"
#include "core/GlobalConstant.h"

namespace Orvane {

void FlowController::Construct() {
    mLastTime = Clock::Wall();
    DoProto();
    DoInit();
}

void FlowController::Reset() {
    mProtoData = nullptr;
    mStep = 0;
    mCompleted = mSending = isPaused = false;
}

bool FlowController::CheckTimeout(int overTime) const {
    return GlobalConstant::IS_NETWORK && (Clock::Wall() - mLastTime) / 1000000 >= overTime;
}

}
