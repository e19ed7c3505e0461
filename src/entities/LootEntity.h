#pragma once
#include "entities/ItemEntity.h"

namespace Orvane {

// Loot, a row of "loot_type": it pops out of its source, lies on the ground for a while, and flies to its picker, as it is
// or as an effect. When it is there, or can't fly, its LootState is Overdue: then it is taken away.
class LootEntity : public ItemEntity {
public:
    void Init() override;
    void Uninit() override;
    void Loop() override;
    bool IsShowName() override { return isShowName && ItemEntity::IsShowName(); }

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    void OnGameObjectChanged(ValueList args) override;
    void OnFaded(int64_t) override;

private:
    void TriggerTick();
    void TraceTarget();
    void CreatePath();
    void OnTraceFinish(ValueList args);

    bool mStartTick = false;         // it lies on the ground, or is about to
    float mTimeProgress = 0;         // seconds since then
    bool mPauseTrace = true;         // off: it flies
    int64_t mQualityEffectId = 0;    // the effect that shows its quality; 0: none
    bool mQualityEffectTriggered = false;
    bool isShowName = true;
};

}
