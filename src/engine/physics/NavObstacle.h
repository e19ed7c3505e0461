#pragma once
#include <vector>

#include "engine/objects/Component.h"

namespace Orvane {

// A box or a cylinder in the way of walkers. While it carves, the mesh has a hole there. The hole is cut in the
// background, and follows the object.
class NavObstacle final : public Component {
public:
    enum class Shape { Box, Capsule };    // a capsule is round, seen from above
    Shape shape() const { return mShape; }
    const Vector3& center() const { return mCenter; }    // in the space of its object
    const Vector3& size() const { return mSize; }
    bool carves() const { return mCarves; }
    void set_shape(Shape shape);
    void set_center(const Vector3& center);
    void set_size(const Vector3& size);
    void set_carves(bool carves);

    static void CarveAll();    // once a frame

    template <class F> static void Fields(F& field) {
        field("shape", &NavObstacle::shape, &NavObstacle::set_shape);
        field("center", &NavObstacle::center, &NavObstacle::set_center);
        field("size", &NavObstacle::size, &NavObstacle::set_size);
        field("carves", &NavObstacle::carves, &NavObstacle::set_carves);
    }

private:
    void OnActiveChanged() override;
    struct Box;
    static std::vector<Box>& Boxes();
    Shape mShape = Shape::Box;
    Vector3 mCenter, mSize{1, 1, 1};
    bool mCarves = false;
};

}
