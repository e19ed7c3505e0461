#pragma once
#include <memory>

#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"
#include "engine/objects/TransformWatch.h"

namespace Orvane {

class Mesh;

// A shape that rays and sweeps meet. It is where its object is, and as large: every change counts at once.
class Collider : public Component, TransformWatch {
public:
    bool isTrigger = false;
    const Vector3& center() const { return mCenter; }    // in the space of its object
    void set_center(const Vector3& center) {
        mCenter = center;
        Reshape();
    }
    virtual Bounds bounds() const = 0;    // in the world

    struct Body;    // its shape as Bullet knows it, see PhysicsWorld.h

    template <class F> static void Fields(F& field) {
        field("isTrigger", &Collider::isTrigger);
        field("center", &Collider::center, &Collider::set_center);
    }

protected:
    Collider();
    void OnActiveChanged() override;
    void Reshape();    // has the next query make the shape anew
    // The sizes in the world, from which Shape makes the shape.
    virtual Vector3 Sizes(const Vector3& scale) const = 0;
    virtual void Shape(Body& body, const Vector3& sizes) const = 0;    // fills the body's shape, or leaves it empty

private:
    friend class PhysicsWorld;
    void Follow();    // brings mBody up to date
    Vector3 mCenter;
    Uncopied<std::shared_ptr<Body>> mBody;    // while it is active
};

class BoxCollider final : public Collider {
public:
    const Vector3& size() const { return mSize; }
    void set_size(const Vector3& size) {
        mSize = size;
        Reshape();
    }
    Bounds bounds() const override;

    template <class F> static void Fields(F& field) {
        Collider::Fields(field);
        field("size", &BoxCollider::size, &BoxCollider::set_size);
    }

private:
    Vector3 Sizes(const Vector3& scale) const override;
    void Shape(Body& body, const Vector3& sizes) const override;
    Vector3 mSize{1, 1, 1};
};

class CapsuleCollider final : public Collider {    // it stands upright in its object
public:
    float radius() const { return mRadius; }
    void set_radius(float radius) {
        mRadius = radius;
        Reshape();
    }
    float height() const { return mHeight; }    // from end to end
    void set_height(float height) {
        mHeight = height;
        Reshape();
    }
    Bounds bounds() const override;

    template <class F> static void Fields(F& field) {
        Collider::Fields(field);
        field("radius", &CapsuleCollider::radius, &CapsuleCollider::set_radius);
        field("height", &CapsuleCollider::height, &CapsuleCollider::set_height);
    }

private:
    // The radius, and half the way between the centres of the round ends.
    Vector3 Sizes(const Vector3& scale) const override;
    void Shape(Body& body, const Vector3& sizes) const override;
    float mRadius = 0.5f;
    float mHeight = 2;
};

// The triangles of a mesh, as they are when it is set. Rays meet them only from the side on which they are seen.
class MeshCollider final : public Collider {
public:
    const Asset<Mesh>& mesh() const { return mMesh; }
    void set_mesh(const Asset<Mesh>& mesh) {
        mMesh = mesh;
        Reshape();
    }
    Bounds bounds() const override;

    template <class F> static void Fields(F& field) {
        Collider::Fields(field);
        field("mesh", &MeshCollider::mesh, &MeshCollider::set_mesh);
    }

private:
    Vector3 Sizes(const Vector3& scale) const override;
    void Shape(Body& body, const Vector3& sizes) const override;
    Asset<Mesh> mMesh;
};

}
