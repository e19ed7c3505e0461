#include "engine/physics/NavAgent.h"

#include <recastnavigation/DetourPathCorridor.h>

#include <algorithm>
#include <climits>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavSurface.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr int LONGEST = 512;    // polygons that an agent keeps of its way; it asks again at their end
    std::vector<NavAgent*>& agents = *new std::vector<NavAgent*>;
    const dtQueryFilter anywhere;

    Vector3 ToVector(const float* v) { return {v[0], v[1], v[2]}; }
    bool IsSamePlace(const Vector3& a, const Vector3& b) {    // seen from above
        return std::abs(a.x - b.x) < 1e-5f && std::abs(a.z - b.z) < 1e-5f;
    }
}

// Its state on the mesh. Positions are those on the ground, without the base offset.
struct NavAgent::Walk {
    enum { STANDS, SEEKS, WALKS } state = STANDS;
    Ref<NavSurface> surface;
    dtPathCorridor corridor;    // the polygons from where it stands to its destination
    Vector3 position;
    NavPlace destination;    // none before the first
    float speed = 0;
    bool hasMoved = false;    // the object has still to follow

    uint32_t tiles = 0;                        // the surface's version that it knows
    uint32_t soughtAmong = 0, soughtAt = 0;    // the versions of surfaces and transform when it found no mesh

    Walk() { corridor.init(LONGEST); }

    bool Find(const Transform& transform, float baseOffset) {
        if (surface) return true;
        if (soughtAmong == NavSurface::version() && soughtAt == transform.version()) return false;
        soughtAmong = NavSurface::version(), soughtAt = transform.version();
        state = STANDS;
        destination = {};
        for (auto& candidate : NavSurface::all())
            if (auto place = candidate->Find(transform.position() - UP * baseOffset, anywhere)) {
                surface = candidate.get();
                tiles = surface->tileVersion();
                Put(place);
                return true;
            }
        return false;
    }

    void Put(const NavPlace& place) {
        corridor.reset(place.polygon, &place.point.x);
        position = place.point;
        hasMoved = true;
    }

    // Tiles were replaced: what it knows of them may be gone.
    void Refresh() {
        if (tiles == surface->tileVersion()) return;
        tiles = surface->tileVersion();
        if (corridor.isValid(INT_MAX, &surface->query(), &anywhere)) return;
        auto findNear = [&](const Vector3& point) {    // a farther one if an obstacle stands there now
            auto place = surface->Find(point, anywhere);
            return place ? place : surface->Find(point, Vector3(10), anywhere);
        };
        auto place = findNear(position);
        if (!place) return void(surface = nullptr);
        if (IsSamePlace(place.point, position)) corridor.reset(place.polygon, &position.x);
        else Put(place);
        if (state == STANDS) return;
        destination = findNear(destination.point);
        state = destination ? SEEKS : STANDS;
    }

    void Seek() {
        auto way = surface->FindWay({corridor.getFirstPoly(), position}, destination, anywhere);
        state = way.empty() ? STANDS : WALKS;
        if (way.empty()) return void(destination = {corridor.getFirstPoly(), position});
        Vector3 end = destination.point;
        if (way.size() > LONGEST) {
            way = way.first(LONGEST);
            surface->query().closestPointOnPoly(way.back(), &destination.point.x, &end.x, nullptr);
        }
        corridor.setCorridor(&end.x, way.data(), int(way.size()));
    }

    Vector3 Advance(float way) {    // gives back the direction
        Vector3 begin = position;
        for (int corner = 0; corner < 8 && way > 0; ++corner) {
            Vector3 next[2];
            unsigned char flags[2];
            dtPolyRef polygons[2];
            int count = corridor.findCorners(&next[0].x, flags, polygons, 2, &surface->query(), &anywhere);
            bool isLast = count == 0 || (flags[0] & DT_STRAIGHTPATH_END);
            Vector3 end = ToVector(corridor.getTarget()), to = isLast ? end : next[0];
            float distance = glm::length(Vector2(to.x - position.x, to.z - position.z));
            if (isLast && distance <= way) {
                bool isThere = corridor.getLastPoly() == destination.polygon;
                Put(isThere ? destination : NavPlace{corridor.getLastPoly(), surface->OnGround(end)});
                state = isThere ? STANDS : SEEKS;
                break;
            }
            Vector3 step = Lerp(position, to, distance > way ? way / distance : 1);
            corridor.movePosition(&step.x, &surface->query(), &anywhere);
            way -= distance;
            position = surface->OnGround(ToVector(corridor.getPos()));
            hasMoved = true;
        }
        return position - begin;
    }

    // Along the surface, until its edge or the place is reached.
    void LeadTo(const Vector3& place) {
        if (IsSamePlace(place, position)) return;
        dtPolyRef polygon = corridor.getFirstPoly();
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

NavAgent::NavAgent(const NavAgent& other)
    : Component(other),
      speed(other.speed),
      angularSpeed(other.angularSpeed),
      acceleration(other.acceleration),
      radius(other.radius),
      height(other.height),
      baseOffset(other.baseOffset),
      updatePosition(other.updatePosition),
      updateRotation(other.updateRotation) {}

void NavAgent::OnActiveChanged() {
    static const bool isStepping = (Frame::Add(Frame::AGENTS, StepAll), true);
    (void)isStepping;
    if (isActive()) {
        mWalk = std::make_shared<Walk>();
        agents.push_back(this);
    } else {
        mWalk = nullptr;
        std::erase(agents, this);
    }
}

bool NavAgent::isOnMesh() const { return mWalk && mWalk->Find(transform(), baseOffset); }

bool NavAgent::SetDestination(const Vector3& point) {
    if (!isOnMesh()) return false;
    auto place = mWalk->surface->Find(point - UP * baseOffset, anywhere);
    if (!place) return ResetPath(), false;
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
    mWalk->corridor.reset(mWalk->corridor.getFirstPoly(), &mWalk->position.x);
    mWalk->destination = {};
    mWalk->state = Walk::STANDS;
    mWalk->speed = 0;
}

Vector3 NavAgent::nextPosition() const {
    return isOnMesh() ? mWalk->position + UP * baseOffset : transform().position();
}

void NavAgent::set_nextPosition(const Vector3& position) {
    if (isOnMesh()) mWalk->LeadTo(position - UP * baseOffset);
}

void NavAgent::StepAll() {
    for (size_t i = 0; i < agents.size(); ++i) agents[i]->Step(Time::delta());
}

void NavAgent::Step(float seconds) {
    if (!isOnMesh()) return;
    mWalk->Refresh();
    if (!mWalk->surface) return;
    if (mWalk->state == Walk::SEEKS) mWalk->Seek();
    if (mWalk->state == Walk::WALKS) {
        mWalk->speed = std::min(mWalk->speed + acceleration * seconds, speed);
        Vector3 way = mWalk->Advance(mWalk->speed * seconds);
        if (updateRotation) Turn(way, seconds);
    } else mWalk->speed = 0;
    if (mWalk->hasMoved && updatePosition) transform().set_position(nextPosition());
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
