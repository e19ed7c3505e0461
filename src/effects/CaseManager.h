#pragma once
#include <string>

#include "core/FrameSingleton.h"
#include "effects/BaseCase.h"

namespace Orvane::inline Test {

// Runs test cases inside the game, one at a time, for the scripts.
class CaseManager : public FrameSingleton<CaseManager> {
public:
    CaseManager();

    // `className` without its namespace, Orvane.Test. The parameters are separated by "|". The case that runs ends first.
    void Run(const std::string& className, const std::string& parm);
    void Stop(bool force);    // else only when it can quit

    BaseCase* curCase() const { return mCurCase.get(); }

    void Loop() override;
    void DoClean() override { Stop(true); }
    void DoChangeBefore() override;
    void DoChangeAfter() override;

private:
    double mStartTime = 0;    // of the game
    Ref<BaseCase> mCurCase;
    Value mHeld;    // keeps it
    std::string mClassName;
};

}
