#include "flow/FlowManager.h"

namespace Orvane {

void FlowManager::AddFlowMgr(IVxFlow*) {}
void FlowManager::LogoutFlow() {}

}
