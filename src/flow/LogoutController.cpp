#include "flow/LogoutController.h"

#include "net/ProtoHelper.h"
#include "platform/ReportMgr.h"

namespace Orvane {

void LogoutController::DoLoop() {
    if (mSending) return;
    if (mStep != 0) {
        mCompleted = true;
        return;
    }
    ProtoHelper::Logout();
    ReportMgr::OnLogout();
    GoToNext();
}

}
