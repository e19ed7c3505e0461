#pragma once
#include <optional>
#include <vector>

#include "base/Vector.h"

namespace Orvane {

// Three indices make a triangle, seen from the side on which it runs clockwise.
struct NavTriangles {
    std::vector<Vector3> vertices;
    std::vector<uint32_t> indices;
    size_t count() const { return indices.size() / 3; }
    const Vector3& Corner(size_t triangle, size_t corner) const { return vertices[indices[triangle * 3 + corner]]; }
};

// Finds how high the ground is at a place. The triangles have to outlive it.
class NavGround {
public:
    void Build(const NavTriangles& triangles);
    // The highest ground there that is at most `reach` above or below; else the nearest to `y`, if there is any.
    std::optional<float> HeightAt(float x, float z, float y, float reach) const;

private:
    size_t CellOf(float at, float from, size_t count) const;
    const NavTriangles* mTriangles = nullptr;
    float mX = 0, mZ = 0, mSize = 1;    // where the grid begins, and the side of a cell
    size_t mColumns = 0, mRows = 0;
    std::vector<uint32_t> mFirst, mInCell;    // the triangles of cell i: mInCell from mFirst[i] to mFirst[i + 1]
};

}
