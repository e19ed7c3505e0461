#pragma once
#include <vector>

#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// The passive features of an entity.
class FeatureData : public VxData {
public:
    FeatureData() : VxData(DataDefine::Feature, true, false) {}

    void SetMode(EntityMode mode) { mMode = mode; }
    void InitList(const std::vector<int32_t>& ids) { mFeatureList = ids; }
    std::vector<int32_t> GetFeatureList() const { return mFeatureList; }

    EntityMode mMode = EntityMode::NONE;

private:
    std::vector<int32_t> mFeatureList;
};

}
