#include "engine/widgets/Shadow.h"

#include "engine/widgets/Outline.h"

namespace Orvane {

void Shadow::set_effectColor(const Color& color) {
    mColor = color;
    SetVerticesDirty();
}

void Shadow::set_effectDistance(const Vector2& distance) {
    mDistance = distance;
    SetVerticesDirty();
}

void Shadow::set_useGraphicAlpha(bool uses) {
    mUsesAlpha = uses;
    SetVerticesDirty();
}

void Shadow::Draw(VertexHelper& mesh, std::span<const Vector2> ways) const {
    static VertexHelper& original = *new VertexHelper;
    original = mesh;
    mesh.Clear();
    for (const Vector2& way : ways) {
        size_t first = mesh.vertexCount();
        mesh.Add(original);
        for (size_t i = first; i < mesh.vertexCount(); ++i) {
            UIVertex& vertex = mesh.At(i);
            vertex.position += Vector3(way, 0);
            Color color = mColor;
            if (mUsesAlpha) color.a *= float(vertex.color.a) / 255;
            vertex.color = color;
        }
    }
    mesh.Add(original);
}

void Shadow::ModifyMesh(VertexHelper& mesh) {
    if (isActive()) Draw(mesh, {&mDistance, 1});
}

void Outline::ModifyMesh(VertexHelper& mesh) {
    Vector2 d = effectDistance();
    const Vector2 ways[] = {{d.x, d.y}, {d.x, -d.y}, {-d.x, d.y}, {-d.x, -d.y}};
    if (isActive()) Draw(mesh, ways);
}

}
