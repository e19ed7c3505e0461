#pragma once
#include "engine/widgets/VertexHelper.h"

namespace Orvane {

// Cuts triangles off at an upright rectangle.
class TriangleClipper {
public:
    void Run(std::span<const UIVertex> vertices, std::span<const uint32_t> indices, const Matrix4& placement,
             const Rect& area);

    void Clear();

    // What is left, in the space of the area.
    const std::vector<UIVertex>& vertices() const { return mVertices; }
    const std::vector<uint32_t>& indices() const { return mIndices; }

private:
    void CutAt(int axis, float limit, float side);
    std::vector<UIVertex> mVertices, mPolygon, mNext;
    std::vector<uint32_t> mIndices;
};

}
