#pragma once
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/Light.h"

namespace Orvane {

// How far the first directional light with shadows sees at each point around the main camera. What is farther away from
// the light than that lies in shadow.
class ShadowMap {
public:
    static void Draw();    // called before the cameras of a frame
    // Tells the shaders of the map, if `light` is that light.
    static void Fill(ViewState& view, const Light& light, int index);

    static constexpr float REACH = 40;    // metres around the main camera in which there are shadows

private:
    static inline Ref<const Light> sLight;
    static inline Matrix4 sWorldToMap{1};
};

}
