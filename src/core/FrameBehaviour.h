#pragma once
#include "core/IVxFlow.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// A behaviour whose Loop runs in every n-th frame, and can be paused.
class FrameBehaviour : public Behaviour, public IVxFlow {
public:
    virtual void Init();    // on the first frame, before anything else
    virtual void Uninit() {}
    virtual void Breath() {}    // on each fixed step
    virtual void Loop() {}
    virtual void LateLoop() {}
    virtual void DoClean() {}
    virtual void Destroy() { Uninit(); }
    void DoPauseLoop(bool bFlag) override { mPaused = bFlag; }

    void Delete() {    // at the end of the frame; no loop runs until then
        mPaused = true;
        Orvane::Destroy(static_cast<Component*>(this));
    }
    void ChangeFramePeriod(int nFrame) {
        if (nFrame > 0) mFramePeriod = nFrame;
    }
    float GetDeltaTime() const { return mDeltaTime; }

    void OnAwake() override;
    void OnStart() final { Init(); }
    void OnUpdate() final;
    void OnLateUpdate() final {
        if (!mPaused && !mSkipCurFrame) LateLoop();
    }
    void OnFixedUpdate() final {
        if (!mPaused) Breath();
    }
    void OnDestroy() final { Destroy(); }

protected:
    int mFrameCount = 0;
    int mFramePeriod = 1;
    bool mSkipCurFrame = false;
    bool mPaused = false;
    double mLastTime = 0;    // game time of the last Loop
    float mDeltaTime = 0;    // between the last two Loops
};

}
