#include "engine/physics/PhysicsWorld.h"

namespace Orvane {

PhysicsWorld& PhysicsWorld::Get() {
    static PhysicsWorld& world = *new PhysicsWorld;
    return world;
}

PhysicsWorld& PhysicsWorld::Current() {
    auto& world = Get();
    TransformWatch::TakeMoved(world.moved, [](TransformWatch& watch) { static_cast<Collider&>(watch).Follow(); });
    return world;
}

}
