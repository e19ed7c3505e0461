#include "flow/CaseManager.h"

#include "base/Text.h"
#include "core/ClassRegistry.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "engine/system/Time.h"
#include "flow/TestGraphicCase.h"

namespace Orvane::inline Test {

CaseManager::CaseManager() { ClassRegistry::Add<TestGraphicCase>(); }

void CaseManager::Run(const std::string& className, const std::string& parm) {
    Stop(true);
    Value made = CommonHelper::CreateInstance(className, nullptr, "Orvane.Test");
    auto* next = made.As<BaseCase>();
    if (!next) return LogHelper::Error(Format("CaseManager: {0} class can't find !", className));
    mHeld = made;
    mCurCase = next;
    mClassName = className;
    mStartTime = Time::now();
    LogHelper::Info(Format("CaseManager: {0} case is Enter", className));
    next->Enter(Split(parm, "|"));
}

void CaseManager::Stop(bool force) {
    if (!mCurCase || (!force && !mCurCase->CanQuit())) return;
    Value held = std::exchange(mHeld, {});
    BaseCase* ended = std::exchange(mCurCase, {}).get();
    std::string name = mClassName;
    double seconds = Time::now() - mStartTime;
    ended->Exit();
    LogHelper::Info(Format("CaseManager:  {0}  is Compelte,use {1} seconds", name, float(seconds)));
}

void CaseManager::Loop() {
    if (mCurCase) mCurCase->Update();
    Stop(false);
    FrameSingleton::Loop();
}

void CaseManager::DoChangeBefore() {
    if (mCurCase && mCurCase->destoryChangeScene) Stop(true);
}

void CaseManager::DoChangeAfter() {
    if (mCurCase) mCurCase->AfterChangeScene();
}

}
