#include "engine/physics/NavAgent.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/physics/NavSurface.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    const dtQueryFilter anywhere;

    bool IsSamePlace(const Vector3& a, const Vector3& b) {    // seen from above
        return std::abs(a.x - b.x) < 1e-5f && std::abs(a.z - b.z) < 1e-5f;
    }
}

// Its state on the mesh. Positions are those on the ground, without the base offset.
struct NavAgent::Walk {
    enum { STANDS, SEEKS, WALKS } state = STANDS;
    Ref<NavSurface> surface;
    NavPlace here;
    NavPlace destination;            // none before the first
    std::vector<dtPolyRef> way;      // the polygons from where it began to the destination
    std::vector<Vector3> corners;    // those of the way that are still ahead, the next one last
    float speed = 0;
    bool hasMoved = false;    // the object has still to follow
    Vector3 followed;         // where the object stood when it last did; elsewhere: somebody has put it there

    uint32_t tiles = 0;                        // the surface's version that it knows
    uint32_t soughtAmong = 0, soughtAt = 0;    // the versions of surfaces and transform when it found no mesh

    bool Find(const Transform& transform, float baseOffset) {
        if (surface) Refresh();
        if (surface) return true;
        if (soughtAmong == NavSurface::version() && soughtAt == transform.version()) return false;
        soughtAmong = NavSurface::version(), soughtAt = transform.version();
        state = STANDS;
        destination = {};
        for (auto& candidate : NavSurface::all())
            if (auto place = candidate->Find(transform.position() - UP * baseOffset, anywhere)) {
                surface = candidate.get();
                tiles = surface->tileVersion();
                followed = transform.position();
                Put(place);
                return true;
            }
        return false;
    }

    void Put(const NavPlace& place) {
        here = place;
        hasMoved = true;
    }

    // Tiles were replaced: what it knows of them may be gone.
    void Refresh() {
        if (tiles == surface->tileVersion()) return;
        tiles = surface->tileVersion();
        auto isValid = [&](dtPolyRef polygon) { return surface->query().isValidPolyRef(polygon, &anywhere); };
        bool isWayValid = state == STANDS || (isValid(destination.polygon) && std::ranges::all_of(way, isValid));
        if (isValid(here.polygon) && isWayValid) return;
        auto findNear = [&](const Vector3& point) {    // a farther one if an obstacle stands there now
            auto place = surface->Find(point, anywhere);
            return place ? place : surface->Find(point, Vector3(10), anywhere);
        };
        auto place = findNear(here.point);
        if (!place) return void(surface = nullptr);
        if (IsSamePlace(place.point, here.point)) here.polygon = place.polygon;
        else Put(place);
        if (state == STANDS) return;
        destination = findNear(destination.point);
        state = destination ? SEEKS : STANDS;
    }

    void Seek() {
        auto found = surface->FindWay(here, destination, anywhere);
        way.assign(found.begin(), found.end());
        state = way.empty() ? STANDS : WALKS;
        if (way.empty()) return void(destination = here);
        int count = 0;
        corners.resize(way.size() + 1);    // both ends, and at most one where two polygons meet
        surface->query().findStraightPath(&here.point.x, &destination.point.x, way.data(), int(way.size()),
                                          &corners[0].x, nullptr, nullptr, &count, int(corners.size()));
        corners.resize(size_t(count));
        std::reverse(corners.begin(), corners.end());
    }

    Vector3 Advance(float distance) {    // gives back the direction
        Vector3 begin = here.point, place = begin;
        while (distance > 0 && !corners.empty()) {
            Vector3 corner = corners.back();
            float toCorner = glm::length(Vector2(corner.x - place.x, corner.z - place.z));
            bool isThere = toCorner <= distance;
            place = surface->OnGround(isThere ? corner : Lerp(place, corner, distance / toCorner));
            if (isThere) corners.pop_back();
            distance -= toCorner;
        }
        if (corners.empty()) state = STANDS, Put(destination);
        else if (auto found = surface->Find(place, anywhere)) Put({found.polygon, place});
        else Put({here.polygon, place});
        return here.point - begin;
    }

