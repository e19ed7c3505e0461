#pragma once
#include "engine/widgets/Graphic.h"

namespace Orvane {

// Passes the outline's colour and size to the shader of its graphic. Each vertex gets the colour as its normal, the
// character's rectangle in the texture (left, top, right, bottom) as its tangent, and the size in both parts of the
// second texture coordinate.
class ShaderOutline : public MeshModifier {
public:
    const Color& effectColor() const { return mEffectColor; }    // the alpha isn't used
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
