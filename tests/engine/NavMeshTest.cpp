#include "engine/NavMesh.h"

#include <gtest/gtest.h>

#include "engine/NavMeshData.h"

using namespace Orvane;

namespace {
// 40 by 40 with a slope of 1 in 4, seen from above; a wall 20 long across its middle, from its left side on.
NavScenery Slope() {
    NavScenery scenery;
    scenery.ground = {{{-20, -5, -20}, {-20, -5, 20}, {20, 5, 20}, {20, 5, -20}}, {0, 1, 2, 0, 2, 3}};
    Vector3 low(-21, -9, -0.5f), high(0, 9, 0.5f);
    auto& wall = scenery.solids;
    for (int i = 0; i < 8; ++i)
        wall.vertices.push_back({i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z});
    wall.indices = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5, 2, 6, 3, 3, 6, 7, 0, 1, 4, 1, 5, 4};
    return scenery;
}
}

TEST(NavMesh, Tmp) {
    auto t = Slope();
    auto text = NavContent::Bake(t);
    printf("%zu bytes\n", text.size());
    auto content = NavContent::Read(text);
    printf("%zu tiles\n", content->tiles.size());
    int id = NavMesh::Add(Make<NavMeshData>(content));
    NavPath path;
    printf("%d\n", NavMesh::FindPath({-10, -2, -10}, {-10, -2, 10}, ~0u, path));
    for (auto& c : path.corners) printf("%g %g %g\n", c.x, c.y, c.z);
    auto p = NavMesh::Sample({-10, -2, 0}, 5);
    if (p) printf("%g %g %g\n", p->x, p->y, p->z);
    p = NavMesh::ClosestEdge({-10, -2, 5});
    if (p) printf("%g %g %g\n", p->x, p->y, p->z);
    NavMesh::Remove(id);
}
