#include "engine/physics/Collider.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>

#include <algorithm>
#include <map>

#include "engine/drawing/Mesh.h"
#include "engine/physics/PhysicsWorld.h"

namespace Orvane {

namespace {
    // A mesh as Bullet wants it. All colliders with that mesh share it, whatever their scale.
    struct Triangles {
        std::vector<Vector3> vertices;
        std::vector<int> indices;
        btTriangleIndexVertexArray array;
        std::unique_ptr<btBvhTriangleMeshShape> shape;

        explicit Triangles(const Mesh& mesh) : vertices(mesh.vertices()) {
            for (size_t i = 0; i < mesh.subMeshCount(); ++i)
                if (auto some = mesh.indices(i); mesh.topology(i) == Mesh::TRIANGLES)
                    indices.insert(indices.end(), some.begin(), some.end() - std::ptrdiff_t(some.size() % 3));
            if (std::ranges::any_of(indices, [&](int index) { return size_t(index) >= vertices.size(); }))
                indices.clear();    // such a mesh is logged when it is drawn
            if (indices.empty()) return;
            btIndexedMesh part;
            part.m_numTriangles = int(indices.size() / 3);
            part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(indices.data());
            part.m_triangleIndexStride = 3 * sizeof(int);
            part.m_numVertices = int(vertices.size());
            part.m_vertexBase = reinterpret_cast<const unsigned char*>(vertices.data());
            part.m_vertexStride = sizeof(Vector3);
            array.addIndexedMesh(part);
            shape = std::make_unique<btBvhTriangleMeshShape>(&array, true);
        }
    };

    std::shared_ptr<Triangles> TrianglesOf(const Mesh& mesh) {
        struct Known {
            std::weak_ptr<Triangles> triangles;
            uint32_t version;
        };
        static auto& all = *new std::map<int, Known>;    // by the mesh's id
        auto found = all.find(mesh.id());
        auto known =
            found == all.end() || found->second.version != mesh.version() ? nullptr : found->second.triangles.lock();
        if (known) return known;
        std::erase_if(all, [](auto& entry) { return entry.second.triangles.expired(); });
        auto made = std::make_shared<Triangles>(mesh);
        all[mesh.id()] = {made, mesh.version()};
        return made;
    }
}

Collider::Collider() : TransformWatch(PhysicsWorld::Get().moved) {}

void Collider::OnActiveChanged() {
    if (isActive()) return Watch(transform());
    Unwatch();
    mBody = nullptr;
}

void Collider::Reshape() {
    mBody = nullptr;
    Changed();
}

void Collider::Follow() {
    const Matrix4& place = transform().localToWorld();
    Vector3 x(place[0]), y(place[1]), z(place[2]), scale(glm::length(x), glm::length(y), glm::length(z));
    if (glm::dot(glm::cross(x, y), z) < 0) scale.x = -scale.x;
    Vector3 sizes = Sizes(scale);
    // Turning an object changes the scale a little, by rounding.
    bool isSame = mBody && SqrLength(sizes - mBody->sizes) <= 1e-10f * SqrLength(sizes);
    if (!isSame) {
        mBody = std::make_shared<Body>();
        mBody->sizes = sizes;
        Shape(*mBody, sizes);
        mBody->object.setCollisionShape(mBody->shape.get());
        mBody->object.setUserPointer(this);
    }
    if (!mBody->shape) return;
    btTransform pose;
    if (scale.x * scale.y * scale.z == 0) pose = BulletPose({}, transform().rotation());
    else {
        x /= scale.x, y /= scale.y, z /= scale.z;
        pose.setBasis({x.x, y.x, z.x, x.y, y.y, z.y, x.z, y.z, z.z});
    }
    pose.setOrigin(ToBullet(TransformPoint(place, mCenter)));
    mBody->object.setWorldTransform(pose);
    auto& world = PhysicsWorld::Get().bullet;
    if (mBody->object.getBroadphaseHandle()) world.updateSingleAabb(&mBody->object);
    else world.addCollisionObject(&mBody->object);
}

Bounds BoxCollider::bounds() const { return Bounds{center(), mSize * 0.5f}.Transformed(transform().localToWorld()); }
Vector3 BoxCollider::Sizes(const Vector3& scale) const { return glm::abs(mSize * scale); }
void BoxCollider::Shape(Body& body, const Vector3& sizes) const {
    body.shape = std::make_unique<btBoxShape>(ToBullet(sizes * 0.5f));
}

Bounds CapsuleCollider::bounds() const {
    Vector3 sizes = Sizes(transform().lossyScale());
    return {transform().TransformPoint(center()), glm::abs(transform().up() * sizes.y) + Vector3(sizes.x)};
}
Vector3 CapsuleCollider::Sizes(const Vector3& scale) const {
    float wide = mRadius * std::max(std::abs(scale.x), std::abs(scale.z));
    return {wide, std::max(0.0f, mHeight * std::abs(scale.y) / 2 - wide), 0};
}
void CapsuleCollider::Shape(Body& body, const Vector3& sizes) const {
    body.shape = std::make_unique<btCapsuleShape>(sizes.x, sizes.y * 2);
}

Bounds MeshCollider::bounds() const {
    Bounds bounds = mMesh ? mMesh->bounds() : Bounds();
    bounds.center += center();
    return bounds.Transformed(transform().localToWorld());
}
Vector3 MeshCollider::Sizes(const Vector3& scale) const { return scale; }
void MeshCollider::Shape(Body& body, const Vector3& sizes) const {
    if (!mMesh || sizes.x * sizes.y * sizes.z == 0) return;
    auto triangles = TrianglesOf(*mMesh);
    if (!triangles->shape) return;
    body.shape = std::make_unique<btScaledBvhTriangleMeshShape>(triangles->shape.get(), ToBullet(sizes));
    body.triangles = std::move(triangles);
}

}
