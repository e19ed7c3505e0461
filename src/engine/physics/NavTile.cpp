#include "engine/physics/NavTile.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace Orvane {

namespace {
    void Must(bool isDone) {
        if (!isDone) throw std::runtime_error("there is no memory for a part of the navigation mesh");
    }

    // The triangles that reach into the field, one after the other.
    std::vector<Vector3> Near(const NavTriangles& all, const rcHeightfield& field) {
        std::vector<Vector3> near;
        for (size_t i = 0; i < all.count(); ++i) {
            Vector3 a = all.Corner(i, 0), b = all.Corner(i, 1), c = all.Corner(i, 2);
            Vector3 min = glm::min(a, glm::min(b, c)), max = glm::max(a, glm::max(b, c));
            if (max.x < field.bmin[0] || max.z < field.bmin[2] || min.x > field.bmax[0] || min.z > field.bmax[2])
                continue;
            near.insert(near.end(), {a, b, c});
        }
        return near;
    }

    void Rasterize(rcContext& context, rcHeightfield& field, const std::vector<Vector3>& corners, float slope) {
        std::vector<uint8_t> areas(corners.size() / 3);
        float steepest = std::cos(slope / DEGREES);
        for (size_t i = 0; i < areas.size(); ++i) {
            Vector3 up =
                Normalized(glm::cross(corners[i * 3 + 1] - corners[i * 3], corners[i * 3 + 2] - corners[i * 3]));
            areas[i] = up.y > steepest ? RC_WALKABLE_AREA : RC_NULL_AREA;
        }
        if (!areas.empty()) Must(rcRasterizeTriangles(&context, &corners[0].x, areas.data(), int(areas.size()), field));
    }

    // Removes the ground inside of closed shapes. A place is inside when the nearest face above it is one that looks
    // upwards.
    void CloseSolids(rcCompactHeightfield& field, const std::vector<Vector3>& corners) {
        struct Face {
            float y;
            bool isUp;
        };
        std::vector<std::vector<Face>> columns(size_t(field.width * field.height));
        auto cellOf = [&](float at, float from, int count) {
            return int(std::clamp((at - from) / field.cs - 0.5f, -1.0f, float(count)));
        };
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const Vector3 &a = corners[i], &b = corners[i + 1], &c = corners[i + 2];
            float area = (b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z);    // above 0 when seen from above
            if (area == 0) continue;
            Vector3 min = glm::min(a, glm::min(b, c)), max = glm::max(a, glm::max(b, c));
            for (int row = std::max(cellOf(min.z, field.bmin[2], field.height), 0);
                 row <= std::min(cellOf(max.z, field.bmin[2], field.height) + 1, field.height - 1); ++row)
                for (int column = std::max(cellOf(min.x, field.bmin[0], field.width), 0);
                     column <= std::min(cellOf(max.x, field.bmin[0], field.width) + 1, field.width - 1); ++column) {
                    float x = field.bmin[0] + (float(column) + 0.5f) * field.cs;
                    float z = field.bmin[2] + (float(row) + 0.5f) * field.cs;
                    auto share = [&](const Vector3& from, const Vector3& to) {
                        return ((to.z - from.z) * (x - from.x) - (to.x - from.x) * (z - from.z)) / area;
                    };
                    float u = share(b, c), v = share(c, a), w = share(a, b);
                    if (u >= 0 && v >= 0 && w >= 0)
                        columns[size_t(row * field.width + column)].push_back({u * a.y + v * b.y + w * c.y, area > 0});
                }
        }
        for (size_t cell = 0; cell < columns.size(); ++cell)
            for (unsigned i = field.cells[cell].index; i < field.cells[cell].index + field.cells[cell].count; ++i) {
                float floor = field.bmin[1] + (float(field.spans[i].y) + 1) * field.ch;
                const Face* above = nullptr;
                for (auto& face : columns[cell])
                    if (face.y > floor && (!above || face.y < above->y)) above = &face;
                if (above && above->isUp) field.areas[i] = RC_NULL_AREA;
            }
    }
}

