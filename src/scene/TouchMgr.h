#pragma once
#include "base/Vector.h"
#include "context/BaseMgr.h"
#include "engine/objects/Input.h"

namespace Orvane {

// Turns touches and the mouse into events of the scene: taps on entities, on the ground and on widgets, drags and
// zooms. On a phone the first finger also counts as the mouse; on a desktop the mouse is finger 0.
class TouchMgr : public BaseMgr {
public:
    static constexpr float TOUCH_TOTAL_TIME = 1;       // most seconds from press to release of a tap
    static constexpr float SLIDE_DIFFERENCE = 50;      // most pixels that the finger may move during a tap
    static constexpr float MOUSE_SCROLLSPEED = 500;    // pixels of a zoom that one step of the mouse wheel counts as

    explicit TouchMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "TouchMgr") {}
    void OnLoop() override;

    void TouchScene(const Vector3& screenPos);               // selects the entity or point of the ground at this pixel
    void SetLock(bool isLocked) { mIsLocked = isLocked; }    // locked: taps on entities and the ground do nothing
    void ClearTouchFinger() { mTouchFinger1 = mTouchFinger2 = NONE; }
    static bool IsPointerOverUI(const Vector2& pointerPos);

    bool mIsLocked = false;
    bool mGyroVector = false;    // never set

private:
    static constexpr int NONE = -1;
    static const Touch* GetTouch(int fingerId);    // null: the finger has been lifted
    const Touch* NewTouch(int except) const;       // a touch that began in this frame and not on a widget; null: none
    void DetectScreenTouch();
    void ReleaseFingers();
    void Drag(const Vector2& way);

    int mTouchFinger1 = NONE, mTouchFinger2 = NONE;    // id of the finger that drags, and of the second one of a zoom
    Vector2 mLastTouchPos1, mLastTouchPos2;
    Vector2 screenPos;       // position at which the press began
    bool touchUI = false;    // ... and whether that was on a widget
    double touchTime = 0;    // ... and the time at which it began
};

}
