/*
 * Draws a flat grid in two batches, main lines and then the others, since each batch has its own
 * material.
 */
#include "effects/tools/SceneGridDrawer.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

void SceneGridDrawer::OnStart() {
    lineMatMain = MakeLineMaterial(mainColor);
    lineMatSub = MakeLineMaterial(subColor);
}

void SceneGridDrawer::OnRenderObject(Camera& camera) {
    // Skips a camera as soon as its mask includes the UI layer, even if it draws other layers too.
    if (camera.cullingMask & LayerMask({"UI"})) return;
    AddGrid(true);
    DrawLines(lineMatMain);
    AddGrid(false);
    DrawLines(lineMatSub);
}

void SceneGridDrawer::AddGrid(bool isMain) {
    auto add = [&](const Vector3& from, const Vector3& to) {
        if (space == Space::World) AddLine(from, to);
        else AddLine(transform().TransformPoint(from), transform().TransformPoint(to));
    };
    float end = float(halfSize) * interval;
    for (int32_t i = -halfSize; i <= halfSize; ++i) {
        // With subCounts 5 and halfSize 10, the main lines are -10, -5, 0, 5 and 10.
        if ((subCounts ? i % subCounts == 0 : i == 0) != isMain) continue;
        float at = float(i) * interval;
        add({-end, 0, at}, {end, 0, at});
        add({at, 0, -end}, {at, 0, end});
    }
}

}
