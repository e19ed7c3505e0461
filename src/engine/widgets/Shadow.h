#pragma once
#include "engine/widgets/Graphic.h"

namespace Orvane {

// Draws the graphic of its object once more below it, in one colour and some way off.
class Shadow : public MeshModifier {
public:
    const Color& effectColor() const { return mColor; }
    void set_effectColor(const Color& color);
    const Vector2& effectDistance() const { return mDistance; }
    void set_effectDistance(const Vector2& distance);
    bool useGraphicAlpha() const { return mUsesAlpha; }
    void set_useGraphicAlpha(bool uses);    // fades with the graphic

    void ModifyMesh(VertexHelper& mesh) override;

    template <class F> static void Fields(F& field) {
        field("effectColor", &Shadow::effectColor, &Shadow::set_effectColor);
        field("effectDistance", &Shadow::effectDistance, &Shadow::set_effectDistance);
        field("useGraphicAlpha", &Shadow::useGraphicAlpha, &Shadow::set_useGraphicAlpha);
    }

protected:
    // Puts a copy below the vertices for each way.
    void Draw(VertexHelper& mesh, std::span<const Vector2> ways) const;

private:
    Color mColor{0, 0, 0, 0.5f};
    Vector2 mDistance{1, -1};
    bool mUsesAlpha = true;
};

}
