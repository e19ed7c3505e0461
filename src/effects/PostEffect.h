#pragma once
#include <string>
#include <tuple>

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

// One whose instances all show the values of the one that started last. T::Own() are those of an instance, T::Shared() the
// same for all, in the same order.
template <class T> class SharedPostEffect : public PostEffect {
public:
    void OnStart() override {
        PostEffect::OnStart();
        OnValidate();
    }
    void OnUpdate() override { static_cast<T*>(this)->Own() = T::Shared(); }
    void OnValidate() { T::Shared() = static_cast<T*>(this)->Own(); }    // after its values were edited

protected:
    using PostEffect::PostEffect;
};

}
