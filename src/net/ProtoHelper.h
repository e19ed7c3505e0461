#pragma once
#include <vector>

#include "base/Vector.h"
#include "net/SpObject.h"

namespace Orvane {

// Builds requests, and reads what the protocol sends: positions and speeds travel as whole hundredths.
class ProtoHelper {
public:
    static float ToFloat(const SpObject& obj) { return float(obj.AsLong()) * 0.01f; }
    static Vector3 ToVector3(const SpObject& rowData) { return {ToFloat(rowData["x"]), ToFloat(rowData["y"]), ToFloat(rowData["z"])}; }
    static std::vector<Vector3> ToVector3Array(const SpObject& obj);
};

}
