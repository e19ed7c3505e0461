#pragma once
#include <optional>
#include <vector>

#include "engine/objects/Asset.h"
#include "engine/physics/NavMeshData.h"

namespace Orvane {

// A way over the mesh. Whoever asks often keeps one, so that its memory is used again.
struct NavPath {
    enum Status : int32_t { Complete, Partial, Invalid };    // Partial: it ends where the target is nearest
    Status status = Invalid;
    std::vector<Vector3> corners;    // from the beginning to the end, both included
    void Clear() {
        status = Invalid;
        corners.clear();
    }
};

// Where one can walk. Heights are those of the ground itself. `areas` has a bit for each kind of ground that counts;
// all that is baked is of kind 0.
class NavMesh {
public:
    static constexpr uint32_t ALL_AREAS = ~0u;

    // The nearest point of the mesh that is at most `maxDistance` away.
    static std::optional<Vector3> Sample(const Vector3& position, float maxDistance, uint32_t areas = ALL_AREAS);

    // False, and no corners, when one of the two isn't on the mesh.
    static bool FindPath(const Vector3& from, const Vector3& to, uint32_t areas, NavPath& path);

    // The nearest point at which the mesh ends; none when `point` isn't on the mesh.
    static std::optional<Vector3> ClosestEdge(const Vector3& point, uint32_t areas = ALL_AREAS);

    static int Add(const Asset<NavMeshData>& data);    // returns the number for Remove; 0 without data
    static void Remove(int added);
    static uint32_t version();    // another number after each change
};

}
