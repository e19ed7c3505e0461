#include "engine/physics/NavMesh.h"

#include <recastnavigation/DetourStatus.h>

#include <algorithm>

#include "engine/physics/NavSurface.h"

namespace Orvane {

std::optional<Vector3> NavMesh::Sample(const Vector3& position, float maxDistance, uint32_t areas) {
    auto filter = NavSurface::FilterOf(areas);
    std::optional<Vector3> nearest;
    for (auto& surface : NavSurface::all())
        for (float reach = std::min(1.0f, maxDistance);; reach = std::min(reach * 4, maxDistance)) {
            // What lies in the corners of this box may be farther than something outside of it.
            auto place = surface->Find(position, Vector3(reach), filter);
            float distance = place ? Distance(place.point, position) : INFINITY;
            if (distance > reach && reach < maxDistance) continue;
            if (place && distance <= maxDistance && (!nearest || distance < Distance(*nearest, position)))
                nearest = place.point;
            break;
        }
    return nearest;
}

bool NavMesh::FindPath(const Vector3& from, const Vector3& to, uint32_t areas, NavPath& path) {
    path.Clear();
    auto filter = NavSurface::FilterOf(areas);
    for (auto& surface : NavSurface::all()) {
        NavPlace begin = surface->Find(from, filter), end = begin ? surface->Find(to, filter) : begin;
        if (!end) continue;
        dtPolyRef goal = end.polygon;
        auto way = surface->FindWay(begin, end, filter);
        static Vector3 corners[1024];
        int count = 0;
        surface->query().findStraightPath(&begin.point.x, &end.point.x, way.data(), int(way.size()), &corners[0].x,
                                          nullptr, nullptr, &count, std::size(corners));
        if (count == 0) continue;
        for (int i = 0; i < count; ++i) path.corners.push_back(surface->OnGround(corners[i]));
        path.status = end.polygon == goal && size_t(count) < std::size(corners) ? NavPath::Complete : NavPath::Partial;
        return true;
    }
    return false;
}

std::optional<Vector3> NavMesh::ClosestEdge(const Vector3& point, uint32_t areas) {
    constexpr float FARTHEST = 1e4f;
    auto filter = NavSurface::FilterOf(areas);
    for (auto& surface : NavSurface::all()) {
        NavPlace place = surface->Find(point, filter);
        if (!place) continue;
        float distance = FARTHEST;
        Vector3 edge, normal;
        auto status = surface->query().findDistanceToWall(place.polygon, &place.point.x, FARTHEST, &filter, &distance,
                                                          &edge.x, &normal.x);
        if (dtStatusSucceed(status) && distance < FARTHEST) return surface->OnGround(edge);
    }
    return std::nullopt;
}

int NavMesh::Add(const Asset<NavMeshData>& data) {
    return data && data->content() ? NavSurface::Add(data->content())->number() : 0;
}

void NavMesh::Remove(int added) { NavSurface::Remove(added); }
uint32_t NavMesh::version() { return NavSurface::version(); }

}
