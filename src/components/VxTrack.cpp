#include "components/VxTrack.h"

namespace Orvane {

void VxTrack::GoPath(std::string, Delegate<void(ValueList)> endCallBack) { endCallBack({}); }
void VxTrack::SetTargetPos(const Vector3&) {}
void VxTrack::SetLimitToMesh(PathType, bool, bool, bool, bool) {}

}
