#pragma once
#include <cmath>
#include <span>

#include "base/Value.h"
#include "engine/physics/NavGround.h"

namespace Orvane {

// The walkers for whom a mesh is baked, and how fine it is. In world units and degrees.
struct NavSettings {
    float radius = 0.3f, height = 2;    // of a walker
    float climb = 0.4f;                 // the highest step
    float slope = 45;
    float cellSize = 0.3f, cellHeight = 0.1f;
    int32_t tileCells = 64;    // along a side of a tile
    float tileSize() const { return cellSize * float(tileCells); }
};

// Triangles to walk on, and closed shapes in the way.
struct NavScenery {
    NavSettings settings;
    NavTriangles ground, solids;

    Bounds bounds;    // of the ground, with room for a walker
    int32_t columns = 0, rows = 0;
    void Measure();    // sets the last three. Throws when the settings or triangles can't be right
};

// What an obstacle cuts out of the mesh: its outline, seen from above, and its lower and upper end.
struct NavHole {
    std::vector<Vector3> outline;    // convex
    float bottom, top;
    bool operator==(const NavHole&) const = default;
};

// One square of a navigation mesh, as it is baked. ToDetour gives the form in which Detour loads it.
struct NavTile {
    static constexpr int CORNERS = 6;    // at most, of a polygon
    int32_t column = 0, row = 0;
    std::vector<uint16_t> vertices;    // x, y, z in cells from the tile's corner
    std::vector<uint16_t> polygons;    // the vertices of each, then its neighbours
    // Triangles that follow the ground's height: for each polygon the first vertex, their count, the first triangle,
    // count.
    std::vector<uint32_t> details;
    std::vector<Vector3> detailVertices;
    std::vector<std::array<uint8_t, 4>> detailTriangles;

    // May run on any thread.
    static NavTile Build(const NavScenery& scenery, int32_t column, int32_t row, std::span<const NavHole> holes = {});
    Bytes ToDetour(const NavScenery& scenery) const;    // empty when nobody can walk there. Throws when it is damaged

private:
    void Check() const;
};

}
