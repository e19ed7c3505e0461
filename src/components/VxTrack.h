#pragma once
#include "base/Value.h"
#include "base/Vector.h"
#include "components/VxComponent.h"

namespace Orvane {

enum class PathType : int32_t;

// Leads an entity along a path: [[PathType, ignoreFace], {the path's own parameters}].
class VxTrack : public VxComponent {
public:
    VxTrack() : VxComponent("track") {}

    // `endCallBack` hears the end; at once, and with an empty list, when the text is no path.
    virtual void GoPath(std::string pathData, Delegate<void(ValueList)> endCallBack);
    virtual void SetTargetPos(const Vector3& pos);
    void SetLimitToMesh(PathType pathType, bool x, bool y, bool z, bool isYLimitToMeshUp);
};

}
