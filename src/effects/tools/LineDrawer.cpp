/*
 * Holds the material and drawing steps that the line components share: they queue end points, then
 * DrawLines submits them in one call.
 */
#include "effects/tools/LineDrawer.h"

#include "engine/drawing/Graphics.h"

namespace Orvane {

std::shared_ptr<Material> LineDrawer::MakeLineMaterial(const Color& color) {
    auto material = Make<Material>(Shader::Find("Orvane/Common/Color"));
    SetLineColor(*material, color);
    return material;
}

void LineDrawer::SetLineColor(Material& material, const Color& color) {
    static const PropertyId tint = "_TintCol";
    material.SetColor(tint, color);
}

void LineDrawer::DrawLines(const Asset<Material>& material) {
    if (material && !mEnds.empty()) Graphics::DrawLines(mEnds, *material);
    // Cleared even without a material, so undrawn lines don't pile up from frame to frame.
    mEnds.clear();
}

}
