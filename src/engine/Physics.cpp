#include "engine/Physics.h"

#include <btBulletCollisionCommon.h>

#include <algorithm>

#include "engine/SceneObject.h"

namespace Orvane {

namespace {
    btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }
    Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
    btTransform Pose(const Vector3& position, const Quaternion& q) {
        return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(position));
    }

    struct World {
        btDefaultCollisionConfiguration settings;
        btCollisionDispatcher dispatcher{&settings};
        btDbvtBroadphase pairs;
        btCollisionWorld bullet{&dispatcher, &pairs, &settings};
        std::vector<Collider*> colliders;
    };
    World& TheWorld() {
        static World& world = *new World;
        return world;
    }

    Collider& Of(const btCollisionObject* object) { return *static_cast<Collider*>(object->getUserPointer()); }
    Collider& Of(const btBroadphaseProxy* proxy) {
        return Of(static_cast<const btCollisionObject*>(proxy->m_clientObject));
    }
    bool IsOn(const Collider& collider, uint32_t layers) { return layers >> collider.object().layer & 1; }
}

struct Collider::Body {
    btCollisionObject object;
    std::unique_ptr<btCollisionShape> shape;
    Vector3 sizes, center;
    uint32_t version = 0;    // of the transform that it has followed

    ~Body() { TheWorld().bullet.removeCollisionObject(&object); }
};

void Collider::OnActiveChanged() {
    auto& colliders = TheWorld().colliders;
    if (isActive()) return colliders.push_back(this);
    std::erase(colliders, this);
    mBody = nullptr;
}

void Collider::Follow() {
    Vector3 sizes = Sizes();
    uint32_t version = transform().version();
    if (mBody && mBody->version == version && mBody->sizes == sizes && mBody->center == center) return;
    if (!mBody || mBody->sizes != sizes) {
        mBody = std::make_shared<Body>();
        mBody->sizes = sizes;
        Shape(*mBody, sizes);
        mBody->object.setCollisionShape(mBody->shape.get());
        mBody->object.setUserPointer(this);
    }
    mBody->version = version;
    mBody->center = center;
    mBody->object.setWorldTransform(Pose(transform().TransformPoint(center), transform().rotation()));
    auto& world = TheWorld().bullet;
    if (mBody->object.getBroadphaseHandle()) world.updateSingleAabb(&mBody->object);
    else world.addCollisionObject(&mBody->object);
}

Bounds BoxCollider::bounds() const { return Bounds{center, size * 0.5f}.Transformed(transform().localToWorld()); }
Vector3 BoxCollider::Sizes() const { return glm::abs(size * transform().lossyScale()); }
void BoxCollider::Shape(Body& body, const Vector3& sizes) const {
    body.shape = std::make_unique<btBoxShape>(ToBullet(sizes * 0.5f));
}

Bounds CapsuleCollider::bounds() const {
    Vector3 sizes = Sizes();
    return {transform().TransformPoint(center), glm::abs(transform().up() * sizes.y) + Vector3(sizes.x)};
}
Vector3 CapsuleCollider::Sizes() const {
    Vector3 scale = glm::abs(transform().lossyScale());
    float wide = radius * std::max(scale.x, scale.z);
    return {wide, std::max(0.0f, height * scale.y / 2 - wide), 0};
}
void CapsuleCollider::Shape(Body& body, const Vector3& sizes) const {
    body.shape = std::make_unique<btCapsuleShape>(sizes.x, sizes.y * 2);
}

std::vector<RaycastHit> Physics::CapsuleCastAll(const Vector3& from, const Vector3& to, float radius,
                                                const Vector3& direction, float distance, uint32_t layers) {
    auto& world = TheWorld();
    for (Collider* collider : world.colliders) collider->Follow();
    btCapsuleShape shape(radius, Distance(from, to));
    btTransform start = Pose((from + to) * 0.5f, FromTo(UP, to - from));
    std::vector<RaycastHit> hits;

    struct Touching : btCollisionWorld::ContactResultCallback {
        std::vector<RaycastHit>& hits;
        const btCollisionObject& capsule;
        uint32_t layers;
        Touching(std::vector<RaycastHit>& hits, const btCollisionObject& capsule, uint32_t layers)
            : hits(hits), capsule(capsule), layers(layers) {}
        bool needsCollision(btBroadphaseProxy* proxy) const override { return IsOn(Of(proxy), layers); }
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                                 const btCollisionObjectWrapper* b, int, int) override {
            Collider& met = Of(a->getCollisionObject() == &capsule ? b->getCollisionObject() : a->getCollisionObject());
            if (point.getDistance() <= 0 && (hits.empty() || hits.back().collider.get() != &met))
                hits.push_back({&met, {}, {}, 0});
            return 0;
        }
    };
    btCollisionObject capsule;
    capsule.setCollisionShape(&shape);
    capsule.setWorldTransform(start);
    Touching touching(hits, capsule, layers);
    world.bullet.contactTest(&capsule, touching);

    Vector3 way = Normalized(direction) * distance;
    if (way == Vector3()) return hits;
    struct Sweep : btCollisionWorld::ConvexResultCallback {
        std::vector<RaycastHit>& hits;
        size_t touched;    // they aren't met again
        float distance;
        uint32_t layers;
        Sweep(std::vector<RaycastHit>& hits, float distance, uint32_t layers)
            : hits(hits), touched(hits.size()), distance(distance), layers(layers) {}
        bool needsCollision(btBroadphaseProxy* proxy) const override {
            auto isMet = [&](const RaycastHit& hit) { return hit.collider.get() == &Of(proxy); };
            return IsOn(Of(proxy), layers) && std::none_of(hits.begin(), hits.begin() + std::ptrdiff_t(touched), isMet);
        }
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult& met, bool) override {
            hits.push_back({&Of(met.m_hitCollisionObject), FromBullet(met.m_hitPointLocal),
                            FromBullet(met.m_hitNormalLocal), met.m_hitFraction * distance});
            return m_closestHitFraction;    // goes on to the others
        }
    };
    Sweep sweep(hits, distance, layers);
    btTransform end = start;
    end.setOrigin(start.getOrigin() + ToBullet(way));
    world.bullet.convexSweepTest(&shape, start, end, sweep);
    std::sort(hits.begin(), hits.end(), [](auto& a, auto& b) { return a.distance < b.distance; });
    return hits;
}

}
