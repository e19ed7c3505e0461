#pragma once
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

#include <memory>
#include <vector>

#include "base/Task.h"
#include "engine/physics/NavMesh.h"

namespace Orvane {

// A point on a surface. False when there is none.
struct NavPlace {
    dtPolyRef polygon = 0;
    Vector3 point;
    explicit operator bool() const { return polygon != 0; }
};

// One mesh that was added, as Detour sees it.
class NavSurface : public Living {
public:
    explicit NavSurface(std::shared_ptr<const NavContent> content);

    static const std::vector<std::unique_ptr<NavSurface>>& all() { return sAll; }
    static uint32_t version() { return sVersion; }    // another number after a surface is added, removed or changed
    static NavSurface* Add(std::shared_ptr<const NavContent> content);
    static void Remove(int number);

    int number() const { return mNumber; }
    const NavSettings& settings() const { return mContent->scenery.settings; }
    dtNavMeshQuery& query() const { return *mQuery; }
    static dtQueryFilter FilterOf(uint32_t areas);

    // The nearest place that is at most `reach` away along each axis.
    NavPlace Find(const Vector3& point, const Vector3& reach, const dtQueryFilter& filter) const;
    // The same within the distance at which a point counts as on the mesh.
    NavPlace Find(const Vector3& point, const dtQueryFilter& filter) const;
    Vector3 OnGround(const Vector3& point) const;    // the same place at the height of the ground

    // The polygons of the way between two places. `to` becomes the place where they end, if the way leads no farther.
    // They are valid until the next call.
    std::span<const dtPolyRef> FindWay(const NavPlace& from, NavPlace& to, const dtQueryFilter& filter) const;

    // Cuts these holes instead of those before. Tiles whose holes have changed are built anew in the background.
    void Carve(const std::vector<NavHole>& holes);
    uint32_t tileVersion() const { return mTileVersion; }    // another number after a tile is replaced

private:
    struct Tile {
        std::vector<NavHole> holes;    // the holes that it has, or will have when it is built
        bool isBuilding = false;
    };
    Tile& TileAt(int32_t column, int32_t row) { return mTiles[size_t(row * mContent->scenery.columns + column)]; }
    Task<> Rebuild(int32_t column, int32_t row);
    void Replace(int32_t column, int32_t row, const Bytes& data);
    // Writes the polygons of the straight way and returns their count; 0 if something is in the way. Detour's raycast does
    // the same, but never ends on some damaged meshes.
    int GoStraight(const NavPlace& from, const NavPlace& to, const dtQueryFilter& filter,
                   std::span<dtPolyRef> way) const;
    std::vector<NavHole> HolesIn(int32_t column, int32_t row) const;

    static std::vector<std::unique_ptr<NavSurface>>& sAll;
    static inline uint32_t sVersion = 0;
    static inline int sNumbers = 0;

    int mNumber = ++sNumbers;
    std::shared_ptr<const NavContent> mContent;
    std::unique_ptr<dtNavMesh, decltype(&dtFreeNavMesh)> mMesh{dtAllocNavMesh(), dtFreeNavMesh};
    std::unique_ptr<dtNavMeshQuery, decltype(&dtFreeNavMeshQuery)> mQuery{dtAllocNavMeshQuery(), dtFreeNavMeshQuery};
    std::vector<NavHole> mHoles;
    std::vector<Tile> mTiles;
    uint32_t mTileVersion = 0;
};

}
