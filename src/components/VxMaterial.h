#pragma once
#include <memory>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "components/VxComponent.h"
#include "engine/drawing/Material.h"
#include "resources/ShaderType.h"

namespace Orvane {

class BaseTween;
class ComposeTween;
class Renderer;

// Changes how a model is drawn (flash, fade, transparency, x-ray ...) on copies of its materials. The model's own
// materials are put back when the model changes or is returned. It handles the renderers with the tag
// "RenderObjectMesh", except those at or below an object with the tag "VxMaterial", which has a VxMaterial of its own.
class VxMaterial : public VxComponent {
public:
    static constexpr const char* tagName = "VxMaterial";

    VxMaterial() : VxComponent("material") {}

    virtual void SetMaterialEffect(int32_t effectType, const ValueList& args);    // a MaterialPreset with its arguments
    void SetShaderTypeFilters(const ValueList& args);    // the next effect changes only materials of these ShaderTypes
    void ClearShaderTypeFilters() { mShaderTypeFilters.clear(); }
    void RestoreToInitial();      // puts the model's own materials back wherever a copy is shown
    void UpdateRendererMats();    // reads the model's renderers and materials again
    static ShaderType GetMaterialShaderType(const Material& material);    // found by the name of the material's shader

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    void OnReleaseObject() override;

private:
    // One look: the shader, and the values that differ from the default copy.
    struct ShaderParams {
        ShaderType shaderType = ShaderType::Default;
        std::vector<std::pair<PropertyId, float>> floats;
        std::vector<std::pair<PropertyId, Color>> colors;
        std::vector<std::pair<PropertyId, Asset<Texture>>> textures;
    };
    // The materials of one renderer, in its order.
    struct Managed {
        Ref<Renderer> renderer;
        std::vector<Asset<Material>> initial;     // the renderer's own
        std::vector<Asset<Material>> defaults;    // copies with the default look; every other look starts from them
        std::vector<Asset<Material>> current;     // the copies that are shown now
    };
    struct Running {    // a tween; `life` is over once it has gone back to its pool
        std::shared_ptr<BaseTween> tween;
        Life life;
    };

    static void Restore(Managed& managed);
    void SetShaderParams(const ShaderParams& params, bool replaceDefault = false);
    bool IsMeant(const Material& from) const;    // the filters include this default copy
    void SetMaterialParams(Material& copy, const Material& from, const ShaderParams& params) const;
    void SetAppearanceDefault() { SetShaderParams({}); }
    void ShowBehitColorAnim(const Color& rimColor, float persistTime);
    void OnFlashEnd();
    void ShowDeathFadeAnim(float fadeTime);
    void Run(const std::shared_ptr<ComposeTween>& tween);    // replaces the tween that runs
    void StopAnim();

    void OnModelCreated(ValueList args);
    void OnRenderChanged(int64_t) { UpdateRendererMats(); }
    void OnAttachedRelease(ValueList args);
    void SendFadeEvent();

    std::vector<Managed> mManaged;
    Ref<SceneObject> mLastGameObject;              // the model that mManaged belongs to; null: none was read yet
    std::vector<ShaderType> mShaderTypeFilters;    // empty: all
    Running mAnim;                                 // the flash or fade that runs
    bool mIsFaded = false;                         // the death fade has begun: no flashes until another look is set
};

}
