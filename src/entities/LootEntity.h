#pragma once
#include "entities/ItemEntity.h"

namespace Orvane {

// Loot, a row of "loot_type". It jumps out of its source, lies on the ground for a while and flies to the player who
// picks it up, as a model or as an effect. Once it has arrived, or if it can't fly, its LootState is Overdue, and
// NotifyMgr removes it.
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
    void OnModelReturns(int64_t);    // MODEL_RELEASE_EVENT: shows again what OnFaded has hidden
    void TriggerTick();
    void TraceTarget();
    void CreatePath();
    void OnTraceFinish(ValueList args);

    bool mStartTick = false;         // the time on the ground is running
    float mTimeProgress = 0;         // seconds since then
    bool mPauseTrace = true;         // false: it flies
    int64_t mQualityEffectId = 0;    // the effect that shows its quality; 0: none
    bool mQualityEffectTriggered = false;
    bool isShowName = true;
};

}
