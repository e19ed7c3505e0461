#pragma once
#include <algorithm>

#include "engine/drawing/Camera.h"

namespace Orvane {

// Returns the position before the UI camera at which a point is seen in the same place of the picture as by the main
// camera. `viewport` comes from the main camera's WorldToViewportPoint; `middle` is the height in that picture (0 to 1)
// that comes to the middle of the UI camera's picture.
inline Vector3 PlaceBeforeUiCamera(const Vector3& viewport, const Camera& ui, const Vector3& uiPosition,
                                   float middle = 0.5f) {
    float height = ui.orthographicSize * 2;
    bool isBehind = viewport.z < 0;    // behind the main camera: placed beyond the far plane of the UI camera
    float depth = isBehind ? ui.far + 1 : std::max(ui.near + 1, std::min(viewport.z, ui.far - 1));
    return uiPosition + Vector3((viewport.x - 0.5f) * ui.aspect() * height, (viewport.y - middle) * height, depth);
}

}