void NavScenery::Measure() {
    auto isIn = [](float value, float min, float max) { return value >= min && value <= max; };
    auto& s = settings;
    bool isGood = isIn(s.radius, 0, 100) && isIn(s.height, 0.1f, 100) && isIn(s.climb, 0, 100) &&
                  isIn(s.slope, 0, 90) && isIn(s.cellSize, 0.01f, 100) && isIn(s.cellHeight, 0.01f, 100) &&
                  isIn(float(s.tileCells), 8, 1024) && s.height / s.cellHeight < 250 && s.radius / s.cellSize < 100;
    if (!isGood) throw std::runtime_error("its settings can't be right");
    for (auto* triangles : {&ground, &solids}) {
        for (auto& vertex : triangles->vertices)
            for (int i = 0; i < 3; ++i)
                if (!isIn(vertex[i], -1e6f, 1e6f)) throw std::runtime_error("a vertex is too far away");
        for (uint32_t index : triangles->indices)
            if (index >= triangles->vertices.size()) throw std::runtime_error("a triangle beyond the vertices");
        if (triangles->indices.size() % 3) throw std::runtime_error("a triangle lacks a corner");
    }
    if (ground.indices.empty()) throw std::runtime_error("there is no ground");
    bounds = {ground.Corner(0, 0), {}};
    for (uint32_t index : ground.indices) bounds.Encapsulate(ground.vertices[index]);
    bounds.Encapsulate(bounds.max() + UP * (2 * s.height));
    Vector3 size = bounds.size();
    if (size.y / s.cellHeight > RC_SPAN_MAX_HEIGHT) throw std::runtime_error("the ground is too high");
    if ((size.x / s.tileSize() + 1) * (size.z / s.tileSize() + 1) > 10000)
        throw std::runtime_error("the ground is too large");
    columns = int32_t(size.x / s.tileSize()) + 1, rows = int32_t(size.z / s.tileSize()) + 1;
}

NavTile NavTile::Build(const NavScenery& scenery, int32_t column, int32_t row, std::span<const NavHole> holes) {
    const NavSettings& s = scenery.settings;
    int radius = int(std::ceil(s.radius / s.cellSize)), border = radius + 3, cells = s.tileCells + 2 * border;
    int height = int(std::ceil(s.height / s.cellHeight)), climb = int(s.climb / s.cellHeight);
    float pad = float(border) * s.cellSize;
    Vector3 min = scenery.bounds.min() + Vector3(float(column), 0, float(row)) * s.tileSize() - Vector3(pad, 0, pad);
    Vector3 max = min + Vector3(float(cells) * s.cellSize, scenery.bounds.size().y, float(cells) * s.cellSize);

    rcContext context(false);
    rcCompactHeightfield open;
    {
        rcHeightfield field;
        Must(rcCreateHeightfield(&context, field, cells, cells, &min.x, &max.x, s.cellSize, s.cellHeight));
        auto solids = Near(scenery.solids, field);
        Rasterize(context, field, Near(scenery.ground, field), s.slope);
        Rasterize(context, field, solids, 0);
        rcFilterLowHangingWalkableObstacles(&context, climb, field);
        rcFilterLedgeSpans(&context, height, climb, field);
        rcFilterWalkableLowHeightSpans(&context, height, field);
        Must(rcBuildCompactHeightfield(&context, height, climb, field, open));
        CloseSolids(open, solids);
    }
    for (auto& hole : holes)
        rcMarkConvexPolyArea(&context, &hole.outline[0].x, int(hole.outline.size()), hole.bottom, hole.top,
                             RC_NULL_AREA, open);

    rcContourSet contours;
    rcPolyMesh mesh;
    std::unique_ptr<rcPolyMeshDetail, decltype(&rcFreePolyMeshDetail)> detail(rcAllocPolyMeshDetail(),
                                                                              rcFreePolyMeshDetail);
    Must(rcErodeWalkableArea(&context, radius, open) && rcBuildDistanceField(&context, open) &&
         rcBuildRegions(&context, open, border, 64, 400) &&
         rcBuildContours(&context, open, 1.3f, int(12 / s.cellSize), contours) &&
         rcBuildPolyMesh(&context, contours, CORNERS, mesh) &&
         rcBuildPolyMeshDetail(&context, mesh, open, 6 * s.cellSize, s.cellHeight, *detail));

    NavTile tile;
    tile.column = column, tile.row = row;
    tile.vertices.assign(mesh.verts, mesh.verts + mesh.nverts * 3);
    tile.polygons.assign(mesh.polys, mesh.polys + mesh.npolys * 2 * CORNERS);
    tile.details.assign(detail->meshes, detail->meshes + detail->nmeshes * 4);
    for (int i = 0; i < detail->nverts; ++i)
        tile.detailVertices.emplace_back(detail->verts[i * 3], detail->verts[i * 3 + 1], detail->verts[i * 3 + 2]);
    for (int i = 0; i < detail->ntris; ++i)
        tile.detailTriangles.push_back(
            {detail->tris[i * 4], detail->tris[i * 4 + 1], detail->tris[i * 4 + 2], detail->tris[i * 4 + 3]});
    return tile;
}

