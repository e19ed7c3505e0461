#pragma once
#include "engine/Graphic.h"

namespace Orvane {

// Tells the shader of its graphic how to draw an outline. In each vertex it gets the colour as normal, the glyph's place in
// the texture (left, top, right, bottom) as tangent, and the size in both parts of the second texture coordinate.
class ShaderOutline : public MeshModifier {
public:
    const Color& effectColor() const { return mEffectColor; }    // without its alpha
    void set_effectColor(const Color& color);
    float outlineSize() const { return mOutlineSize; }
    void set_outlineSize(float size);

    void ModifyMesh(VertexHelper& mesh) override;

    template <class F> static void Fields(F& field) {
        field("effectColor", &ShaderOutline::effectColor, &ShaderOutline::set_effectColor);
        field("outlineSize", &ShaderOutline::outlineSize, &ShaderOutline::set_outlineSize);
    }

private:
    Color mEffectColor{0, 0, 0, 1};
    float mOutlineSize = 1;
};

}
