#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "base/Vector.h"

namespace Orvane {

struct UIVertex {
    Vector3 position;
    Color32 color;
    Vector2 uv0, uv1, uv2, uv3;
    Vector3 normal{0, 0, -1};
    Vector4 tangent{1, 0, 0, -1};
};

// The vertices of a widget while they are made and modified.
class VertexHelper {
public:
    size_t vertexCount() const { return mVertices.size(); }
    size_t indexCount() const { return mIndices.size(); }
    const std::vector<UIVertex>& vertices() const { return mVertices; }
    const std::vector<uint32_t>& indices() const { return mIndices; }

    void Clear();
    void AddVertex(const UIVertex& vertex) { mVertices.push_back(vertex); }
    void AddVertex(const Vector3& position, Color32 color, const Vector2& uv) {
        mVertices.push_back({position, color, uv, {}, {}, {}});
    }
    void AddTriangle(size_t a, size_t b, size_t c);
    void AddQuad(std::span<const UIVertex, 4> corners);    // in their order around the quad
    void AddQuad(const Rect& rect, const Rect& uv, Color32 color);
    void Add(const VertexHelper& other);    // appends what the other one holds
    UIVertex& At(size_t index) { return mVertices.at(index); }

    // Three vertices for each triangle; of a quad: corners 0 1 2, 2 3 0.
    void GetTriangles(std::vector<UIVertex>& stream) const;
    void SetTriangles(std::span<const UIVertex> stream);    // replaces everything

private:
    std::vector<UIVertex> mVertices;
    std::vector<uint32_t> mIndices;
};

}