// Detour trusts all of these numbers.
void NavTile::Check() const {
    size_t vertexCount = vertices.size() / 3, count = details.size() / 4;
    bool isGood = vertices.size() % 3 == 0 && details.size() % 4 == 0 && polygons.size() == count * 2 * CORNERS;
    for (size_t i = 0; i < count && isGood; ++i) {
        const uint16_t *corners = &polygons[i * 2 * CORNERS], *neighbours = corners + CORNERS;
        size_t size = 0;
        while (size < CORNERS && corners[size] != RC_MESH_NULL_IDX) ++size;
        isGood = size >= 3;
        for (size_t k = 0; k < size; ++k)
            isGood &= corners[k] < vertexCount && (neighbours[k] & 0x8000 || neighbours[k] < count);
        uint64_t first = details[i * 4], points = details[i * 4 + 1], triangle = details[i * 4 + 2],
                 triangles = details[i * 4 + 3];
        isGood = isGood && points >= size && points < 256 && first + points <= detailVertices.size() &&
                 triangles < 256 && triangle + triangles <= detailTriangles.size();
        bool hasEdge = false;    // of the polygon; the last number of a triangle has two bits for each of its sides
        for (size_t k = 0; k < triangles && isGood; ++k) {
            auto& corners = detailTriangles[triangle + k];
            for (size_t corner = 0; corner < 3; ++corner) isGood &= corners[corner] < points;
            hasEdge |= (corners[3] & (DT_DETAIL_EDGE_BOUNDARY * 0b010101)) != 0;
        }
        isGood &= hasEdge;
    }
    for (auto& vertex : detailVertices) isGood &= SqrLength(vertex) < 1e14f;
    if (!isGood) throw std::runtime_error("a part of it is damaged");
}

Bytes NavTile::ToDetour(const NavScenery& scenery) const {
    if (polygons.empty()) return {};
    Check();
    const NavSettings& s = scenery.settings;
    size_t count = details.size() / 4;
    std::vector<uint16_t> flags(count, 1);
    std::vector<uint8_t> areas(count, 0);
    dtNavMeshCreateParams from{};
    from.verts = vertices.data();
    from.vertCount = int(vertices.size() / 3);
    from.polys = polygons.data();
    from.polyFlags = flags.data();
    from.polyAreas = areas.data();
    from.polyCount = int(count);
    from.nvp = CORNERS;
    from.detailMeshes = details.data();
    from.detailVerts = detailVertices.empty() ? nullptr : &detailVertices[0].x;
    from.detailVertsCount = int(detailVertices.size());
    from.detailTris = detailTriangles.empty() ? nullptr : detailTriangles[0].data();
    from.detailTriCount = int(detailTriangles.size());
    from.tileX = column;
    from.tileY = row;
    Vector3 min = scenery.bounds.min() + Vector3(float(column), 0, float(row)) * s.tileSize();
    Vector3 max = min + Vector3(s.tileSize(), scenery.bounds.size().y, s.tileSize());
    std::copy_n(&min.x, 3, from.bmin);
    std::copy_n(&max.x, 3, from.bmax);
    from.walkableHeight = s.height;
    from.walkableRadius = s.radius;
    from.walkableClimb = s.climb;
    from.cs = s.cellSize;
    from.ch = s.cellHeight;
    from.buildBvTree = true;
    unsigned char* made = nullptr;
    int size = 0;
    if (!dtCreateNavMeshData(&from, &made, &size)) throw std::runtime_error("a part of it is damaged");
    Bytes bytes(made, made + size);
    dtFree(made);
    return bytes;
}

}
