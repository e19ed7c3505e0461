#include "engine/physics/NavSurface.h"

#include <recastnavigation/DetourAlloc.h>
#include <recastnavigation/DetourCommon.h>

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "engine/system/Background.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    // Keeps the nearest place on the polygons that Detour finds. It lies on the ground itself, which may be lower or
    // higher than they are. One below or above the point within a step's height counts as being there.
    struct Nearest : dtPolyQuery {
        const NavSurface& surface;
        const Vector3 point;
        NavPlace place;
        float distance = INFINITY;    // squared

        Nearest(const NavSurface& surface, const Vector3& point) : surface(surface), point(point) {}
        void process(const dtMeshTile* tile, dtPoly**, dtPolyRef* polygons, int count) override {
            for (int i = 0; i < count; ++i) {
                Vector3 on;
                if (dtStatusFailed(surface.query().closestPointOnPoly(polygons[i], &point.x, &on.x, nullptr))) continue;
                Vector3 way(point.x - on.x, 0, point.z - on.z);
                if (SqrLength(way) >= distance) continue;
                on = surface.OnGround(on);
                way.y = std::max(std::abs(point.y - on.y) - tile->header->walkableClimb, 0.0f);
                if (SqrLength(way) < distance) distance = SqrLength(way), place = {polygons[i], on};
            }
        }
    };

    // The polygon behind an edge at a place of it, from 0 to 1; 0 where the mesh ends.
    dtPolyRef Behind(const dtMeshTile& tile, const dtPoly& polygon, int edge, float place) {
        for (auto i = polygon.firstLink; i != DT_NULL_LINK; i = tile.links[i].next) {
            const dtLink& link = tile.links[i];
            const bool isInTile = link.side == 0xFF;    // else it may be behind a part of the edge only, in 255ths
            if (link.edge == edge && (isInTile || (place * 255 >= link.bmin && place * 255 <= link.bmax)))
                return link.ref;
        }
        return 0;
    }
}

std::vector<std::unique_ptr<NavSurface>>& NavSurface::sAll = *new std::vector<std::unique_ptr<NavSurface>>;

NavSurface::NavSurface(std::shared_ptr<const NavContent> content) : mContent(std::move(content)) {
    const NavScenery& scenery = mContent->scenery;
    mTiles.resize(size_t(scenery.columns * scenery.rows));
    Vector3 min = scenery.bounds.min();
    dtNavMeshParams params{};
    std::copy_n(&min.x, 3, params.orig);
    params.tileWidth = params.tileHeight = settings().tileSize();
    params.maxTiles = int(std::bit_ceil(mTiles.size()));
    params.maxPolys = std::min(1 << 15, (1 << 22) / params.maxTiles);    // all of a polygon's number has 22 bits
    if (dtStatusFailed(mMesh->init(&params))) throw std::runtime_error("there is no memory for a navigation mesh");
    int polygons = 0;
    for (auto& tile : mContent->tiles) {
        auto* header = reinterpret_cast<const dtMeshHeader*>(tile.data());
        polygons += header->polyCount;
        Replace(header->x, header->y, tile);
    }
    if (dtStatusFailed(mQuery->init(mMesh.get(), std::clamp(polygons * 2, 256, 65535))))
        throw std::runtime_error("there is no memory for a navigation mesh");
}

NavSurface* NavSurface::Add(std::shared_ptr<const NavContent> content) {
    sAll.push_back(std::make_unique<NavSurface>(std::move(content)));
    ++sVersion;
    return sAll.back().get();
}

void NavSurface::Remove(int number) {
    if (std::erase_if(sAll, [&](auto& surface) { return surface->mNumber == number; })) ++sVersion;
}

dtQueryFilter NavSurface::FilterOf(uint32_t areas) {
    dtQueryFilter filter;
    filter.setIncludeFlags(uint16_t(areas));
    return filter;
}

NavPlace NavSurface::Find(const Vector3& point, const Vector3& reach, const dtQueryFilter& filter) const {
    constexpr float FARTHEST = 1e9f;    // squares of distances have to be finite
    if (!(std::abs(point.x) + std::abs(point.y) + std::abs(point.z) < FARTHEST)) return {};
    // Detour looks at every tile in the box, also where there is no mesh.
    const Bounds& bounds = mContent->scenery.bounds;
    Vector3 low = glm::max(point - reach, bounds.min() - Vector3(1));
    Vector3 high = glm::min(point + reach, bounds.max() + Vector3(1));
    if (!(low.x <= high.x && low.y <= high.y && low.z <= high.z)) return {};
    Vector3 center = (low + high) * 0.5f, half = (high - low) * 0.5f;
    Nearest nearest(*this, point);
    mQuery->queryPolygons(&center.x, &half.x, &filter, &nearest);
    return nearest.place;
}

NavPlace NavSurface::Find(const Vector3& point, const dtQueryFilter& filter) const {
    return Find(point, {1, 2 * settings().height, 1}, filter);
}

