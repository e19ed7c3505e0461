#include "engine/drawing/ShadowMap.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    constexpr int SIDE = 2048;
    constexpr float FAR = 200;    // how far beyond the reach things may stand that throw a shadow into it

    Camera& Eye() {
        static auto& eye = []() -> Camera& {
            auto* camera = SceneObject::Create("shadows", &SceneObject::Shelf().transform)->AddComponent<Camera>();
            camera->orthographic = true;
            camera->orthographicSize = ShadowMap::REACH;
            camera->near = 0;
            camera->far = FAR + ShadowMap::REACH;
            camera->targetTexture = Make<RenderTexture>(SIDE, SIDE, 24, PixelFormat::Depth);
            return *camera;
        }();
        return eye;
    }
}

void ShadowMap::Draw() {
    static const PropertyId mapName("shadowMap");
    sLight = {};
    for (const Light* light : Light::all())
        if (light->type == Light::Directional && light->shadows != Light::Shadows::None && !sLight) sLight = light;
    Camera* main = sLight ? Camera::main() : nullptr;
    if (!main) {
        sLight = {};
        return Shader::globals.Remove(mapName);
    }
    Camera& eye = Eye();
    Quaternion turn = sLight->transform().rotation();
    // In whole pixels of the map, so that edges don't creep while the camera moves.
    Vector3 middle = glm::inverse(turn) * (main->transform().position() + main->transform().forward() * (REACH / 2));
    constexpr float PIXEL = 2 * REACH / SIDE;
    middle = {std::floor(middle.x / PIXEL) * PIXEL, std::floor(middle.y / PIXEL) * PIXEL, middle.z};
    eye.transform().set_rotation(turn);
    eye.transform().set_position(turn * (middle - FORWARD * FAR));
    eye.cullingMask = main->cullingMask;
    static auto& shader = *new Asset<Shader>(Shader::Find("Orvane/ShadowCaster"));
    eye.RenderWithShader(shader, "RenderType");
    Matrix4 toMap = glm::translate(Matrix4(1), Vector3(0.5f)) * glm::scale(Matrix4(1), Vector3(0.5f));
    sWorldToMap = toMap * eye.projection() * eye.worldToCamera();
    Shader::globals.SetTexture(mapName, eye.targetTexture);
}

void ShadowMap::Fill(ViewState& view, const Light& light, int index) {
    if (sLight.get() != &light) return;
    view.worldToShadowMap = sWorldToMap;
    view.shadowLight = index;
    view.softShadows = light.shadows == Light::Shadows::Soft;
}

}
