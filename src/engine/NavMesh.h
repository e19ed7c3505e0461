#pragma once
#include <optional>

#include "base/Vector.h"

namespace Orvane {

// Where one can walk.
class NavMesh {
public:
    static std::optional<Vector3> Sample(const Vector3& position, float maxDistance) {    // the nearest point of it
        (void)position, (void)maxDistance;
        return std::nullopt;    // no scene has one yet
    }
};

}
