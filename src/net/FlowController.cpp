/*
 * Keeps the state common to request sequences and takes in their replies.
 */
#include "net/FlowController.h"

#include "base/Clock.h"
#include "base/Text.h"
#include "core/LogHelper.h"
#include "net/ConnectHelper.h"
#include "net/VxProto.h"

namespace Orvane {

// Separate from the constructor, where virtual calls wouldn't reach the derived class.
void FlowController::Construct() {
    mLastTime = Clock::Stopwatch();
    DoProto();
    DoInit();
}

void FlowController::Reset() {
    mProtoData = nullptr;
    mStep = 0;
    mCompleted = mSending = isPaused = false;
    mNotice.End();
}

bool FlowController::Hold(VxProto& proto, const char* name) {
    LogHelper::Info(Format("recv proto name:{0}", name));
    // Shares ownership, so later steps can still read the reply.
    mProtoData = proto.shared_from_this();
    mSending = false;
    mNotice.End();
    if (!proto.IsSuccess()) GoToStep(REFUSED);
    return proto.IsSuccess();
}

bool FlowController::CheckTimeout(int overTime) const { return ConnectHelper::IsTimeOut(mLastTime, overTime); }

}
