#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Calls back after milliseconds, once or again and again.
class TimerManager : public VxSingleton<TimerManager> {
public:
};

}
