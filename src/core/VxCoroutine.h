#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Hands commands and dead objects of any thread to the main thread.
class VxCoroutine : public VxSingleton<VxCoroutine> {
public:
};

}
