#pragma once
#include <cmath>
#include <optional>
#include <vector>

#include "engine/physics/Collider.h"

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

    // What a ray meets from outside: the nearest, or all, one hit each, the nearest first. The second form fills a list
    // that its caller keeps, for rays of every frame.
    static std::optional<RaycastHit> Raycast(const Ray& ray, float distance = INFINITY,
                                             uint32_t layers = DEFAULT_LAYERS);
    static std::vector<RaycastHit> RaycastAll(const Ray& ray, float distance = INFINITY,
                                              uint32_t layers = DEFAULT_LAYERS);
    static void RaycastAll(const Ray& ray, std::vector<RaycastHit>& hits, float distance = INFINITY,
                           uint32_t layers = DEFAULT_LAYERS);

    // All that a capsule meets on its way, the nearest first. `from` and `to` are the centres of its round ends. What
    // it touches from the beginning is met at distance 0, with 0 for the point.
    static std::vector<RaycastHit> CapsuleCastAll(const Vector3& from, const Vector3& to, float radius,
                                                  const Vector3& direction, float distance,
                                                  uint32_t layers = DEFAULT_LAYERS);
};

}