Vector3 NavSurface::OnGround(const Vector3& point) const {
    float reach = settings().height / 2;
    return {point.x, mContent->heights.HeightAt(point.x, point.z, point.y, reach).value_or(point.y), point.z};
}

int NavSurface::GoStraight(const NavPlace& from, const NavPlace& to, const dtQueryFilter& filter,
                           std::span<dtPolyRef> way) const {
    const dtMeshTile* tile = nullptr;
    const dtPoly* polygon = nullptr;
    dtPolyRef next = from.polygon;
    for (size_t count = 0; count < way.size();) {
        if (dtStatusFailed(mMesh->getTileAndPolyByRef(next, &tile, &polygon))) return 0;
        if (!(polygon->flags & filter.getIncludeFlags())) return 0;
        way[count++] = next;
        if (next == to.polygon) return int(count);

        Vector3 corners[DT_VERTS_PER_POLYGON];
        int size = polygon->vertCount, entered = 0, left = 0;
        for (int i = 0; i < size; ++i) dtVcopy(&corners[i].x, tile->verts + polygon->verts[i] * 3);
        float begin = 0, end = 0;    // shares of the way
        if (!dtIntersectSegmentPoly2D(&from.point.x, &to.point.x, &corners->x, size, begin, end, entered, left))
            return 0;
        if (left < 0) return 0;    // it ends here, but above or below the place
        Vector3 edge = corners[(left + 1) % size] - corners[left], crossing = Lerp(from.point, to.point, end);
        edge.y = 0;
        const float place = std::clamp(glm::dot(crossing - corners[left], edge) / SqrLength(edge), 0.0f, 1.0f);
        next = Behind(*tile, *polygon, left, place);
    }
    return 0;
}

std::span<const dtPolyRef> NavSurface::FindWay(const NavPlace& from, NavPlace& to, const dtQueryFilter& filter) const {
    static dtPolyRef way[4096];
    // Straight on, if nothing is in the way: findPath compares ways by the middles of edges, and between large polygons it
    // may take the longer side of a tree that a straight way passes.
    int count = GoStraight(from, to, filter, way);
    if (count > 0) return {way, size_t(count)};
    mQuery->findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &filter, way, &count, std::size(way));
    if (count > 0 && way[count - 1] != to.polygon) {
        Vector3 end;
        mQuery->closestPointOnPoly(way[count - 1], &to.point.x, &end.x, nullptr);
        to = {way[count - 1], OnGround(end)};
    }
    return {way, size_t(count)};
}

void NavSurface::Replace(int32_t column, int32_t row, const Bytes& data) {
    ++mTileVersion, ++sVersion;
    mMesh->removeTile(mMesh->getTileRefAt(column, row, 0), nullptr, nullptr);
    if (data.empty()) return;
    auto* copy = static_cast<unsigned char*>(dtAlloc(data.size(), DT_ALLOC_PERM));    // the mesh writes into it
    if (copy) std::copy(data.begin(), data.end(), copy);
    if (copy && dtStatusSucceed(mMesh->addTile(copy, int(data.size()), DT_TILE_FREE_DATA, 0, nullptr))) return;
    dtFree(copy);
    Log::Error("A tile of a navigation mesh can't be added.");
}

std::vector<NavHole> NavSurface::HolesIn(int32_t column, int32_t row) const {
    float size = settings().tileSize(), pad = settings().radius + 4 * settings().cellSize;
    Vector3 min = mContent->scenery.bounds.min() + Vector3(float(column), 0, float(row)) * size;
    std::vector<NavHole> holes;
    for (auto& hole : mHoles) {
        Bounds bounds{hole.outline[0], {}};
        for (auto& corner : hole.outline) bounds.Encapsulate(corner);
        if (bounds.max().x > min.x - pad && bounds.max().z > min.z - pad && bounds.min().x < min.x + size + pad &&
            bounds.min().z < min.z + size + pad)
            holes.push_back(hole);
    }
    return holes;
}

void NavSurface::Carve(const std::vector<NavHole>& holes) {
    mHoles = holes;
    for (int32_t row = 0; row < mContent->scenery.rows; ++row)
        for (int32_t column = 0; column < mContent->scenery.columns; ++column) {
            Tile& tile = TileAt(column, row);
            if (!tile.isBuilding && HolesIn(column, row) != tile.holes) Rebuild(column, row);
        }
}

Task<> NavSurface::Rebuild(int32_t column, int32_t row) {
    TileAt(column, row).isBuilding = true;
    for (auto holes = HolesIn(column, row); holes != TileAt(column, row).holes; holes = HolesIn(column, row)) {
        TileAt(column, row).holes = holes;
        auto build = [content = mContent, column, row, holes] {
            return NavTile::Build(content->scenery, column, row, holes).ToDetour(content->scenery);
        };
        try {
            Bytes data = co_await Background(build);
            Replace(column, row, data);
        } catch (const std::exception& error) {
            Log::Error(std::string("A tile of a navigation mesh can't be built: ") + error.what());
        }
    }
    TileAt(column, row).isBuilding = false;
}

}
