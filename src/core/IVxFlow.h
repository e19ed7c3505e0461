#pragma once

namespace Orvane {

// Called by FlowManager on the services that it knows, when the session changes.
class IVxFlow {
public:
    virtual ~IVxFlow() = default;
    virtual void DoLogin() {}
    virtual void DoLogout() {}
    virtual void DoDaily() {}
    virtual void DoChangeBefore() {}    // a scene change begins
    virtual void DoChangeAfter() {}
    virtual void DoEnterGame() {}
    virtual void DoPauseLoop(bool bFlag) { (void)bFlag; }
};

}
