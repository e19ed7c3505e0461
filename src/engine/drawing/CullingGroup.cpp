#include "engine/drawing/CullingGroup.h"

#include <algorithm>

namespace Orvane {

std::vector<CullingGroup*>& CullingGroup::sAll = *new std::vector<CullingGroup*>;

CullingGroup::CullingGroup() { sAll.push_back(this); }
CullingGroup::~CullingGroup() { Dispose(); }

void CullingGroup::Dispose() {
    std::replace(sAll.begin(), sAll.end(), this, static_cast<CullingGroup*>(nullptr));
    mStates.clear();
    mSpheres = nullptr;
}

void CullingGroup::SetBoundingSphereCount(size_t count) { mStates.assign(count, UNKNOWN); }

void CullingGroup::Update() {
    if (!targetCamera || !mSpheres) return;
    auto planes = FrustumPlanes(*targetCamera);
    Ref<CullingGroup> self = this;
    for (size_t i = 0; self && i < mStates.size(); ++i) {
        const Sphere& sphere = mSpheres[i];
        bool isVisible = std::all_of(planes.begin(), planes.end(),
                                     [&](const Plane& p) { return p.DistanceTo(sphere.center) >= -sphere.radius; });
        State state = isVisible ? VISIBLE : INVISIBLE;
        if (mStates[i] == state) continue;
        mStates[i] = state;
        onStateChanged({i, isVisible});
    }
}

void CullingGroup::UpdateAll() {
    for (size_t i = 0; i < sAll.size(); ++i)
        if (sAll[i]) sAll[i]->Update();
    std::erase(sAll, nullptr);
}

}
