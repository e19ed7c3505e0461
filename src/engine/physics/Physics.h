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
    float distance = 0;    // how far the ray or capsule went until it hit
};

// Finds what rays and capsules hit among the active colliders. Nothing moves by itself.
class Physics {
public:
    static constexpr uint32_t DEFAULT_LAYERS = ~(1u << 2);    // all but "Ignore Raycast"

    // What a ray hits from outside, at most `distance` away. Raycast: the nearest collider. RaycastAll: all, once each,
    // the nearest first; for rays of every frame the caller keeps the list, whose memory is used again.
    static std::optional<RaycastHit> Raycast(const Ray& ray, float distance = INFINITY,
                                             uint32_t layers = DEFAULT_LAYERS);
    static std::vector<RaycastHit> RaycastAll(const Ray& ray, float distance = INFINITY,
                                              uint32_t layers = DEFAULT_LAYERS);
    static void RaycastAll(const Ray& ray, std::vector<RaycastHit>& hits, float distance = INFINITY,
                           uint32_t layers = DEFAULT_LAYERS);

    // All that a capsule hits on its way, the nearest first. `from` and `to` are the centres of its round ends. What it
    // touches from the beginning has the distance 0 and the point (0, 0, 0).
    static std::vector<RaycastHit> CapsuleCastAll(const Vector3& from, const Vector3& to, float radius,
                                                  const Vector3& direction, float distance,
                                                  uint32_t layers = DEFAULT_LAYERS);
};

}
