/*
 * Carries a point from the main camera's picture to the HUD camera's, using axes measured once in
 * the constructor.
 */
#include "hud/HudView.h"

#include <cmath>

#include "engine/drawing/Camera.h"

namespace Orvane {

HudView::HudView(const Camera& main, const Camera& hud)
    : mToView(main.worldToCamera()),
      mProjection(main.projection()),
      mOrigin(hud.ViewportToWorldPoint({0, 0, 0})),
      mAcross(hud.ViewportToWorldPoint({1, 0, 0}) - mOrigin),
      mUp(hud.ViewportToWorldPoint({0, 1, 0}) - mOrigin),
      mForward(hud.ViewportToWorldPoint({0, 0, 1}) - mOrigin) {}

Vector3 HudView::Place(const Vector3& point) const {
    const Vector4 inView = mToView * Vector4(point, 1), clip = mProjection * inView;
    // Keeps the divisions below from dividing by zero for points in the camera's plane.
    const float w = std::abs(clip.w) < 1e-9f ? 1e-9f : clip.w;
    // Clip coordinates from -1 to 1 become shares from 0 to 1, so 0 lands at 0.5, the middle. View
    // z is negative before the camera, hence the minus.
    return mOrigin + mAcross * (clip.x / w * 0.5f + 0.5f) + mUp * (clip.y / w * 0.5f + 0.5f) - mForward * inView.z;
}

}
