#include "engine/drawing/TrailRenderer.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/Transform.h"
#include "engine/system/Time.h"

namespace Orvane {

void TrailRenderer::OnActiveChanged() {
    mPoints.clear();
    Renderer::OnActiveChanged();
}

bool TrailRenderer::OnBeforeDrawing() {
    std::erase_if(mPoints, [&](const Point& point) { return Time::now() - point.since >= time; });
    Vector3 here = transform().position();
    // The newest point follows the object; once it is far enough from the one before, it stays.
    if (mIsEmitting) {
        size_t count = mPoints.size();
        if (count < 2 || Distance(mPoints[count - 2].place, here) >= minVertexDistance)
            mPoints.push_back({here, Time::now(), mHasPaused});
        else mPoints.back() = {here, Time::now(), mPoints.back().isFirst};
        mHasPaused = false;
    }
    return true;
}

Bounds TrailRenderer::bounds() const {
    Bounds bounds{mPoints.empty() ? transform().position() : mPoints[0].place, {}};
    for (const Point& point : mPoints) bounds.Encapsulate(point.place);
    bounds.extents += std::max(startWidth, endWidth) / 2;
    return bounds;
}

void TrailRenderer::WriteQuads(std::span<StreamVertex> corners, const Camera& camera) const {
    Vector3 eye(glm::inverse(camera.worldToCamera())[3]);
    size_t last = corners.size() / 4;
    StreamVertex edge[2];
    for (size_t i = 0; i <= last && last < mPoints.size(); ++i) {
        const Vector3& place = mPoints[i].place;
        bool isFirst = i == 0 || mPoints[i].isFirst, isLast = i == last || mPoints[i + 1].isFirst;
        Vector3 way = mPoints[isLast ? i : i + 1].place - mPoints[isFirst ? i : i - 1].place;
        float u = 1 - float(i) / float(last);
        Vector3 side = Normalized(glm::cross(way, eye - place)) * (Lerp(startWidth, endWidth, u) / 2);
        Vector4 color = glm::mix(startColor.ToVector(), endColor.ToVector(), u);
        StreamVertex next[2] = {{place - side, Color{color.x, color.y, color.z, color.w}, {u, 0}},
                                {place + side, Color{color.x, color.y, color.z, color.w}, {u, 1}}};
        if (isFirst) std::copy_n(next, 2, edge);
        if (i > 0) {
            size_t first = (i - 1) * 4;
            corners[first] = edge[0];
            corners[first + 1] = edge[1];
            corners[first + 2] = next[1];
            corners[first + 3] = next[0];
        }
        std::copy_n(next, 2, edge);
    }
}

}