    // Along the surface, until its edge or the place is reached.
    void LeadTo(const Vector3& place) {
        if (IsSamePlace(place, here.point)) return;
        auto [polygon, position] = here;
        for (int piece = 0; piece < 32; ++piece) {
            Vector3 end;
            dtPolyRef passed[64];
            int count = 0;
            surface->query().moveAlongSurface(polygon, &position.x, &place.x, &anywhere, &end.x, passed, &count,
                                              std::size(passed));
            if (count == 0 || IsSamePlace(end, position)) break;
            polygon = passed[count - 1];
            float height = end.y;
            surface->query().getPolyHeight(polygon, &end.x, &height);
            position = surface->OnGround({end.x, height, end.z});
            if (IsSamePlace(position, place)) break;
        }
        Put({polygon, position});
        if (state != STANDS) state = SEEKS;
    }
};

void NavAgent::OnActiveChanged() {
    Stepped::OnActiveChanged();
    mWalk = isActive() ? std::make_shared<Walk>() : nullptr;
}

bool NavAgent::isOnMesh() const { return mWalk && mWalk->Find(transform(), baseOffset); }

bool NavAgent::SetDestination(const Vector3& point) {
    if (!isOnMesh()) return false;
    auto place = mWalk->surface->Find(point - UP * baseOffset, anywhere);
    if (!place) return ResetPath(), false;
    bool isAhead = mWalk->hasMoved && transform().position() == mWalk->followed;    // it was led on in this frame
    if (updatePosition && !isAhead)
        if (auto from = mWalk->surface->Find(transform().position() - UP * baseOffset, anywhere)) mWalk->Put(from);
    mWalk->destination = place;
    mWalk->state = Walk::SEEKS;
    return true;
}

Vector3 NavAgent::destination() const {
    if (!isOnMesh() || !mWalk->destination) return nextPosition();
    return mWalk->destination.point + UP * baseOffset;
}

bool NavAgent::pathPending() const { return mWalk && mWalk->state == Walk::SEEKS; }

void NavAgent::ResetPath() {
    if (!isOnMesh()) return;
    mWalk->destination = {};
    mWalk->state = Walk::STANDS;
    mWalk->speed = 0;
}

Vector3 NavAgent::nextPosition() const {
    return isOnMesh() ? mWalk->here.point + UP * baseOffset : transform().position();
}

void NavAgent::set_nextPosition(const Vector3& position) {
    if (isOnMesh()) mWalk->LeadTo(position - UP * baseOffset);
}

void NavAgent::Step() {
    if (!isOnMesh()) return;
    float seconds = Time::delta();
    if (mWalk->state == Walk::SEEKS) mWalk->Seek();
    if (mWalk->state == Walk::WALKS) {
        mWalk->speed = std::min(speed, mWalk->speed + acceleration * seconds);
        Vector3 way = mWalk->Advance(mWalk->speed * seconds);
        if (updateRotation) Turn(way, seconds);
    } else mWalk->speed = 0;
    if (mWalk->hasMoved && updatePosition) {
        transform().set_position(nextPosition());
        mWalk->followed = transform().position();
    }
    mWalk->hasMoved = false;
}

void NavAgent::Turn(const Vector3& way, float seconds) {
    Vector3 ahead = Normalized({way.x, 0, way.z});
    if (ahead == Vector3() || glm::dot(transform().forward(), ahead) > 0.999999f) return;
    Quaternion now = transform().rotation(), wanted = LookRotation(ahead);
    float angle = AngleBetween(now, wanted);
    transform().set_rotation(glm::slerp(now, wanted, angle > 0 ? std::min(angularSpeed * seconds / angle, 1.0f) : 1));
}

}
