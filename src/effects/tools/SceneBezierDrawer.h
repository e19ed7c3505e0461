#pragma once
#include "base/Fields.h"
#include "core/VxColor.h"
#include "effects/tools/LineDrawer.h"

namespace Orvane {

// Draws a smooth line through anchors in the world.
class SceneBezierDrawer : public LineDrawer {
public:
    Color color = VxColor::white;
    int32_t segments = 1000;
    std::vector<Vector3> points;    // three for each anchor: the handle before it, the anchor, the handle after it
    Asset<Material> lineMat;

    void OnStart() override { lineMat = MakeLineMaterial(color); }
    void OnRenderObject(Camera& camera) override;
    Vector3 PointAt(float progress) const;    // `progress` from 0 to 1; needs at least two anchors

    FIELDS(SceneBezierDrawer, color, segments, points)
};

}
