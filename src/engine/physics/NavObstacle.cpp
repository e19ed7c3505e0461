#include "engine/physics/NavObstacle.h"

#include <algorithm>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavSurface.h"

namespace Orvane {

// An active obstacle, and what it has cut out.
struct NavObstacle::Box {
    NavObstacle* obstacle;
    uint32_t version = 0;    // of its transform
    NavHole hole{};

    void Measure() {
        constexpr float SLACK = 0.1f;    // metres; smaller moves don't cut the mesh anew
        auto& transform = obstacle->transform();
        Vector3 half = obstacle->mSize * 0.5f;
        Bounds bounds = Bounds{obstacle->mCenter, half}.Transformed(transform.localToWorld());
        NavHole now{{}, bounds.min().y, bounds.max().y};
        const int corners = obstacle->mShape == Shape::Box ? 4 : 8;
        for (int i = 0; i < corners; ++i) {    // around the circle that touches the sides of the box
            float angle = (float(i) + 0.5f) * 2 * glm::pi<float>() / float(corners),
                  reach = 1 / std::cos(glm::pi<float>() / float(corners));
            Vector3 corner{-std::sin(angle) * reach, -1, -std::cos(angle) * reach};
            now.outline.push_back(transform.TransformPoint(obstacle->mCenter + corner * half));
        }
        bool isSame = now.outline.size() == hole.outline.size() && std::abs(now.bottom - hole.bottom) < SLACK &&
                      std::abs(now.top - hole.top) < SLACK;
        for (size_t i = 0; isSame && i < now.outline.size(); ++i)
            isSame = Distance(now.outline[i], hole.outline[i]) < SLACK;
        if (!isSame) hole = now;
    }
    bool IsFinite() const {
        float sum = hole.bottom + hole.top;
        for (auto& corner : hole.outline) sum += corner.x + corner.z;
        return std::isfinite(sum);
    }
};

namespace {
    bool areOld = false;    // some box has changed
}

void NavObstacle::set_shape(Shape shape) {
    mShape = shape;
    areOld = true;
}
void NavObstacle::set_center(const Vector3& center) {
    mCenter = center;
    areOld = true;
}
void NavObstacle::set_size(const Vector3& size) {
    mSize = size;
    areOld = true;
}
void NavObstacle::set_carves(bool carves) {
    mCarves = carves;
    areOld = true;
}

std::vector<NavObstacle::Box>& NavObstacle::Boxes() {
    static auto& boxes = *new std::vector<Box>;
    return boxes;
}

void NavObstacle::OnActiveChanged() {
    static const bool isCarving = (Frame::Add(Frame::AGENTS, CarveAll), true);
    (void)isCarving;
    if (isActive()) Boxes().push_back({this});
    else std::erase_if(Boxes(), [&](auto& box) { return box.obstacle == this; });
    areOld = true;
}

void NavObstacle::CarveAll() {
    static uint32_t surfaces = 0;
    for (auto& box : Boxes()) {
        uint32_t version = box.obstacle->transform().version();
        areOld |= std::exchange(box.version, version) != version;
    }
    if (!areOld && surfaces == NavSurface::version()) return;
    areOld = false;
    surfaces = NavSurface::version();
    std::vector<NavHole> holes;
    for (auto& box : Boxes()) {
        if (!box.obstacle->mCarves) continue;
        box.Measure();
        if (box.IsFinite()) holes.push_back(box.hole);
    }
    for (auto& surface : NavSurface::all()) surface->Carve(holes);
}

}
