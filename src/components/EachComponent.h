#pragma once
#include "engine/SceneObject.h"

namespace Orvane {

// Calls `each` for all components of an active object and of the active objects below it. Allocates no memory.
template <class F> void EachComponent(const SceneObject& object, F&& each) {
    if (!object.activeInHierarchy()) return;
    for (Component* component : object.components()) each(*component);
    for (Transform* child : object.transform.children()) EachComponent(child->object(), each);
}

}
