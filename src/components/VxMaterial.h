#pragma once
#include "base/Value.h"
#include "components/ShaderType.h"
#include "components/VxComponent.h"

namespace Orvane {

// Changes how a model is drawn, without touching its assets: flash, fade, transparency, x-ray ... on copies of its
// materials. The model's own come back when it changes or goes.
class VxMaterial : public VxComponent {
public:
    VxMaterial() : VxComponent("material") {}

    // 0 death fade {float seconds}; 1 hit flash {colour, float seconds}; 2 transparent {bool half}; 3 default look;
    // 4 x-ray {colour, power, intensity, bool transparent, bool replaceDefault}; 6 UI light {direction, power, intensity};
    // 7 plain texture; 8 player; 9 ultimate {...}; 10 character; 11 transparent character; 12 with cube map;
    // 13 its x-ray {colour, power, intensity, bool replaceDefault}.
    virtual void SetMaterialEffect(int32_t effectType, const ValueList& args);
    void SetShaderTypeFilters(const ValueList& args);    // the next effect changes only materials of these ShaderTypes
    void ClearShaderTypeFilters();
    void RestoreToInitial();
    void UpdateRendererMats();    // takes the model's materials anew
};

}
