#pragma once
#include <string>

#include "engine/Behaviour.h"
#include "engine/Material.h"

namespace Orvane::inline Effect {

// Base of the components that rework the picture of their camera, each with a shader of its own and an OnRenderImage.
// Without the shader the picture has to pass unchanged.
class PostEffect : public Behaviour {
public:
    std::string ShaderPath;
    Asset<Shader> CurShader;    // from OnStart on

    const Asset<Material>& material();    // made when first asked for; gone once this is disabled

    void OnStart() override;
    void OnDisable() override { CurMaterial = {}; }

protected:
    explicit PostEffect(const char* shaderPath) : ShaderPath(shaderPath) {}
    Asset<Material> CurMaterial;
};

}
