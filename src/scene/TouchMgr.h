#pragma once
#include "base/Vector.h"
#include "engine/Input.h"
#include "scene/BaseMgr.h"

namespace Orvane {

// Turns fingers and mouse into events of the scene: taps on entities, on the ground and on the interface, drags and zooms.
// On a phone the first finger counts as the mouse, too; on a desktop the mouse is finger 0.
class TouchMgr : public BaseMgr {
public:
    static constexpr float TOUCH_TOTAL_TIME = 1;       // seconds that a tap may take
    static constexpr float SLIDE_DIFFERENCE = 50;      // pixels that it may slide
    static constexpr float MOUSE_SCROLLSPEED = 500;    // of the wheel, against pixels of two fingers

    explicit TouchMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "TouchMgr") {}
    void OnLoop() override;

    void TouchScene(const Vector3& screenPos);               // selects what lies there
    void SetLock(bool isLocked) { mIsLocked = isLocked; }    // taps on the world do nothing
    void ClearTouchFinger() { mTouchFinger1 = mTouchFinger2 = NONE; }
    static bool IsPointerOverUI(const Vector2& pointerPos);

    bool mIsLocked = false;
    bool mGyroVector = false;    // nobody sets it

private:
    static constexpr int NONE = -1;
    static const Touch* GetTouch(int fingerId);    // null: it has gone
    const Touch* NewTouch(int except) const;       // that has just begun, not over the interface
    void DetectScreenTouch();
    void ReleaseFingers();
    void Drag(const Vector2& way);

    int mTouchFinger1 = NONE, mTouchFinger2 = NONE;    // that drags, and the second one of a zoom
    Vector2 mLastTouchPos1, mLastTouchPos2;
    Vector2 screenPos;       // where the press began
    bool touchUI = false;    // ... over the interface
    double touchTime = 0;    // ... and when
};

}
