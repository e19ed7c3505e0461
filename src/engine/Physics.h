#pragma once
#include <vector>

#include "engine/Collider.h"

namespace Orvane {

struct RaycastHit {
    Ref<Collider> collider;
    Vector3 point;
    Vector3 normal;        // away from the collider
    float distance = 0;    // that was gone before
};

// Questions to the colliders that are active. Nothing moves by itself.
class Physics {
public:
    static constexpr uint32_t DEFAULT_LAYERS = ~(1u << 2);    // all but "Ignore Raycast"

    // All that a capsule meets on its way, the nearest first. `from` and `to` are the centres of its round ends. What it
    // touches from the beginning is met at distance 0, with 0 for the point.
    static std::vector<RaycastHit> CapsuleCastAll(const Vector3& from, const Vector3& to, float radius,
                                                  const Vector3& direction, float distance,
                                                  uint32_t layers = DEFAULT_LAYERS);
};

}
