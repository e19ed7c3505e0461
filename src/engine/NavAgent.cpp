/*
 * Stands in the scene as an agent that doesn't walk: requests for a path or a warp are refused,
 * and its next position and destination are both where its object is now. With zero velocity and
 * no path, callers see it as being at its goal.
 */
#include "engine/NavAgent.h"

#include "engine/SceneObject.h"

namespace Orvane {

struct NavAgent::Walk {};

// Copies the settings alone.
NavAgent::NavAgent(const NavAgent& other)
    : Component(other),
      speed(other.speed),
      angularSpeed(other.angularSpeed),
      acceleration(other.acceleration),
      radius(other.radius),
      height(other.height),
      baseOffset(other.baseOffset),
      updatePosition(other.updatePosition),
      updateRotation(other.updateRotation) {}

bool NavAgent::SetDestination(const Vector3&) { return false; }
Vector3 NavAgent::destination() const { return nextPosition(); }
bool NavAgent::pathPending() const { return false; }
bool NavAgent::hasPath() const { return false; }
void NavAgent::ResetPath() {}
Vector3 NavAgent::nextPosition() const { return transform().position(); }
void NavAgent::set_nextPosition(const Vector3&) {}
Vector3 NavAgent::velocity() const { return {}; }
bool NavAgent::isOnMesh() const { return false; }
bool NavAgent::Warp(const Vector3&) { return false; }
void NavAgent::OnActiveChanged() {}

}
