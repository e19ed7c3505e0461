#pragma once
#include "engine/system/Event.h"
#include "script/ScriptState.h"

namespace Orvane {

// A reference to an event of a component; valid as long as the component.
template <class E> struct EventOf {
    E* event;
    Life life;
};
// .Property<&Events<&Button::onClick>::Get>("onClick")
template <auto Member> struct Events;
template <class C, class... Args, Event<Args...> C::*Member> struct Events<Member> {
    static EventOf<Multicast<Args...>> Get(C* component) { return {&(component->*Member), component->life()}; }
};
// Registers an event class for scripts; called once for each list of argument types.
template <class... Args> void ShowEvent(const char* name) {
    using E = Multicast<Args...>;
    Class<E>(name)
        .template Method<&Listen<&E::Add, E, void(Args...)>>("Add")
        .template Method<&E::Remove>("Remove")
        .template Method<&E::Clear>("Clear");
}

template <class E> struct ScriptValue<EventOf<E>> {
    static void Push(lua_State* lua, EventOf<E> at) { ScriptObject::Push(lua, at.event, at.life, nullptr); }
};
template <class E> struct ScriptType<EventOf<E>> : ScriptType<E> {};

}
