#pragma once

namespace Orvane {

// The moments of a session that FlowManager tells its objects of.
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
