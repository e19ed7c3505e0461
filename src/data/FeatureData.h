#pragma once
#include <vector>

#include "base/OrderedMap.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"
#include "data/FeatureList.h"
#include "data/StandingWalk.h"

namespace Orvane {

// The passive features of an entity. They act only in SINGLE mode; in MULT mode the server runs them, and this is only
// a list of their ids.
class FeatureData : public VxData {
public:
    FeatureData() : VxData(DataDefine::Feature, true, false) {}

    void OnCreate() override;
    void Loop() override;
    void Destroy() override;

    bool isSingle() const { return mMode == EntityMode::SINGLE; }
    void SetMode(EntityMode mode) {
        mMode = mode;
        AskForLoop();
    }
    void SetCosPlay(bool isCos) { mIsCosPlay = isCos; }

    void InitList(std::vector<int32_t> ids);    // replaces all features
    void AddFeature(int32_t featureId, bool isCosPlay);
    void RemoveFeature(int32_t featureId) { mFeatureDic.Remove(featureId); }
    std::vector<int32_t> GetFeatureList() const;

    // Called when the event `type` has happened to the entity. targetList: the entities that were hit, or null.
    void Trigger(FeaTriggerType type, FightData* target, const FightList* targetList = nullptr);
    void Charge(ChargeType type);

    static FightList GetTargets(EffectTargetType type, FightData* self, FightData* target, int32_t area,
                                const FightList* targetList);

    OrderedMap<int32_t, std::shared_ptr<FeatureList>> mFeatureDic;
    EntityMode mMode = EntityMode::NONE;
    bool mIsCosPlay = false;    // the entity is transformed: only features that were added in this form act

private:
    template <class Each> void ForActive(Each&& each) {
        if (!isSingle()) return;
        ForEachStanding(mFeatureDic, [&](FeatureList& feature) {
            if (isSingle() && feature.isCosPlay == mIsCosPlay) each(feature);
        });
    }
    std::shared_ptr<FeatureList> Enter(int32_t featureId, bool isCosPlay);    // null if it is there already or unknown

    Ref<FightData> mSelfData;
};

}
