#pragma once
#include <memory>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "components/ShaderType.h"
#include "components/VxComponent.h"
#include "engine/Material.h"

namespace Orvane {

class BaseTween;
class ComposeTween;
class Renderer;

// Changes how a model is drawn, without touching its assets: flash, fade, transparency, x-ray ... on copies of its
// materials. The model's own come back when it changes or goes. It manages the renderers tagged "RenderObjectMesh", but none
// at or below an object with the tag "VxMaterial": that has such a component of its own.
class VxMaterial : public VxComponent {
public:
    static constexpr const char* tagName = "VxMaterial";

    VxMaterial() : VxComponent("material") {}

    // 0 death fade {float seconds}; 1 hit flash {colour, float seconds}; 2 transparent {bool half}; 3 default look;
    // 4 x-ray {colour, power, intensity, bool transparent, bool replaceDefault}; 6 UI light {direction, power, intensity};
    // 7 plain texture; 8 player; 9 ultimate {texture, colour, speed, colour, power, speed, colour, power, speed};
    // 10 character; 11 transparent character; 12 with cube map; 13 its x-ray {colour, power, intensity, bool
    // replaceDefault}. With replaceDefault the look becomes the default one. A colour is an object, as scripts have it.
    virtual void SetMaterialEffect(int32_t effectType, const ValueList& args);
    void SetShaderTypeFilters(const ValueList& args);    // the next effect changes only materials of these ShaderTypes
    void ClearShaderTypeFilters() { mShaderTypeFilters.clear(); }
    void RestoreToInitial();                                              // wherever one of its copies is shown
    void UpdateRendererMats();                                            // takes the model's materials anew
    static ShaderType GetMaterialShaderType(const Material& material);    // by the name of its shader

    void Init() override;
    void UnInit() override;

protected:
    void OnReleaseObject() override;

private:
    // One look: the shader, and the values that it needs beside those of the default copy.
    struct ShaderParams {
        ShaderType shaderType = ShaderType::Default;
        std::vector<std::pair<PropertyId, float>> floats;
        std::vector<std::pair<PropertyId, Color>> colors;
        std::vector<std::pair<PropertyId, Asset<Texture>>> textures;
    };
    // The materials of one renderer, in its order.
    struct Managed {
        Ref<Renderer> renderer;
        std::vector<Asset<Material>> initial;     // its own
        std::vector<Asset<Material>> defaults;    // copies that each look starts from
        std::vector<Asset<Material>> current;     // copies that are shown
    };
    struct Running {    // a tween that may have gone back to its pool
        std::shared_ptr<BaseTween> tween;
        Life life;
    };

    static void Restore(Managed& managed);
    void SetShaderParams(const ShaderParams& params, bool replaceDefault = false);
    void SetMaterialParams(Material& copy, const Material& from, const ShaderParams& params) const;
    void SetAppearanceDefault() { SetShaderParams({}); }
    void ShowBehitColorAnim(const Color& rimColor, float persistTime);
    void ShowDeathFadeAnim(float fadeTime);
    void Run(const std::shared_ptr<ComposeTween>& tween);    // in place of the one that runs
    void StopAnim();

    void OnModelCreated(ValueList args);
    void OnRenderChanged(int64_t) { UpdateRendererMats(); }
    void OnAttachedRelease(ValueList args);
    void SendFadeEvent();

    std::vector<Managed> mManaged;
    Ref<SceneObject> mLastGameObject;              // to which they belong; null: no materials were taken yet
    std::vector<ShaderType> mShaderTypeFilters;    // empty: all
    Running mAnim;                                 // of the flash or the fade
    bool mIsFaded = false;                         // it dies: no flash until another look is set
};

}
