#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

enum class ScaleMode : uint8_t { ConstantPixelSize, ScaleWithScreenSize, ConstantPhysicalSize };
enum class ScreenMatchMode : uint8_t {
    MatchWidthOrHeight,
    Expand,    // the canvas is nowhere smaller than the resolution
    Shrink     // nowhere larger
};

// Decides how many pixels of the screen a unit of its canvas has. On a canvas without one, Canvas::designSize decides.
class CanvasScaler final : public Component {
public:
    ScaleMode uiScaleMode = ScaleMode::ConstantPixelSize;
    float scaleFactor = 1;    // pixels in a unit; with a physical size: units are points of 1/72 inch
    Vector2 referenceResolution{800, 600};
    ScreenMatchMode screenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
    float matchWidthOrHeight = 0;    // 0: the width decides, 1: the height

    float GetScale(const Vector2& pixels) const;    // for a screen of that size

    template <class F> static void Fields(F& field) {
        field("uiScaleMode", &CanvasScaler::uiScaleMode);
        field("scaleFactor", &CanvasScaler::scaleFactor);
        field("referenceResolution", &CanvasScaler::referenceResolution);
        field("screenMatchMode", &CanvasScaler::screenMatchMode);
        field("matchWidthOrHeight", &CanvasScaler::matchWidthOrHeight);
    }
};

}
