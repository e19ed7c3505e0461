#pragma once
#include <btBulletCollisionCommon.h>

#include <vector>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"

namespace Orvane {

inline btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btTransform BulletPose(const Vector3& position, const Quaternion& q) {
    return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(position));
}

// The active colliders as Bullet sees them.
class PhysicsWorld {
public:
    static PhysicsWorld& Current();    // called by queries: takes over what has moved since the last one
    static PhysicsWorld& Get();        // as it is

    static Collider& Of(const btCollisionObject* object) { return *static_cast<Collider*>(object->getUserPointer()); }
    static Collider& Of(const btBroadphaseProxy* proxy) {
        return Of(static_cast<const btCollisionObject*>(proxy->m_clientObject));
    }
    static bool IsOn(const Collider& collider, uint32_t layers) { return layers >> collider.object().layer() & 1; }

    btDefaultCollisionConfiguration settings{SmallPools()};
    btCollisionDispatcher dispatcher{&settings};
    btDbvtBroadphase boxes;
    btCollisionWorld bullet{&dispatcher, &boxes, &settings};

    TransformWatch::List moved;    // colliders that changed since the last query

private:
    // Contacts and algorithms are there only during a query. Bullet's own pools have room for thousands: 4 MB.
    static btDefaultCollisionConstructionInfo SmallPools() {
        btDefaultCollisionConstructionInfo info;
        info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 64;
        return info;
    }
    PhysicsWorld() { boxes.m_deferedcollide = true; }    // nobody asks which pairs touch
};

struct Collider::Body {
    btCollisionObject object;
    std::shared_ptr<void> triangles;            // of a MeshCollider; the shape refers to them
    std::unique_ptr<btCollisionShape> shape;    // none: it meets nothing
    Vector3 sizes;

    ~Body() { PhysicsWorld::Get().bullet.removeCollisionObject(&object); }
};

}
