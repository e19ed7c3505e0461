#include "scene/LightMgr.h"

#include "context/GlobalContext.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Shader.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

void LightMgr::OnAfter() {
    mRoleLight = mSceneLight = {};
    for (Light* light : SceneObject::FindAllByType<Light>()) {
        if (light->cullingMask & LayerMask({"Entity"})) {
            mRoleLight = light;
        } else if (light->cullingMask & LayerMask({"GroundNormal"})) {
            mSceneLight = light;
            light->set_enabled(false);
        }
    }
}

void LightMgr::OnLoop() {
    Camera* camera = GlobalContext::mainCamera();
    if (mRoleLight && camera) {
        Quaternion rotation = camera->transform().rotation();
        if (mRoleLight->transform().rotation() != rotation) mRoleLight->transform().set_rotation(rotation);
    }
    UpdateHeroPointLight();
}

void LightMgr::UpdateHeroPointLight() {
    bool isLit = mHeroPointLight && mHeroPointLight->isActive();
    if (isLit) {
        const Light& light = *mHeroPointLight;
        Shader::globals.SetVector("_HeroLightPos", Vector4(light.transform().position(), 0));
        Shader::globals.SetColor("_HeroLightCol", light.color);
        Shader::globals.SetFloat("_HeroLightRangeSq", light.range * light.range);
        Shader::globals.SetFloat("_HeroLightIntensity", light.intensity);
    }
    // Switched only on a change, since a HeroPointLight may have set the same keyword.
    if (isLit == mIsHeroLit) return;
    mIsHeroLit = isLit;
    isLit ? Shader::EnableKeyword("HERO_POINT_LIGHT") : Shader::DisableKeyword("HERO_POINT_LIGHT");
}

}
