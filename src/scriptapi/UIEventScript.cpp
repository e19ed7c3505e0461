#include "scriptapi/UIEventScript.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "script/Class.h"
#include "script/ScriptState.h"
#include "scriptapi/ShownEvent.h"
#include "scriptapi/UIEventTrigger.h"

namespace Orvane {

namespace {
    // Wrappers with pointers: a reference parameter would be a result for scripts.
    template <auto Handler> void Call(UIEventTrigger* trigger, PointerEvent* event) { (trigger->*Handler)(*event); }
    void ExecuteBeginDrag(Ref<SceneObject> go, Ref<PointerEvent> event) {
        UIEventTrigger::ExecuteBeginDrag(go.get(), event.get());
    }
}

void RegisterUIEventsForScripts() {
    Class<PointerEvent>("Orvane.PointerEvent")
        .Field<&PointerEvent::pointerId>("pointerId")
        .Field<&PointerEvent::button>("button")
        .Field<&PointerEvent::position>("position")
        .Field<&PointerEvent::delta>("delta")
        .Field<&PointerEvent::pressPosition>("pressPosition")
        .Field<&PointerEvent::scrollDelta>("scrollDelta")
        .Field<&PointerEvent::pressCamera>("pressCamera")
        .Field<&PointerEvent::dragging>("dragging")
        .Field<&PointerEvent::useDragThreshold>("useDragThreshold")
        .Field<&PointerEvent::eligibleForClick>("eligibleForClick")
        .Field<&PointerEvent::clickCount>("clickCount")
        .Field<&PointerEvent::clickTime>("clickTime")
        .Field<&PointerEvent::pointerEnter>("pointerEnter")
        .Field<&PointerEvent::pointerPress>("pointerPress")
        .Field<&PointerEvent::pointerDrag>("pointerDrag");

    ShowEvent<Value>("Orvane.UIEvent");
    Class<VxPlexaEvent, Multicast<Value>>("Orvane.VxPlexaEvent")
        .Constructor<>()
        .Method<&VxPlexaEvent::Invoke>("Invoke");

    using T = UIEventTrigger;
    Class<T, Behaviour>("Orvane.UIEventTrigger")
        .Method<&T::Get>("Get")
        .Method<&ExecuteBeginDrag>("ExecuteBeginDrag(go, event)")
        .Property<&T::onClick, &T::set_onClick>("onClick")
        .Property<&T::onDown, &T::set_onDown>("onDown")
        .Property<&T::onEnter, &T::set_onEnter>("onEnter")
        .Property<&T::onExit, &T::set_onExit>("onExit")
        .Property<&T::onUp, &T::set_onUp>("onUp")
        .Property<&T::onSelect, &T::set_onSelect>("onSelect")
        .Property<&T::onUpdateSelect, &T::set_onUpdateSelect>("onUpdateSelect")
        .Property<&T::onDowning, &T::set_onDowning>("onDowning")
        .Property<&T::onDrag, &T::set_onDrag>("onDrag")
        .Property<&T::onBeginDrag, &T::set_onBeginDrag>("onBeginDrag")
        .Property<&T::onEndDrag, &T::set_onEndDrag>("onEndDrag")
        .Property<&T::onDrop, &T::set_onDrop>("onDrop")
        .Property<&T::onLongPress, &T::set_onLongPress>("onLongPress")
        .Property<&T::onPointEnd, &T::set_onPointEnd>("onPointEnd")
        .Field<&T::durationThreshold>("durationThreshold")
        .Field<&T::passClickEvent>("passClickEvent")
        .Field<&T::passClickArea>("passClickArea")
        .Method<&Call<&T::OnPointerEnter>>("OnPointerEnter")
        .Method<&Call<&T::OnPointerExit>>("OnPointerExit")
        .Method<&Call<&T::OnPointerDown>>("OnPointerDown")
        .Method<&Call<&T::OnPointerUp>>("OnPointerUp")
        .Method<&Call<&T::OnPointerClick>>("OnPointerClick")
        .Method<&Call<&T::OnBeginDrag>>("OnBeginDrag")
        .Method<&Call<&T::OnDrag>>("OnDrag")
        .Method<&Call<&T::OnEndDrag>>("OnEndDrag")
        .Method<&Call<&T::OnDrop>>("OnDrop")
        .Method<&Call<&T::OnSelect>>("OnSelect")
        .Method<&Call<&T::OnUpdateSelected>>("OnUpdateSelected");
}

}
