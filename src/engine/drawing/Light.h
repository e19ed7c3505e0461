#pragma once
#include <vector>

#include "engine/objects/Component.h"

namespace Orvane {

class Light : public Component {
public:
    enum Type : int32_t { Directional, Point };
    Type type = Directional;
    Color color;
    float intensity = 1;
    float range = 10;              // of a point light
    uint32_t cullingMask = ~0u;    // the layers that it lights
    enum class Shadows { None, Hard, Soft };
    // Only the first directional light that has shadows throws them, and only near the main camera.
    Shadows shadows = Shadows::None;

    static const std::vector<Light*>& all() { return sAll; }    // the active ones, in the order in which they became so

    template <class F> static void Fields(F& field) {
        field("type", &Light::type);
        field("color", &Light::color);
        field("intensity", &Light::intensity);
        field("range", &Light::range);
        field("cullingMask", &Light::cullingMask);
        field("shadows", &Light::shadows);
    }

protected:
    void OnActiveChanged() override;

private:
    static std::vector<Light*>& sAll;
};

}
