/*
 * Rebuilds the twelve edges of a box from the collider's current size, centre and transform at
 * each draw, so the outline follows changes.
 */
#include "effects/tools/BoxColliderDrawer.h"

#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"

namespace Orvane {

void BoxColliderDrawer::OnStart() {
    lineMat = MakeLineMaterial(color);
    mCollider = object().GetComponent<BoxCollider>();
}

void BoxColliderDrawer::OnRenderObject(Camera&) {
    if (!mCollider || !lineMat) return;
    SetLineColor(*lineMat, color);
    auto corner = [&](int x, int y, int z) {    // x, y, z: 0 or 1
        // Maps 0 and 1 to -0.5 and 0.5, so with size 2 a corner lies 1 from the centre.
        Vector3 offset = (Vector3(x, y, z) - 0.5f) * mCollider->size();
        return mCollider->transform().TransformPoint(mCollider->center() + offset);
    };
    for (int a = 0; a < 2; ++a)
        for (int b = 0; b < 2; ++b) {
            AddLine(corner(0, a, b), corner(1, a, b));
            AddLine(corner(a, 0, b), corner(a, 1, b));
            AddLine(corner(a, b, 0), corner(a, b, 1));
        }
    DrawLines(lineMat);
}

}
