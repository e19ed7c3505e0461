#include "engine/widgets/VertexHelper.h"

namespace Orvane {

void VertexHelper::Clear() {
    mVertices.clear();
    mIndices.clear();
}

void VertexHelper::AddTriangle(size_t a, size_t b, size_t c) {
    for (size_t index : {a, b, c}) mIndices.push_back(uint32_t(index));
}

void VertexHelper::AddQuad(std::span<const UIVertex, 4> corners) {
    size_t first = mVertices.size();
    mVertices.insert(mVertices.end(), corners.begin(), corners.end());
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}

void VertexHelper::AddQuad(const Rect& rect, const Rect& uv, Color32 color) {
    auto corner = [&](float x, float y, float u, float v) { return UIVertex{{x, y, 0}, color, {u, v}, {}, {}, {}}; };
    const UIVertex corners[] = {corner(rect.x, rect.y, uv.x, uv.y), corner(rect.x, rect.yMax(), uv.x, uv.yMax()),
                                corner(rect.xMax(), rect.yMax(), uv.xMax(), uv.yMax()),
                                corner(rect.xMax(), rect.y, uv.xMax(), uv.y)};
    AddQuad(corners);
}

void VertexHelper::Add(const VertexHelper& other) {
    auto first = uint32_t(mVertices.size());
    mVertices.insert(mVertices.end(), other.mVertices.begin(), other.mVertices.end());
    for (uint32_t index : other.mIndices) mIndices.push_back(first + index);
}

void VertexHelper::GetTriangles(std::vector<UIVertex>& stream) const {
    stream.clear();
    for (uint32_t index : mIndices) stream.push_back(mVertices.at(index));
}

void VertexHelper::SetTriangles(std::span<const UIVertex> stream) {
    mVertices.assign(stream.begin(), stream.end());
    mIndices.resize(stream.size() / 3 * 3);
    for (size_t i = 0; i < mIndices.size(); ++i) mIndices[i] = uint32_t(i);
}

}
