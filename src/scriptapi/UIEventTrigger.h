#pragma once
#include "base/Task.h"
#include "engine/widgets/EventSystem.h"
#include "scriptapi/VxPlexaEvent.h"

namespace Orvane {

// Passes the pointer events of a widget to scripts. Each event is created when it is first asked for; its argument is
// the PointerEvent.
class UIEventTrigger : public Behaviour, public PointerHandler {
public:
    using EventPtr = std::shared_ptr<VxPlexaEvent>;

    static UIEventTrigger* Get(SceneObject* go);    // the object's trigger; added if it has none
    static void ExecuteBeginDrag(SceneObject* go, PointerEvent* eventData);    // lets another widget continue the drag

    float durationThreshold = 1;    // seconds of game time until a press is a long press
    bool passClickEvent = false;    // clicks, presses and releases are also passed to the widget behind this one
    // In the widget's coordinates: events are passed on only inside it; without a width or height everywhere.
    Rect passClickArea;

    const EventPtr& onClick() { return Made(mOnClick); }
    const EventPtr& onDown() { return Made(mOnDown); }
    const EventPtr& onEnter() { return Made(mOnEnter); }
    const EventPtr& onExit() { return Made(mOnExit); }
    const EventPtr& onUp() { return Made(mOnUp); }
    const EventPtr& onSelect() { return Made(mOnSelect); }
    const EventPtr& onUpdateSelect() { return Made(mOnUpdateSelect); }    // in each frame while the widget is selected
    const EventPtr& onDowning() { return Made(mOnDowning); }              // in each frame while the widget is pressed
    const EventPtr& onDrag() { return Made(mOnDrag); }
    const EventPtr& onBeginDrag() { return Made(mOnBeginDrag); }
    const EventPtr& onEndDrag() { return Made(mOnEndDrag); }
    const EventPtr& onDrop() { return Made(mOnDrop); }
    const EventPtr& onLongPress() { return Made(mOnLongPress); }    // once for each press, unless a drag has begun
    const EventPtr& onPointEnd() { return Made(mOnPointEnd); }      // after a click or a drag
    void set_onClick(EventPtr event) { mOnClick = std::move(event); }
    void set_onDown(EventPtr event) { mOnDown = std::move(event); }
    void set_onEnter(EventPtr event) { mOnEnter = std::move(event); }
    void set_onExit(EventPtr event) { mOnExit = std::move(event); }
    void set_onUp(EventPtr event) { mOnUp = std::move(event); }
    void set_onSelect(EventPtr event) { mOnSelect = std::move(event); }
    void set_onUpdateSelect(EventPtr event) { mOnUpdateSelect = std::move(event); }
    void set_onDowning(EventPtr event) { mOnDowning = std::move(event); }
    void set_onDrag(EventPtr event) { mOnDrag = std::move(event); }
    void set_onBeginDrag(EventPtr event) { mOnBeginDrag = std::move(event); }
    void set_onEndDrag(EventPtr event) { mOnEndDrag = std::move(event); }
    void set_onDrop(EventPtr event) { mOnDrop = std::move(event); }
    void set_onLongPress(EventPtr event) { mOnLongPress = std::move(event); }
    void set_onPointEnd(EventPtr event) { mOnPointEnd = std::move(event); }

    bool Hears(PointerKind) const override { return true; }
    void OnPointerEnter(PointerEvent& eventData) override { Tell(mOnEnter, eventData); }
    void OnPointerExit(PointerEvent& eventData) override { Tell(mOnExit, eventData); }
    void OnPointerDown(PointerEvent& eventData) override;
    void OnPointerUp(PointerEvent& eventData) override;
    void OnPointerClick(PointerEvent& eventData) override;
    void OnBeginDrag(PointerEvent& eventData) override { Tell(mOnBeginDrag, eventData); }
    void OnDrag(PointerEvent& eventData) override;
    void OnEndDrag(PointerEvent& eventData) override;
    void OnDrop(PointerEvent& eventData) override { Tell(mOnDrop, eventData); }
    void OnSelect(PointerEvent& eventData) override { Tell(mOnSelect, eventData); }
    void OnUpdateSelected(PointerEvent& eventData) override;
    void OnDeselect(PointerEvent&) override;    // a press goes on while another finger selects something else
    void OnDisable() override;                  // ends a press without an event

    template <class F> static void Fields(F& field) {
        field("durationThreshold", &UIEventTrigger::durationThreshold);
        field("passClickEvent", &UIEventTrigger::passClickEvent);
        field("passClickArea", &UIEventTrigger::passClickArea);
    }

    UIEventTrigger() = default;
    UIEventTrigger(const UIEventTrigger& other);    // doesn't copy the events, which belong to the original

private:
    static const EventPtr& Made(EventPtr& event);
    static void Tell(const EventPtr& event, PointerEvent& eventData);
    bool Passes(const Rect& area, const PointerEvent& eventData) const;
    void Pass(PointerKind kind, PointerEvent& eventData);
    void GoOnPressed();      // called in each frame of a press: tells of it, and once of a long press
    Task<> StayPressed();    // calls GoOnPressed while another widget is selected

    bool mIsDown = false, mLongPressTriggered = false, mHasDragged = false;
    double mTimePressStarted = 0;    // game time in seconds
    Ref<PointerEvent> mPointDownEventData;
    Ref<Routine> mStay;    // StayPressed, while it runs
    EventPtr mOnClick, mOnDown, mOnEnter, mOnExit, mOnUp, mOnSelect, mOnUpdateSelect, mOnDowning, mOnDrag, mOnBeginDrag,
        mOnEndDrag, mOnDrop, mOnLongPress, mOnPointEnd;
};

}
