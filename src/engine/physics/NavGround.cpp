#include "engine/physics/NavGround.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

size_t NavGround::CellOf(float at, float from, size_t count) const {
    return size_t(std::clamp((at - from) / mSize, 0.0f, float(count - 1)));
}

void NavGround::Build(const NavTriangles& triangles) {
    mTriangles = &triangles;
    if (triangles.count() == 0) return;
    Bounds bounds{triangles.Corner(0, 0), {}};
    for (uint32_t index : triangles.indices) bounds.Encapsulate(triangles.vertices[index]);
    mX = bounds.min().x, mZ = bounds.min().z;
    Vector3 size = bounds.size();
    mSize = std::max(std::sqrt(size.x * size.z / float(triangles.count())), 0.5f);

    for (bool isGood = false; !isGood; mSize *= isGood ? 1 : 2) {    // larger cells when triangles lie in too many
        mColumns = size_t(size.x / mSize) + 1, mRows = size_t(size.z / mSize) + 1;
        auto forCells = [&](size_t triangle, auto&& each) {
            Vector3 a = triangles.Corner(triangle, 0), b = triangles.Corner(triangle, 1),
                    c = triangles.Corner(triangle, 2);
            Vector3 min = glm::min(a, glm::min(b, c)), max = glm::max(a, glm::max(b, c));
            for (size_t z = CellOf(min.z, mZ, mRows); z <= CellOf(max.z, mZ, mRows); ++z)
                for (size_t x = CellOf(min.x, mX, mColumns); x <= CellOf(max.x, mX, mColumns); ++x)
                    each(z * mColumns + x);
        };
        mFirst.assign(mColumns * mRows + 1, 0);
        size_t entries = 0;
        isGood = true;
        for (size_t i = 0; i < triangles.count() && isGood; ++i) {
            forCells(i, [&](size_t cell) { ++mFirst[cell + 1], ++entries; });
            isGood = entries <= 16 * triangles.count() || mColumns * mRows == 1;
        }
        if (!isGood) continue;
        for (size_t i = 1; i < mFirst.size(); ++i) mFirst[i] += mFirst[i - 1];
        mInCell.resize(entries);
        std::vector<uint32_t> next = mFirst;
        for (size_t i = 0; i < triangles.count(); ++i)
            forCells(i, [&](size_t cell) { mInCell[next[cell]++] = uint32_t(i); });
    }
}

std::optional<float> NavGround::HeightAt(float x, float z, float y, float reach) const {
    if (mFirst.empty()) return std::nullopt;
    size_t cell = CellOf(z, mZ, mRows) * mColumns + CellOf(x, mX, mColumns);
    std::optional<float> best;
    for (uint32_t i = mFirst[cell]; i < mFirst[cell + 1]; ++i) {
        const Vector3 &a = mTriangles->Corner(mInCell[i], 0), &b = mTriangles->Corner(mInCell[i], 1),
                      &c = mTriangles->Corner(mInCell[i], 2);
        // Each share is the part of the triangle's area on the other side of the place. Seen from above all are
        // positive.
        auto share = [&](const Vector3& from, const Vector3& to) {
            return (to.z - from.z) * (x - from.x) - (to.x - from.x) * (z - from.z);
        };
        float area = (b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z), edge = -1e-4f * area;
        float u = share(b, c), v = share(c, a), w = share(a, b);
        if (area <= 0 || u < edge || v < edge || w < edge) continue;
        float height = (u * a.y + v * b.y + w * c.y) / area;
        auto isNear = [&](float at) { return std::abs(at - y) <= reach; };
        bool isBetter = !best || (isNear(height) ? !isNear(*best) || height > *best
                                                 : !isNear(*best) && std::abs(height - y) < std::abs(*best - y));
        if (isBetter) best = height;
    }
    return best;
}

}
