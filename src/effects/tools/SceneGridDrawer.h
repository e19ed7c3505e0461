#pragma once
#include "base/Fields.h"
#include "core/VxColor.h"
#include "effects/tools/LineDrawer.h"

namespace Orvane {

// Draws a grid on the ground. Cameras that only draw widgets don't show it.
class SceneGridDrawer : public LineDrawer {
public:
    enum class Space : int32_t { World, Self };

    Color mainColor = VxColor::green, subColor{0, 0, 0.5f, 0.5f};
    float interval = 1;       // distance between two lines, in world units
    int32_t subCounts = 5;    // every subCounts-th line is a main line; 0: only the middle one
    int32_t halfSize = 10;    // number of lines on each side of the middle
    Space space = Space::World;
    Asset<Material> lineMatMain, lineMatSub;

    void OnStart() override;
    void OnRenderObject(Camera& camera) override;

    FIELDS(SceneGridDrawer, mainColor, subColor, interval, subCounts, halfSize, space)

private:
    void AddGrid(bool isMain);
};

}
