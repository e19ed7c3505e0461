#pragma once
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/Light.h"

namespace Orvane {

// What the first directional light with shadows sees around the main camera: shaders compare with it how far away they
// are from that light.
class ShadowMap {
public:
    static void Draw();                                                  // before the cameras of a frame
    static void Fill(ViewState& view, const Light& light, int index);    // if the light is that one

    static constexpr float REACH = 40;    // metres around the main camera in which there are shadows

private:
    static inline Ref<const Light> sLight;
    static inline Matrix4 sWorldToMap{1};
};

}
