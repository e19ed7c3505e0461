#pragma once
#include <vector>

#include "base/Vector.h"
#include "core/VxObject.h"

namespace Orvane {

// What stands, walks and fights in the world.
class BaseEntity : public VxObject {
public:
    void SetServerDrawLineData(const std::vector<Vector3>& verts) {
        (void)verts;
    }    // for a debug drawer, if there is one
    void SetDrawBoxData(const std::vector<Vector3>& verts) { (void)verts; }
};

}
