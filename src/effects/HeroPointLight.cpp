#include "effects/HeroPointLight.h"

#include "engine/drawing/Shader.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    constexpr const char* KEYWORD = "HERO_POINT_LIGHT";
}

void HeroPointLight::OnStart() { mLight = object().GetComponent<Light>(); }

void HeroPointLight::OnUpdate() {
    if (!mLight || !mLight->enabled()) return Shader::DisableKeyword(KEYWORD);
    static const PropertyId position = "_HeroLightPos", color = "_HeroLightCol", range = "_HeroLightRangeSq",
                            intensity = "_HeroLightIntensity";
    Shader::globals.SetVector(position, Vector4(mLight->transform().position(), 0));
    Shader::globals.SetColor(color, mLight->color);
    Shader::globals.SetFloat(range, mLight->range * mLight->range);
    Shader::globals.SetFloat(intensity, mLight->intensity);
    Shader::EnableKeyword(KEYWORD);
}

void HeroPointLight::OnDisable() { Shader::DisableKeyword(KEYWORD); }

}
