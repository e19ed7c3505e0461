#pragma once
#include "core/FrameSingleton.h"

namespace Orvane {

// The managers of a game scene.
class SceneManager : public FrameSingleton<SceneManager> {
public:
    void DoLoad() {}
};

}
