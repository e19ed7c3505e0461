#include "engine/widgets/PhysicsRaycaster.h"

#include <climits>

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

void PhysicsRaycaster::OnActiveChanged() { isActive() ? Join() : Leave(); }

void PhysicsRaycaster::FindHits(const Vector2& position, std::vector<PointerHit>& hits) {
    auto* camera = object().GetComponent<Camera>();
    if (!camera || !camera->isActive() || camera->targetTexture || !camera->pixelRect().Contains(position)) return;
    Physics::RaycastAll(camera->ScreenPointToRay({position, 0}), mHits, camera->far, eventMask & camera->cullingMask);
    for (auto& hit : mHits) hits.push_back({&hit.collider->object(), camera, camera->depth, INT_MIN, 0, hit.distance});
}

}
