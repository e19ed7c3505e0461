#pragma once
#include <memory>

#include "engine/Component.h"

namespace Orvane {

// A shape that sweeps meet. It is where its object is, and as large: every change counts at once.
class Collider : public Component {
public:
    bool isTrigger = false;
    Vector3 center;                       // in the space of its object
    virtual Bounds bounds() const = 0;    // in the world

    struct Body;      // what stands for it in the world of collisions
    void Follow();    // before each query

    template <class F> static void Fields(F& field) {
        field("isTrigger", &Collider::isTrigger);
        field("center", &Collider::center);
    }

protected:
    Collider() = default;
    Collider(const Collider& other) : Component(other), isTrigger(other.isTrigger), center(other.center) {}
    void OnActiveChanged() override;
    virtual Vector3 Sizes() const = 0;    // in the world, whatever they mean to Shape
    virtual void Shape(Body& body, const Vector3& sizes) const = 0;

private:
    std::shared_ptr<Body> mBody;    // while it is active
};

class BoxCollider final : public Collider {
public:
    Vector3 size{1, 1, 1};
    Bounds bounds() const override;

    template <class F> static void Fields(F& field) {
        Collider::Fields(field);
        field("size", &BoxCollider::size);
    }

private:
    Vector3 Sizes() const override;
    void Shape(Body& body, const Vector3& sizes) const override;
};

class CapsuleCollider final : public Collider {    // it stands upright in its object
public:
    float radius = 0.5f;
    float height = 2;    // from end to end
    Bounds bounds() const override;

    template <class F> static void Fields(F& field) {
        Collider::Fields(field);
        field("radius", &CapsuleCollider::radius);
        field("height", &CapsuleCollider::height);
    }

private:
    Vector3 Sizes() const override;    // the radius, and the half way between the centres of the round ends
    void Shape(Body& body, const Vector3& sizes) const override;
};

}
