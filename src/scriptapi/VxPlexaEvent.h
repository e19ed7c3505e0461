#pragma once
#include "base/Value.h"
#include "engine/system/Event.h"

namespace Orvane {

// An event with one argument of any type.
class VxPlexaEvent : public Event<Value> {
public:
    void Invoke(const Value& argument) const { (*this)(argument); }
};

}
