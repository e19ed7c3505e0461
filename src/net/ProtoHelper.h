#pragma once
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "net/SpObject.h"

namespace Orvane {

// Builds requests, and reads what the protocol sends: positions and speeds travel as whole hundredths.
class ProtoHelper {
public:
    static int32_t SendProto(std::string_view proto, const SpObject& args);
    static void QueryPlayerData(int64_t id); // the properties of an entity

    static SpObject DecodeMsg(std::string_view msg, std::string_view name);      // a record inside an event; no object if damaged

    static float ToFloat(const SpObject& obj) { return float(obj.AsLong()) * 0.01f; }
    static Vector3 ToVector3(const SpObject& rowData) {
        return {ToFloat(rowData["x"]), ToFloat(rowData["y"]), ToFloat(rowData["z"])};
    }
    static std::vector<Vector3> ToVector3Array(const SpObject& obj);
    static std::vector<int32_t> ToIntArray(const SpObject& rowData);
    static void Convert2PropDic(const SpObject& objs, ValueMap& lists);          // no object: the map stays as it is
};

}
