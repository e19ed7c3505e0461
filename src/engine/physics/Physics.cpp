#include "engine/physics/Physics.h"

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

#include <algorithm>

#include "engine/physics/PhysicsWorld.h"

namespace Orvane {

namespace {
    // From the collider's own space to the world. Bullet scales the triangles of a mesh, but not their normals.
    Vector3 WorldNormal(const btCollisionObject& object, btVector3 normal) {
        if (object.getCollisionShape()->getShapeType() == SCALED_TRIANGLE_MESH_SHAPE_PROXYTYPE)
            normal = normal / object.getCollisionShape()->getLocalScaling();
        return Normalized(FromBullet(normal * object.getWorldTransform().getBasis().inverse()));
    }

    // Tells each collider whose box the ray meets. It is then asked with the piece of the ray in that box, so that a
    // long ray is as exact as a short one.
    struct RayWalk : btBroadphaseRayCallback {
        const Ray ray;
        const uint32_t layers;
        float distance;    // nothing farther counts
        std::vector<RaycastHit>* all;
        RaycastHit nearest;

        RayWalk(const Ray& ray, float distance, uint32_t layers, std::vector<RaycastHit>* all)
            : ray{ray.origin, Normalized(ray.direction)}, layers(layers), distance(std::min(distance, 1e9f)), all(all) {
            for (int i = 0; i < 3; ++i) {
                float part = this->ray.direction[i];
                m_rayDirectionInverse[i] = part == 0 ? 1e18f : 1 / part;
                m_signs[i] = m_rayDirectionInverse[i] < 0;
            }
            m_lambda_max = this->distance;
        }

        bool process(const btBroadphaseProxy* proxy) override {
            Collider& collider = PhysicsWorld::Of(proxy);
            if (!PhysicsWorld::IsOn(collider, layers)) return true;
            float from = 0, to = distance;
            for (int i = 0; i < 3; ++i) {
                float a = (proxy->m_aabbMin[i] - ray.origin[i]) * m_rayDirectionInverse[i];
                float b = (proxy->m_aabbMax[i] - ray.origin[i]) * m_rayDirectionInverse[i];
                from = std::max(from, std::min(a, b));
                to = std::min(to, std::max(a, b));
            }
            if (from > to) return true;
            from = std::max(from - 1, 0.0f);    // surfaces right at an end are missed
            to = std::min(to + 1, distance);

            struct Meeting : btCollisionWorld::RayResultCallback {
                btVector3 normal;
                btScalar addSingleResult(btCollisionWorld::LocalRayResult& met, bool) override {
                    if (met.m_hitFraction > m_closestHitFraction) return m_closestHitFraction;
                    normal = met.m_hitNormalLocal;
                    m_collisionObject = met.m_collisionObject;
                    return m_closestHitFraction = met.m_hitFraction;
                }
            } meeting;
            meeting.m_flags = btTriangleRaycastCallback::kF_FilterBackfaces;
            auto* object = static_cast<btCollisionObject*>(proxy->m_clientObject);
            // In its own space, since Bullet takes axes at right angles for granted, and an uneven scale above it may
            // turn them.
            const btTransform& place = object->getWorldTransform();
            if (std::abs(place.getBasis().determinant()) < 1e-6f) return true;    // flat: it has no space of its own
            const btMatrix3x3 toOwn = place.getBasis().inverse();
            auto own = [&](float way) {
                return btTransform(btMatrix3x3::getIdentity(), toOwn * (ToBullet(ray.At(way)) - place.getOrigin()));
            };
            btCollisionWorld::rayTestSingle(own(from), own(to), object, object->getCollisionShape(),
                                            btTransform::getIdentity(), meeting);
            if (!meeting.hasHit()) return true;
            float way = Lerp(from, to, meeting.m_closestHitFraction);
            RaycastHit hit{&collider, ray.At(way), WorldNormal(*object, meeting.normal), way};
            if (all) all->push_back(hit);
            else nearest = hit, distance = way;
            return true;
        }

        void Run() {
            if (ray.direction == Vector3() || !(distance >= 0)) return;
            btVector3 begin = ToBullet(ray.origin);
            PhysicsWorld::Current().boxes.rayTest(begin, ToBullet(ray.At(distance)), *this);
        }
    };

