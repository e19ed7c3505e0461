#pragma once
#include <memory>

#include "engine/objects/Stepped.h"

namespace Orvane {

// Walks over the navigation mesh: on ways that it finds, or wherever it is put, as far as the mesh reaches. Agents take
// their step before the updates of each frame; they don't avoid each other. All points are where the object stands.
class NavAgent final : public Stepped<NavAgent, Frame::AGENTS> {
public:
    float speed = 3.5f;          // units a second
    float angularSpeed = 120;    // degrees a second
    float acceleration = 8;      // units a second, each second
    float radius = 0.5f;         // the mesh was baked for one radius and height; these change no way
    float height = 2;
    float baseOffset = 0;          // how far above the ground the object stands
    bool updatePosition = true;    // the object goes along
    bool updateRotation = true;    // the object turns where it goes

    // False when the point isn't on the mesh: the agent then stands still. The way is there in the next frame; until
    // then pathPending() is true.
    bool SetDestination(const Vector3& point);
    void set_destination(const Vector3& point) { SetDestination(point); }
    Vector3 destination() const;    // where it will stand in the end; without one, where it stands
    bool pathPending() const;
    void ResetPath();    // forgets the destination and stands still
    void Stop() { ResetPath(); }

    // Where the agent stands, also while the object doesn't go along. When set, the agent walks there along the mesh at
    // once, as far as the edge of it.
    Vector3 nextPosition() const;
    void set_nextPosition(const Vector3& position);
    bool isOnMesh() const;    // active, and there was a mesh where it woke

    template <class F> static void Fields(F& field) {
        field("speed", &NavAgent::speed);
        field("angularSpeed", &NavAgent::angularSpeed);
        field("acceleration", &NavAgent::acceleration);
        field("radius", &NavAgent::radius);
        field("height", &NavAgent::height);
        field("baseOffset", &NavAgent::baseOffset);
        field("updatePosition", &NavAgent::updatePosition);
        field("updateRotation", &NavAgent::updateRotation);
    }

private:
    friend Stepped;
    struct Walk;
    void OnActiveChanged() override;
    void Step();
    void Turn(const Vector3& way, float seconds);
    Uncopied<std::shared_ptr<Walk>> mWalk;    // while it is active
};

}
