/*
 * Approximates a chain of cubic curves by straight pieces, evenly spaced in progress rather than
 * in length.
 */
#include "effects/tools/SceneBezierDrawer.h"

#include <algorithm>

#include "core/MathHelper.h"

namespace Orvane {

void SceneBezierDrawer::OnRenderObject(Camera&) {
    if (points.size() < 6 || segments < 1) return;
    Vector3 from = PointAt(0);
    for (int32_t i = 1; i <= segments; ++i) {
        Vector3 to = PointAt(float(i) / float(segments));
        AddLine(from, to);
        from = to;
    }
    DrawLines(lineMat);
}

Vector3 SceneBezierDrawer::PointAt(float progress) const {
    auto curves = int(points.size() / 3) - 1;
    float along = progress * float(curves);
    // With 9 points there are 2 curves: progress 0.75 gives 1.5, so curve 1 at 0.5, from point 4.
    // The clamp keeps progress 1 on the last curve.
    int curve = std::clamp(int(along), 0, curves - 1);
    const Vector3* p = &points[size_t(curve) * 3 + 1];
    return MathHelper::GetBezierPoint(p[0], p[1], p[2], p[3], along - float(curve));
}

}
