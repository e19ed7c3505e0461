#pragma once
#include "core/FrameSingleton.h"

namespace Orvane {

// Runs the tweens.
class TweenManager : public FrameSingleton<TweenManager> {
public:
};

}
