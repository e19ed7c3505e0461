/*
 * Queues each list of points as a separate polyline and draws them all together in one colour.
 */
#pragma once
#include "base/Fields.h"
#include "core/VxColor.h"
#include "effects/tools/LineDrawer.h"

namespace Orvane {

// Draws several lines, each through points in the world.
class SceneLineDrawer : public LineDrawer {
public:
    Color color = VxColor::white;
    std::vector<std::vector<Vector3>> lines;
    Asset<Material> lineMat;

    void OnStart() override { lineMat = MakeLineMaterial(color); }
    void OnRenderObject(Camera&) override {
        // A list with fewer than two points adds nothing, and DrawLines copes with a null
        // material.
        for (auto& line : lines) AddPolyline(line);
        DrawLines(lineMat);
    }

    FIELDS(SceneLineDrawer, color, lines)
};

}
