#pragma once
#include "core/IVxFlow.h"
#include "core/VxSingleton.h"

namespace Orvane {

// Tells the flow objects of login, logout and scene changes.
class FlowManager : public VxSingleton<FlowManager> {
public:
    void AddFlowMgr(IVxFlow* flow);
    void LogoutFlow();
    bool mIsRunning = false;                 // a scene change is under way
};

}
