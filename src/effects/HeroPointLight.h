#pragma once
#include "engine/drawing/Light.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Passes the point light of its object to the scene's shaders while it is on: as "_HeroLightPos", "_HeroLightCol",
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
