#pragma once
#include "engine/physics/Physics.h"
#include "engine/widgets/EventSystem.h"

namespace Orvane {

// On a camera: pointers meet the colliders that it shows, behind the widgets.
class PhysicsRaycaster final : public Component, public PointerTarget {
public:
    uint32_t eventMask = Physics::DEFAULT_LAYERS;    // the layers that are met
    void FindHits(const Vector2& position, std::vector<PointerHit>& hits) override;

    template <class F> static void Fields(F& field) { field("eventMask", &PhysicsRaycaster::eventMask); }

private:
    void OnActiveChanged() override;
    std::vector<RaycastHit> mHits;
};

}
