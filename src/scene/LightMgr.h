#pragma once
#include "base/Life.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class Light;

// Turns the light of the entities with the camera, and tells the shaders of the hero's own light.
class LightMgr : public BaseMgr {
public:
    explicit LightMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "LightMgr") {}
    void OnLoop() override;
    void OnAfter() override;    // finds the lights of the new scene

    Ref<Light> mRoleLight;         // shines on the layer "Entity"
    Ref<Light> mSceneLight;        // on "GroundNormal"; switched off
    Ref<Light> mHeroPointLight;    // nobody in the client sets it

private:
    void UpdateHeroPointLight();
    bool mIsHeroLit = false;    // the shaders know of the hero's light
};

}
