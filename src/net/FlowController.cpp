#include "net/FlowController.h"

#include "base/Clock.h"
#include "net/ConnectHelper.h"

namespace Orvane {

void FlowController::Construct() {
    mLastTime = Clock::Stopwatch();
    DoProto();
    DoInit();
}

void FlowController::Reset() {
    mProtoData = nullptr;
    mStep = 0;
    mCompleted = mSending = isPaused = false;
}

bool FlowController::CheckTimeout(int overTime) const { return ConnectHelper::IsTimeOut(mLastTime, overTime); }

}
