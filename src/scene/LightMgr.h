#pragma once
#include "base/Life.h"
#include "context/BaseMgr.h"

namespace Orvane {

class Light;

// Turns the light of the entities with the camera, and passes the hero's own light to the shaders.
class LightMgr : public BaseMgr {
public:
    explicit LightMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "LightMgr") {}
    void OnLoop() override;
    void OnAfter() override;    // finds the lights of the new scene

    Ref<Light> mRoleLight;         // shines on the layer "Entity"
    Ref<Light> mSceneLight;        // shines on the layer "GroundNormal"; switched off
    Ref<Light> mHeroPointLight;    // set by nobody in the client

private:
    void UpdateHeroPointLight();
    bool mIsHeroLit = false;    // the keyword HERO_POINT_LIGHT is on
};

}
