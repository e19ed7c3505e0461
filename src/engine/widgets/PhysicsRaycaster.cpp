#include "engine/widgets/PhysicsRaycaster.h"

#include <climits>

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"

namespace Orvane {

void PhysicsRaycaster::OnActiveChanged() { isActive() ? Join() : Leave(); }

void PhysicsRaycaster::FindHits(const Vector2& position, std::vector<PointerHit>& hits) {
    auto* camera = object().GetComponent<Camera>();
    if (!camera || !camera->isActive()) return;
    if (camera->targetTexture && camera != Camera::main()) return;    // a preview, which may be anywhere on the screen
    if (!camera->rect.Contains(position / Vector2(Screen::width(), Screen::height()))) return;
    Physics::RaycastAll(camera->PointerToRay(position), mHits, camera->far, eventMask & camera->cullingMask);
    for (auto& hit : mHits) hits.push_back({&hit.collider->object(), camera, camera->depth, INT_MIN, 0, hit.distance});
}

}
