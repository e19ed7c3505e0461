#include "net/ProtoHelper.h"

namespace Orvane {

std::vector<Vector3> ProtoHelper::ToVector3Array(const SpObject& obj) {
    std::vector<Vector3> array;
    for (auto& entry : obj.AsTable()) array.push_back(ToVector3(entry.value));
    return array;
}

}
