#pragma once
#include <vector>

#include "components/VxComponent.h"

namespace Orvane {

// Keeps the ids of the HUD elements that belong to the entity.
class VxHud : public VxComponent {
public:
    VxHud() : VxComponent("hud") {}
    virtual void AddRelation(int32_t hudInstanceId) { mHuds.push_back(hudInstanceId); }
    virtual void ClearRelations() { mHuds.clear(); }
    void UnInit() override { mHuds.clear(); }

private:
    std::vector<int32_t> mHuds;
};

}
