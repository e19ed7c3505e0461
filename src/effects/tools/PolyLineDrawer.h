#pragma once
#include "base/Fields.h"
#include "core/VxColor.h"
#include "effects/tools/LineDrawer.h"

namespace Orvane {

// Draws a line through points in the world.
class PolyLineDrawer : public LineDrawer {
public:
    Color color = VxColor::white;
    Asset<Material> lineMat;
    std::vector<Vector3> mPoints;

    // From now on it draws the points of this list, which may change, instead of its own.
    void SetPoints(std::shared_ptr<const std::vector<Vector3>> points) { mGiven = std::move(points); }

    void OnStart() override { lineMat = MakeLineMaterial(color); }
    void OnRenderObject(Camera&) override {
        if (!lineMat) return;
        SetLineColor(*lineMat, color);
        AddPolyline(mGiven ? *mGiven : mPoints);
        DrawLines(lineMat);
    }

    FIELDS(PolyLineDrawer, color, mPoints)

private:
    std::shared_ptr<const std::vector<Vector3>> mGiven;
};

}
