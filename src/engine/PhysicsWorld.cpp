#include "engine/PhysicsWorld.h"

#include <algorithm>

namespace Orvane {

PhysicsWorld& PhysicsWorld::Get() {
    static PhysicsWorld& world = *new PhysicsWorld;
    return world;
}

PhysicsWorld& PhysicsWorld::Current() {
    auto& world = Get();
    for (Collider* collider : world.mAll) collider->Follow();
    return world;
}

void PhysicsWorld::Add(Collider& collider) { mAll.push_back(&collider); }
void PhysicsWorld::Remove(Collider& collider) { std::erase(mAll, &collider); }

}
