#include "data/FeatureData.h"

#include "data/FightData.h"

namespace Orvane {

void FeatureData::OnCreate() {
    mSelfData = dynamic_cast<FightData*>(parent());
    if (mSelfData) mMode = mSelfData->GetMode();
}

void FeatureData::Loop() {
    VxData::Loop();
    if (isSingle() && !mFeatureDic.empty()) AskForLoop();
    ForActive([](FeatureList& feature) { feature.Loop(); });
}

void FeatureData::Destroy() {
    mFeatureDic.clear();
    mMode = EntityMode::NONE;
    VxData::Destroy();
}

// All features are added before the first one acts, since its listeners may read or replace the list.
void FeatureData::InitList(std::vector<int32_t> ids) {
    mFeatureDic.clear();
    for (int32_t id : ids) Enter(id, false);
    ForEachStanding(mFeatureDic, [](FeatureList& feature) { feature.Begin(); });
}

void FeatureData::AddFeature(int32_t featureId, bool isCosPlay) {
    if (auto feature = Enter(featureId, isCosPlay)) feature->Begin();
}

std::shared_ptr<FeatureList> FeatureData::Enter(int32_t featureId, bool isCosPlay) {
    if (!mSelfData || mFeatureDic.Has(featureId)) return nullptr;
    auto feature = Make<FeatureList>(mSelfData.get(), featureId, isCosPlay);
    if (!feature->Init()) return nullptr;
    mFeatureDic.Set(featureId, feature);
    AskForLoop();
    return feature;
}

std::vector<int32_t> FeatureData::GetFeatureList() const {
    std::vector<int32_t> ids;
    for (auto& [id, feature] : mFeatureDic) ids.push_back(id);
    return ids;
}

void FeatureData::Trigger(FeaTriggerType type, FightData* target, const FightList* targetList) {
    ForActive([&](FeatureList& feature) { feature.Trigger(type, target, targetList, 0); });
}

void FeatureData::Charge(ChargeType type) {
    ForActive([&](FeatureList& feature) { feature.Charge(type); });
}

}
