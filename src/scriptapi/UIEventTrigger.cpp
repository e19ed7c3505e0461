#include "scriptapi/UIEventTrigger.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    // Widgets that are passing an event on at the moment: it isn't passed back to them.
    std::vector<const SceneObject*>& passing = *new std::vector<const SceneObject*>;
    struct Passing {
        explicit Passing(const SceneObject& object) { passing.push_back(&object); }
        ~Passing() { passing.pop_back(); }
    };
}

UIEventTrigger::UIEventTrigger(const UIEventTrigger& other)
    : Behaviour(other),
      durationThreshold(other.durationThreshold),
      passClickEvent(other.passClickEvent),
      passClickArea(other.passClickArea) {}

UIEventTrigger* UIEventTrigger::Get(SceneObject* go) {
    return go ? go->GetOrAddComponent<UIEventTrigger>() : throw std::invalid_argument("the object is null");
}

void UIEventTrigger::ExecuteBeginDrag(SceneObject* go, PointerEvent* eventData) {
    if (go && eventData) EventSystem::Execute(go, PointerKind::BeginDrag, *eventData);
}

const UIEventTrigger::EventPtr& UIEventTrigger::Made(EventPtr& event) {
    if (!event) event = std::make_shared<VxPlexaEvent>();
    return event;
}

void UIEventTrigger::Tell(const EventPtr& event, PointerEvent& eventData) {
    // Kept alive: a listener may replace the event.
    if (EventPtr told = event; told && *told) told->Invoke(&eventData);
}

void UIEventTrigger::OnPointerDown(PointerEvent& eventData) {
    Ref<UIEventTrigger> self = this;
    Tell(mOnDown, eventData);
    if (!self || !isActive()) return;
    mIsDown = true;
    mTimePressStarted = Time::now();
    mLongPressTriggered = mHasDragged = false;
    mPointDownEventData = &eventData;
    if (Passes(passClickArea, eventData)) Pass(PointerKind::Down, eventData);
}

void UIEventTrigger::OnPointerUp(PointerEvent& eventData) {
    Ref<UIEventTrigger> self = this;
    Tell(mOnUp, eventData);
    if (!self) return;
    mIsDown = false;
    if (Passes(passClickArea, eventData)) Pass(PointerKind::Up, eventData);
}

void UIEventTrigger::OnPointerClick(PointerEvent& eventData) {
    Ref<UIEventTrigger> self = this;
    Rect area = mOnClick ? passClickArea : Rect();    // without a listener all clicks are passed on
    Tell(mOnClick, eventData);
    if (self && !eventData.dragging) Tell(mOnPointEnd, eventData);
    if (self && Passes(area, eventData)) Pass(PointerKind::Click, eventData);
}

void UIEventTrigger::OnDrag(PointerEvent& eventData) {
    mHasDragged = true;
    Tell(mOnDrag, eventData);
}

void UIEventTrigger::OnEndDrag(PointerEvent& eventData) {
    Ref<UIEventTrigger> self = this;
    Tell(mOnEndDrag, eventData);
    if (self) Tell(mOnPointEnd, eventData);
}

void UIEventTrigger::GoOnPressed() {
    Ref<UIEventTrigger> self = this;
    if (mIsDown && mPointDownEventData) Tell(mOnDowning, *mPointDownEventData);
    if (!self) return;
    bool isLong = mIsDown && !mLongPressTriggered && !mHasDragged && mPointDownEventData &&
                  Time::now() - mTimePressStarted > durationThreshold;
    if (!isLong) return;
    mLongPressTriggered = true;
    Tell(mOnLongPress, *mPointDownEventData);
}

void UIEventTrigger::OnUpdateSelected(PointerEvent& eventData) {
    Ref<UIEventTrigger> self = this;
    GoOnPressed();
    if (self) Tell(mOnUpdateSelect, eventData);
}

void UIEventTrigger::OnDeselect(PointerEvent&) {
    if (mIsDown && !mStay) mStay = StayPressed().routine();
}

Task<> UIEventTrigger::StayPressed() {
    for (;;) {
        co_await NextFrame();
        EventSystem* system = EventSystem::current();
        if (!mIsDown || (system && system->selected() == &object())) co_return;
        GoOnPressed();
    }
}

void UIEventTrigger::OnDisable() { mIsDown = false; }

bool UIEventTrigger::Passes(const Rect& area, const PointerEvent& eventData) const {
    if (!passClickEvent) return false;
    if (area.width == 0 || area.height == 0) return true;
    const RectTransform* rect = RectTransform::Of(&transform());
    Vector2 local;
    return rect && rect->ScreenPointToLocal(eventData.position, eventData.pressCamera.get(), local) &&
           area.Contains(local);
}

// Passes the event to the widget right behind this one. If the pointer doesn't hit this widget itself, that is the one
// behind its last child.
void UIEventTrigger::Pass(PointerKind kind, PointerEvent& eventData) {
    EventSystem* system = EventSystem::current();
    if (!system) return;
    auto hits = system->RaycastAll(eventData.position);
    size_t next = 0;
    for (size_t i = 0; i < hits.size(); ++i) {
        if (!hits[i].object || !hits[i].object->transform.IsChildOf(transform())) continue;
        next = i + 1;
        if (hits[i].object.get() == &object()) break;
    }
    Passing guard(object());
    for (; next < hits.size(); ++next) {
        SceneObject* handler = EventSystem::GetHandler(hits[next].object.get(), kind);
        if (!hits[next].object || std::find(passing.begin(), passing.end(), handler) != passing.end()) continue;
        EventSystem::Execute(handler, kind, eventData);
        return;
    }
}

}
