#include "engine/widgets/CanvasScaler.h"

#include <algorithm>
#include <cmath>

#include "engine/system/Device.h"

namespace Orvane {

float CanvasScaler::GetScale(const Vector2& pixels) const {
    float scale = scaleFactor;
    if (uiScaleMode == ScaleMode::ConstantPhysicalSize)
        scale *= (Device::screenDensity > 0 ? Device::screenDensity : 96) / 72;
    if (uiScaleMode == ScaleMode::ScaleWithScreenSize) {
        Vector2 ratio = pixels / referenceResolution;
        if (screenMatchMode == ScreenMatchMode::Expand) scale = std::min(ratio.x, ratio.y);
        else if (screenMatchMode == ScreenMatchMode::Shrink) scale = std::max(ratio.x, ratio.y);
        else scale = std::pow(ratio.x, 1 - matchWidthOrHeight) * std::pow(ratio.y, matchWidthOrHeight);
    }
    return scale > 0 && std::isfinite(scale) ? scale : 1;
}

}
