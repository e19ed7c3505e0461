#pragma once
#include "engine/Behaviour.h"
#include "engine/Light.h"

namespace Orvane {

// Lets the scene's shaders know the point light of its object, while that is on: "_HeroLightPos", "_HeroLightCol",
// "_HeroLightRangeSq" and "_HeroLightIntensity", with the keyword "HERO_POINT_LIGHT".
class HeroPointLight : public Behaviour {
public:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    Ref<Light> mLight;
};

}