    void Sort(std::vector<RaycastHit>& hits) {
        std::sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
    }
}

std::optional<RaycastHit> Physics::Raycast(const Ray& ray, float distance, uint32_t layers) {
    RayWalk walk(ray, distance, layers, nullptr);
    walk.Run();
    return walk.nearest.collider ? std::optional(walk.nearest) : std::nullopt;
}

void Physics::RaycastAll(const Ray& ray, std::vector<RaycastHit>& hits, float distance, uint32_t layers) {
    hits.clear();
    RayWalk(ray, distance, layers, &hits).Run();
    Sort(hits);
}

std::vector<RaycastHit> Physics::RaycastAll(const Ray& ray, float distance, uint32_t layers) {
    std::vector<RaycastHit> hits;
    RaycastAll(ray, hits, distance, layers);
    return hits;
}

std::vector<RaycastHit> Physics::CapsuleCastAll(const Vector3& from, const Vector3& to, float radius,
                                                const Vector3& direction, float distance, uint32_t layers) {
    auto& world = PhysicsWorld::Current().bullet;
    btCapsuleShape shape(radius, Distance(from, to));
    btTransform start = BulletPose((from + to) * 0.5f, FromTo(UP, to - from));
    std::vector<RaycastHit> hits;

    struct Touching : btCollisionWorld::ContactResultCallback {
        std::vector<RaycastHit>& hits;
        const btCollisionObject& capsule;
        uint32_t layers;
        Touching(std::vector<RaycastHit>& hits, const btCollisionObject& capsule, uint32_t layers)
            : hits(hits), capsule(capsule), layers(layers) {}
        bool needsCollision(btBroadphaseProxy* proxy) const override {
            return PhysicsWorld::IsOn(PhysicsWorld::Of(proxy), layers);
        }
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                                 const btCollisionObjectWrapper* b, int, int) override {
            Collider& met = PhysicsWorld::Of(a->getCollisionObject() == &capsule ? b->getCollisionObject()
                                                                                 : a->getCollisionObject());
            if (point.getDistance() <= 0 && (hits.empty() || hits.back().collider.get() != &met))
                hits.push_back({&met, {}, {}, 0});
            return 0;
        }
    };
    btCollisionObject capsule;
    capsule.setCollisionShape(&shape);
    capsule.setWorldTransform(start);
    Touching touching(hits, capsule, layers);
    world.contactTest(&capsule, touching);

    Vector3 way = Normalized(direction) * distance;
    if (way == Vector3()) return hits;
    struct Sweep : btCollisionWorld::ConvexResultCallback {
        std::vector<RaycastHit>& hits;
        size_t touched;    // how many of the hits the capsule touched from the beginning: these aren't hit again
        float distance;
        uint32_t layers;
        Sweep(std::vector<RaycastHit>& hits, float distance, uint32_t layers)
            : hits(hits), touched(hits.size()), distance(distance), layers(layers) {}
        bool needsCollision(btBroadphaseProxy* proxy) const override {
            Collider& collider = PhysicsWorld::Of(proxy);
            auto isMet = [&](const RaycastHit& hit) { return hit.collider.get() == &collider; };
            return PhysicsWorld::IsOn(collider, layers) &&
                   std::none_of(hits.begin(), hits.begin() + std::ptrdiff_t(touched), isMet);
        }
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult& met, bool) override {
            Collider& collider = PhysicsWorld::Of(met.m_hitCollisionObject);
            const btCollisionObject& object = *met.m_hitCollisionObject;
            btVector3 normal = met.m_hitNormalLocal * object.getWorldTransform().getBasis();
            RaycastHit hit{&collider, FromBullet(met.m_hitPointLocal), WorldNormal(object, normal),
                           met.m_hitFraction * distance};
            bool isAgain = hits.size() > touched && hits.back().collider.get() == &collider;    // another triangle
            if (!isAgain) hits.push_back(hit);
            else if (hit.distance < hits.back().distance) hits.back() = hit;
            return m_closestHitFraction;    // goes on to the others
        }
    };
    Sweep sweep(hits, distance, layers);
    btTransform end = start;
    end.setOrigin(start.getOrigin() + ToBullet(way));
    world.convexSweepTest(&shape, start, end, sweep);
    Sort(hits);
    return hits;
}

}
