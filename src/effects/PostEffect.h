#pragma once
#include <string>
#include <tuple>

#include "engine/drawing/Material.h"
#include "engine/objects/Behaviour.h"

namespace Orvane::inline Effect {

Asset<Shader> LoadShader(const std::string& path);    // null if there is none

// Base of the components that change the picture of their camera. Each has a shader of its own and an OnRenderImage,
// which must copy the picture unchanged if the shader is missing.
class PostEffect : public Behaviour {
public:
    std::string ShaderPath;
    Asset<Shader> CurShader;    // set in OnStart

    const Asset<Material>& material();    // created when it is first asked for; released when this is disabled

    void OnStart() override;
    void OnDisable() override { CurMaterial = {}; }

protected:
    explicit PostEffect(const char* shaderPath) : ShaderPath(shaderPath) {}
    Asset<Material> CurMaterial;
};

// A PostEffect whose instances all have the values of the one that was started last. T::Own() returns the values of an
// instance, T::Shared() the common ones, in the same order.
template <class T> class SharedPostEffect : public PostEffect {
public:
    void OnStart() override {
        PostEffect::OnStart();
        OnValidate();
    }
    void OnUpdate() override { static_cast<T*>(this)->Own() = T::Shared(); }
    // Called after an editor has changed the values.
    void OnValidate() { T::Shared() = static_cast<T*>(this)->Own(); }

protected:
    using PostEffect::PostEffect;
};

}
