#pragma once
#include <optional>
#include <vector>

#include "base/Vector.h"
#include "components/VxComponent.h"

namespace Orvane {

// Moves an entity over the navigation mesh: to a point, where its agent finds the way, or along a direction.
class VxMove : public VxComponent {
public:
    VxMove() : VxComponent("move") {}

    virtual void SetSpeed(float speed);                                  // units a second
    virtual void MoveToPoint(const Vector3& targetPosi, float speed);    // begins at the next loop
    virtual void MoveToDir(const Vector3& moveDir, float speed, const Vector3& targetPosi);    // zero target: no end
    virtual void StopMove();
    virtual std::optional<std::vector<Vector3>> CalculatePath(const Vector3& targetPos);    // its corners; none: no way
    virtual bool CanReach(const Vector3& targetPos);
    virtual void UpdateToObstruct(const Vector3& center, const Vector3& size);    // a box that others walk around
    virtual bool UpdateNextPosition(const Vector3& pos);    // false: there is no agent that takes it
    virtual Vector3 GetNextPosition();
    virtual bool IsMove();
    virtual void SetEnable(bool bEnable);
};

}
