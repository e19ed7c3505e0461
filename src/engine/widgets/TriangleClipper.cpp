#include "engine/widgets/TriangleClipper.h"

namespace Orvane {

namespace {
    UIVertex Between(const UIVertex& a, const UIVertex& b, float t) {
        UIVertex v;
        v.position = glm::mix(a.position, b.position, t);
        auto mix = [t](uint8_t from, uint8_t to) { return uint8_t(Lerp(from, to, t) + 0.5f); };
        v.color = Color32(mix(a.color.r, b.color.r), mix(a.color.g, b.color.g), mix(a.color.b, b.color.b),
                          mix(a.color.a, b.color.a));
        v.uv0 = glm::mix(a.uv0, b.uv0, t);
        v.uv1 = glm::mix(a.uv1, b.uv1, t);
        v.uv2 = glm::mix(a.uv2, b.uv2, t);
        v.uv3 = glm::mix(a.uv3, b.uv3, t);
        v.normal = glm::mix(a.normal, b.normal, t);
        v.tangent = glm::mix(a.tangent, b.tangent, t);
        return v;
    }
}

// Keeps what lies above the limit (side 1) or below it (side -1).
void TriangleClipper::CutAt(int axis, float limit, float side) {
    mNext.clear();
    auto depth = [&](const UIVertex& vertex) { return (vertex.position[axis] - limit) * side; };
    for (size_t i = 0; i < mPolygon.size(); ++i) {
        const UIVertex &a = mPolygon[i], &b = mPolygon[(i + 1) % mPolygon.size()];
        float from = depth(a), to = depth(b);
        if (from >= 0) mNext.push_back(a);
        if ((from > 0 && to < 0) || (from < 0 && to > 0)) mNext.push_back(Between(a, b, from / (from - to)));
    }
    mPolygon.swap(mNext);
}

void TriangleClipper::Clear() {
    mVertices.clear();
    mIndices.clear();
}

void TriangleClipper::Run(std::span<const UIVertex> vertices, std::span<const uint32_t> indices,
                          const Matrix4& placement, const Rect& area) {
    Clear();
    for (size_t i = 0; i + 3 <= indices.size(); i += 3) {
        mPolygon.clear();
        for (size_t k = 0; k < 3; ++k) {
            mPolygon.push_back(vertices[indices[i + k]]);
            mPolygon.back().position = TransformPoint(placement, mPolygon.back().position);
        }
        CutAt(0, area.x, 1);
        CutAt(0, area.xMax(), -1);
        CutAt(1, area.y, 1);
        CutAt(1, area.yMax(), -1);
        auto first = uint32_t(mVertices.size());
        mVertices.insert(mVertices.end(), mPolygon.begin(), mPolygon.end());
        for (uint32_t k = 2; k < mPolygon.size(); ++k)
            for (uint32_t index : {first, first + k - 1, first + k}) mIndices.push_back(index);
    }
}

}
