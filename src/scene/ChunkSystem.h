#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Streams the static objects of a scene.
class ChunkSystem : public VxSingleton<ChunkSystem> {
public:
    void Clear() {}
};

}
