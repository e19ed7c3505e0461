#pragma once
#include <string>

#include "core/FrameSingleton.h"
#include "flow/BaseCase.h"

namespace Orvane::inline Test {

// Runs test cases (BaseCase) inside the game, one at a time. Scripts start them.
class CaseManager : public FrameSingleton<CaseManager> {
public:
    CaseManager();

    // `className` without its namespace, Orvane.Test. The parameters are separated by "|". The case that is running is
    // ended first.
    void Run(const std::string& className, const std::string& parm);
    void Stop(bool force);    // force: even if its CanQuit is false

    BaseCase* curCase() const { return mCurCase.get(); }

    void Loop() override;
    void DoClean() override { Stop(true); }
    void DoChangeBefore() override;
    void DoChangeAfter() override;

private:
    double mStartTime = 0;    // game time
    Ref<BaseCase> mCurCase;
    Value mHeld;    // keeps the case alive
    std::string mClassName;
};

}
