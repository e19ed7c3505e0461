// What scripts do with single entities.
#include "data/EffectData.h"
#include "data/EntityData.h"
#include "data/PropData.h"
#include "engine/NavMesh.h"
#include "scene/SceneHelper.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

void VxLuaWrapper::RoleHideState(int64_t entityId, bool isHide) {
    Ref<EntityData> data = SceneHelper::GetEntityData(entityId);
    if (data) data->coreProp->SetProp("hadeState", isHide);
    if (data) data->coreProp->SetProp("visibleFlag", !isHide);
    if (data) data->effect->Trigger({int32_t(SpecialEffect::Fade), entityId, entityId, isHide});
}

bool VxLuaWrapper::CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                            Vector3& lastPosition) {
    static NavPath& path = *new NavPath;
    bool isWay = NavMesh::FindPath(sourcePosition, targetPosition, NavMesh::ALL_AREAS, path);
    if (!path.corners.empty()) {
        lastPosition = path.corners.back();
        Vector3 rest = targetPosition - lastPosition;
        rest.y = 0;
        return isWay && path.status == NavPath::Complete && SqrLength(rest) < 1e-10f;
    }
    Vector3 target = targetPosition, way = sourcePosition - target;
    std::optional<Vector3> edge = NavMesh::ClosestEdge(target);
    if (checkDis > 0 && !edge) {
        float length = Distance(sourcePosition, target);
        Vector3 step = length > 1e-5f ? way * (checkDis / length) : Vector3();
        for (int i = 0; i < 11 && !edge; ++i) edge = NavMesh::ClosestEdge(target += step);
    }
    lastPosition = edge.value_or(sourcePosition);
    return false;
}

}
