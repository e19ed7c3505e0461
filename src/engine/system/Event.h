#pragma once
#include "base/Multicast.h"
#include "engine/system/Log.h"

namespace Orvane {

// What a widget or another part of the engine tells its listeners. What one of them throws is logged, and the next one
// hears. A copy has no listeners: they belong to the original.
template <class... Args> class Event : public Multicast<Args...> {
public:
    Event() = default;
    Event(const Event&) : Multicast<Args...>() {}
    Event& operator=(const Event&) { return *this; }

    void operator()(const Args&... args) const {
        this->ForEach([&](auto& listener) { Guard([&] { listener(args...); }); });
    }
};

}
