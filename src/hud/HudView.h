#pragma once
#include "base/Vector.h"

namespace Orvane {

class Camera;

// Brings points of the world to where the HUD's camera sees them in the same place of the picture, as far away as they are.
// Good as long as both cameras stand still.
class HudView {
public:
    HudView(const Camera& main, const Camera& hud);
    Vector3 Place(const Vector3& point) const;

private:
    Matrix4 mToView, mProjection;    // of the main camera
    Vector3 mOrigin, mAcross, mUp,
        mForward;    // of the HUD's picture: its lower left corner, sides, and one unit of depth
};

}
