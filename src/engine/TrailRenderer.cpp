#include "engine/TrailRenderer.h"

#include "engine/Camera.h"
#include "engine/Time.h"
#include "engine/Transform.h"

namespace Orvane {

const Matrix4& TrailRenderer::Placement() const {
    static const Matrix4 world(1);
    return world;
}

bool TrailRenderer::OnBeforeDrawing() {
    std::erase_if(mPoints, [&](const Point& point) { return Time::now() - point.since >= time; });
    Vector3 here = transform().position();
    // The newest point follows the object; once it is far enough from the one before, it stays.
    if (emitting) {
        size_t count = mPoints.size();
        if (count < 2 || Distance(mPoints[count - 2].place, here) >= minVertexDistance)
            mPoints.push_back({here, Time::now()});
        else mPoints.back() = {here, Time::now()};
    }
    if (mPoints.size() < 2) return true;

    Camera* camera = Camera::main();
    Vector3 eye = camera ? camera->transform().position() : here - FORWARD;
    mVertices.clear();
    mUvs.clear();
    mColors.clear();
    mIndices.clear();
    size_t last = mPoints.size() - 1;
    for (size_t i = 0; i <= last; ++i) {
        const Vector3& place = mPoints[i].place;
        Vector3 way = mPoints[std::min(i + 1, last)].place - mPoints[i > 0 ? i - 1 : 0].place;
        float u = 1 - float(i) / float(last);
        Vector3 side = Normalized(glm::cross(way, eye - place)) * (Lerp(startWidth, endWidth, u) / 2);
        Vector4 color = glm::mix(startColor.ToVector(), endColor.ToVector(), u);
        for (float v : {0.0f, 1.0f}) {
            mVertices.push_back(v == 0 ? place - side : place + side);
            mUvs.push_back({u, v});
            mColors.push_back({color.x, color.y, color.z, color.w});
        }
        if (i == last) break;
        auto a = uint32_t(i * 2);
        for (uint32_t index : {a, a + 1, a + 3, a, a + 3, a + 2}) mIndices.push_back(index);
    }
    if (!mMesh) {
        mMesh = Make<Mesh>();
        mMesh->name = "trail";
        mMesh->MarkDynamic();
    }
    mMesh->set_vertices(mVertices);
    mMesh->set_uv(mUvs);
    mMesh->set_colors(mColors);
    mMesh->set_indices(mIndices);
    return true;
}

}
