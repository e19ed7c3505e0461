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
    std::vector<Vector3> points;    // three for each anchor: its handle before it, itself, its handle after it
    Asset<Material> lineMat;

    void OnStart() override { lineMat = MakeLineMaterial(color); }
    void OnRenderObject(Camera& camera) override;
    Vector3 PointAt(float progress) const;    // from 0 to 1; there have to be two anchors

    FIELDS(SceneBezierDrawer, color, segments, points)
};

}
