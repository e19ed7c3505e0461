#pragma once
#include "engine/Behaviour.h"

namespace Orvane {

// The canvas of the loading windows; it stays across scenes.
class LoadingCanvas : public Behaviour {
public:
    static LoadingCanvas* Instance();        // null until its load has finished
};

}
