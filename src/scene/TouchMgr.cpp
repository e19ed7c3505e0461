/*
 * Turns mouse and touch input into events of the scene manager. Each OnLoop first follows up to
 * two fingers, which gives drags and zooms, then looks for a tap, and last reads the wheel. A tap
 * off the UI becomes a ray that looks for an entity and then for the ground. Finger numbers and
 * last positions stay in members between passes, since movement is measured against them.
 */
#include "scene/TouchMgr.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/DataBehaviour.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/system/App.h"
#include "engine/system/Time.h"
#include "engine/widgets/EventSystem.h"
#include "scene/SceneManager.h"

namespace Orvane {

bool TouchMgr::IsPointerOverUI(const Vector2& pointerPos) {
    EventSystem* system = EventSystem::current();
    return system && !system->RaycastAll(pointerPos).empty();
}

const Touch* TouchMgr::GetTouch(int fingerId) {
    for (auto& touch : Input::touches())
        if (touch.fingerId == fingerId) return &touch;
    return nullptr;
}

// Only a touch that begins in this pass counts, so a finger that went down on the UI isn't picked
// up when it slides off. The first finger is passed as except, or it would be taken as the second
// too.
const Touch* TouchMgr::NewTouch(int except) const {
    for (auto& touch : Input::touches())
        if (touch.phase == TouchPhase::Began && touch.fingerId != except && !IsPointerOverUI(touch.position))
            return &touch;
    return nullptr;
}

void TouchMgr::OnLoop() {
    Life life = this->life();    // listeners may end the scene
    try {
        DetectScreenTouch();
        // If a listener has ended the scene, members must not be used any more.
        if (life.IsOver()) return;
        const auto& touches = Input::touches();
        auto isFirst = [&](TouchPhase phase) { return !touches.empty() && touches[0].phase == phase; };
        // Only on a phone the mouse position follows the first finger.
        Vector2 mouse = touches.empty() || App::isMobile() ? Input::mousePosition() : touches[0].position;
        if (Input::IsMouseDown(0) || isFirst(TouchPhase::Began)) {
            // Decided at the press, so a tap is judged by where it started and not by where it
            // ends.
            touchUI = IsPointerOverUI(mouse);
            screenPos = mouse;
            touchTime = Time::now();
        }
        if (Input::IsMouseUp(0) || isFirst(TouchPhase::Ended)) {
            // A longer way or a longer hold makes it no tap.
            bool isTap =
                glm::distance(screenPos, mouse) < SLIDE_DIFFERENCE && Time::now() - touchTime < TOUCH_TOTAL_TIME;
            if (isTap && touchUI) sceneMgr.SendEvent(MgrEvent::OnTouchScreen, screenPos.x, screenPos.y);
            else if (isTap) TouchScene(Vector3(screenPos, 0));
            if (life.IsOver()) return;
        }
        float wheel = Input::GetAxis("Mouse ScrollWheel");
        if (wheel != 0) sceneMgr.SendEvent(MgrEvent::OnTouchZoom, ValueList{wheel * MOUSE_SCROLLSPEED});
    } catch (const std::exception& error) { LogHelper::Error(Format("TouchMgr OnLoop() error = {0}", error.what())); }
}

void TouchMgr::ReleaseFingers() {
    if (App::isMobile()) {
        // The list copies both numbers, so clearing in the first round doesn't change the second.
        for (int finger : {mTouchFinger1, mTouchFinger2}) {
            if (finger == NONE) continue;
            const Touch* touch = GetTouch(finger);
            if (!touch || touch->phase == TouchPhase::Ended || touch->phase == TouchPhase::Canceled) ClearTouchFinger();
        }
    } else if (!Input::IsMouseHeld(0) && !Input::IsMouseHeld(1)) {
        // Also if the button was released while the scene didn't run. Touches hold no mouse button.
        if (mTouchFinger1 == NONE || !GetTouch(mTouchFinger1)) ClearTouchFinger();
    } else if (Input::IsMouseUp(0) || Input::IsMouseUp(1)) {
        ClearTouchFinger();
    }
}

void TouchMgr::DetectScreenTouch() {
    ReleaseFingers();
    if (mTouchFinger1 == NONE) {
        mTouchFinger2 = NONE;
        if (const Touch* touch = NewTouch(NONE)) {
            mTouchFinger1 = touch->fingerId;
            mLastTouchPos1 = touch->position;
        } else if (!App::isMobile() && (Input::IsMouseDown(0) || Input::IsMouseDown(1)) &&
                   !IsPointerOverUI(Input::mousePosition())) {
            // A mouse press is stored as finger 0. GetTouch then normally finds no touch, which
            // leads to the mouse branch below.
            mTouchFinger1 = 0;
            mLastTouchPos1 = Input::mousePosition();
        }
    }
    if (mTouchFinger1 == NONE) return;
    if (mTouchFinger2 == NONE) {
        if (const Touch* touch = NewTouch(mTouchFinger1)) {
            mTouchFinger2 = touch->fingerId;
            mLastTouchPos2 = touch->position;
        }
    }

    const Touch *first = GetTouch(mTouchFinger1), *second = GetTouch(mTouchFinger2);
    if (mTouchFinger2 == NONE) {
        if (first) {
            mLastTouchPos1 = first->position;
            return Drag(first->delta);
        }
        // The exchange stores the new position and yields the old one: from (100, 50) to (103, 50)
        // the drag is (3, 0).
        if (!App::isMobile())
            return Drag(Input::mousePosition() - std::exchange(mLastTouchPos1, Input::mousePosition()));
        return;
    }
    if (!first || !second) return;
    // Positive when the fingers move apart: from 100 to 130 gives 30. The old positions must be
    // used before they are overwritten.
    float change = glm::distance(first->position, second->position) - glm::distance(mLastTouchPos1, mLastTouchPos2);
    mLastTouchPos1 = first->position;
    mLastTouchPos2 = second->position;
    sceneMgr.SendEvent(MgrEvent::OnTouchZoom, ValueList{change});
}

void TouchMgr::Drag(const Vector2& way) { sceneMgr.SendEvent(MgrEvent::OnTouchDrag, way.x, way.y); }

void TouchMgr::TouchScene(const Vector3& screenPos) {
    Camera* camera = GlobalContext::mainCamera();
    if (mIsLocked || !camera) return;
    Ray ray = camera->PointerToRay(screenPos);
    for (auto& hit : Physics::RaycastAll(ray, INFINITY, LayerMask({"Entity"}))) {
        auto* capsule = dynamic_cast<CapsuleCollider*>(hit.collider.get());
        auto* data = capsule ? capsule->object().GetComponent<DataBehaviour>() : nullptr;
        // The hero and invisible entities don't block the tap; the next hit is tried.
        if (!data || SceneHelper::IsHero(data->id) || !SceneHelper::IsEntityVisible(data->id, false)) continue;
        return sceneMgr.SendEvent(MgrEvent::OnTouchEntity, data->id);
    }
    // Reached only if no entity took the tap, so one tap never reports both.
    if (auto ground = Physics::Raycast(ray, INFINITY, LayerMask({"Ground"})))
        sceneMgr.SendEvent(MgrEvent::OnTouchGround, ValueList{Value(std::make_shared<Vector3>(ground->point))});
}

}
