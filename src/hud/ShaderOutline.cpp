/*
 * Writes the outline's settings into the vertices of a finished mesh; the setters mark the
 * vertices dirty so that changed values get there.
 */
#include "hud/ShaderOutline.h"

#include <algorithm>

namespace Orvane {

void ShaderOutline::set_effectColor(const Color& color) {
    mEffectColor = color;
    SetVerticesDirty();
}

void ShaderOutline::set_outlineSize(float size) {
    mOutlineSize = size;
    SetVerticesDirty();
}

void ShaderOutline::ModifyMesh(VertexHelper& mesh) {
    if (!isActive()) return;
    // Shared by all outlines and kept between calls to reuse its memory.
    static std::vector<UIVertex>& stream = *new std::vector<UIVertex>;
    mesh.GetTriangles(stream);
    for (size_t first = 0; first + 3 < stream.size(); first += 6) {
        // Six vertices form a character's two triangles; the first and fourth serve as opposite
        // corners.
        Vector2 p = stream[first].uv0, q = stream[first + 3].uv0;
        if (p.x > q.x) std::swap(p, q);
        for (size_t i = first; i < std::min(first + 6, stream.size()); ++i) {
            stream[i].normal = {mEffectColor.r, mEffectColor.g, mEffectColor.b};
            stream[i].tangent = {p.x, p.y, q.x, q.y};
            stream[i].uv1 = Vector2(mOutlineSize);
        }
    }
    mesh.SetTriangles(stream);
}

}
