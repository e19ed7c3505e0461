/*
 * Answers as if there were no ground: no point, edge or path is found. FindPath still clears the
 * caller's old path.
 */
#include "engine/NavMesh.h"

namespace Orvane {

std::optional<Vector3> NavMesh::Sample(const Vector3&, float, uint32_t) { return std::nullopt; }
bool NavMesh::FindPath(const Vector3&, const Vector3&, uint32_t, NavPath& path) {
    path.Clear();
    return false;
}
std::optional<Vector3> NavMesh::ClosestEdge(const Vector3&, uint32_t) { return std::nullopt; }
int NavMesh::Add(const Asset<NavMeshData>&) { return 0; }
void NavMesh::Remove(int) {}

}
