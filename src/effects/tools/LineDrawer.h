#pragma once
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Base of components that draw lines in the world, for every camera.
class LineDrawer : public Behaviour {
protected:
    static std::shared_ptr<Material> MakeLineMaterial(const Color& color);
    static void SetLineColor(Material& material, const Color& color);
    void AddLine(const Vector3& from, const Vector3& to) {
        mEnds.push_back(from);
        mEnds.push_back(to);
    }
    void AddPolyline(const std::vector<Vector3>& points) {
        for (size_t i = 1; i < points.size(); ++i) AddLine(points[i - 1], points[i]);
    }
    void DrawLines(const Asset<Material>& material);    // draws the lines that were added since the last call

private:
    std::vector<Vector3> mEnds;    // kept for its memory
};

}
