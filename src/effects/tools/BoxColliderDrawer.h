/*
 * Declares a component that outlines a box collider through the shared line buffer of its base
 * class.
 */
#pragma once
#include "base/Fields.h"
#include "core/VxColor.h"
#include "effects/tools/LineDrawer.h"

namespace Orvane {

class BoxCollider;

// Draws the edges of its object's box collider.
class BoxColliderDrawer : public LineDrawer {
public:
    Color color = VxColor::white;
    Asset<Material> lineMat;
    // Looked up once in OnStart; nothing is drawn while it is null.
    Ref<BoxCollider> mCollider;

    void OnStart() override;
    void OnRenderObject(Camera& camera) override;

    FIELDS(BoxColliderDrawer, color)
};

}
