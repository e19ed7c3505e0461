#pragma once
#include "base/Vector.h"

namespace Orvane {

class Camera;

// Converts points of the world to positions before the HUD's camera, where they are seen in the same place of the
// picture and at the same distance. Valid as long as neither camera moves.
class HudView {
public:
    HudView(const Camera& main, const Camera& hud);
    Vector3 Place(const Vector3& point) const;

private:
    Matrix4 mToView, mProjection;    // of the main camera
    // The picture of the HUD's camera in the world: its lower left corner, its sides, and one unit of depth.
    Vector3 mOrigin, mAcross, mUp, mForward;
};

}
