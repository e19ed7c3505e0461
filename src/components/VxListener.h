#pragma once
#include "components/VxComponent.h"
#include "core/VxEvent.h"

namespace Orvane {

// The event bus of one entity. Post calls all listeners of an event at once, in the order in which they were added.
class VxListener : public VxComponent {
public:
    VxListener() : VxComponent("listener") {}
    void UnInit() override { mEvent.Clear(); }

    template <class Listener> void AddEvent(int32_t eventId, const Listener& listener) {
        mEvent.Reg(eventId, listener);
    }
    template <class Listener> void RemoveEvent(int32_t eventId, const Listener& listener) {
        mEvent.Unreg(eventId, listener);
    }
    template <class... Args> void Post(int32_t eventId, const Args&... args) { mEvent.Exec(eventId, args...); }

private:
    VxEvent mEvent{"entity"};
};

template <class Listener> void VxComponent::AddEvent(int32_t eventId, const Listener& listener) {
    if (mListener) mListener->AddEvent(eventId, listener);
}
template <class Listener> void VxComponent::RemoveEvent(int32_t eventId, const Listener& listener) {
    if (mListener) mListener->RemoveEvent(eventId, listener);
}
template <class... Args> void VxComponent::SendEvent(int32_t eventId, const Args&... args) {
    if (mListener) mListener->Post(eventId, args...);
}

}
