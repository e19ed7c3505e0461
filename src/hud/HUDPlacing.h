#pragma once
#include <algorithm>

#include "engine/Camera.h"

namespace Orvane {

// Where in the world of the UI camera that is shown which the main camera has at this point of its picture (as
// WorldToViewportPoint gives it). `middle` is the height of the picture that comes to the UI camera's middle.
inline Vector3 PlaceBeforeUiCamera(const Vector3& viewport, const Camera& ui, const Vector3& uiPosition,
                                   float middle = 0.5f) {
    float height = ui.orthographicSize * 2;
    bool isBehind = viewport.z < 0;    // then it goes where the UI camera doesn't look
    float depth = isBehind ? ui.far + 1 : std::max(ui.near + 1, std::min(viewport.z, ui.far - 1));
    return uiPosition + Vector3((viewport.x - 0.5f) * ui.aspect() * height, (viewport.y - middle) * height, depth);
}

}
