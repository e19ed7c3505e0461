#pragma once
#include "engine/SceneObject.h"

namespace Orvane {

// Calls `each` for the components of an active object and of all active ones below it, without taking memory.
template <class F> void EachComponent(const SceneObject& object, F&& each) {
    if (!object.activeInHierarchy()) return;
    for (Component* component : object.components()) each(*component);
    for (Transform* child : object.transform.children()) EachComponent(child->object(), each);
}

}
