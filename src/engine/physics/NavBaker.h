#pragma once
#include "engine/physics/NavTile.h"

namespace Orvane {

class SceneObject;

// Collects what the mesh of a scene is baked from, asleep or awake. One walks on the meshes of the layer "Ground";
// colliders of other layers stand in the way, but for triggers and those of the layers "Entity" and "Ignore Raycast".
NavScenery SceneryOf(const SceneObject& root);

}
