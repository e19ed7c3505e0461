#pragma once
#include "core/FrameSingleton.h"

namespace Orvane {

// Measures the frame rate and keeps the quality settings.
class PerformManager : public FrameSingleton<PerformManager> {
public:
    void DoLoad();                           // the config tables are there
};

}
