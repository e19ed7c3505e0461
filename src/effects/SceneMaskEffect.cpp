#include "effects/SceneMaskEffect.h"

#include <algorithm>
#include <cmath>

#include "context/GlobalContext.h"
#include "effects/PostEffect.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane::inline Effect {

namespace {
    constexpr float SHORTEST = 0.01f;    // shortest phase in seconds
    const PropertyId MODE = "_SceneMaskMode", RADIUS = "_Radius", ALPHA = "_Alpha";
}

void SceneMaskEffect::Init() { Shader::globals.SetFloat(MODE, 0); }

void SceneMaskEffect::Play(float fadeInTime, float persistTime, float fadeOutTime) {
    CheckMaskQuadGO();
    mStartTime = Time::now();
    mFadeInTime = std::max(fadeInTime, SHORTEST);
    mPersistTime = persistTime;
    mFadeOutTime = std::max(fadeOutTime, SHORTEST);
    Shader::globals.SetFloat(MODE, 1);
    mIsPlaying = true;
}

void SceneMaskEffect::CheckMaskQuadGO() {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return;
    if (!mQuadGO) {
        mQuadGO = CreatePrimitive(Primitive::Quad);
        mQuadGO->name = "scene_mask_quad";
        mQuadMR = mQuadGO->GetComponent<Renderer>();
        mQuadMR->set_sharedMaterial(Make<Material>(LoadShader(maskShaderPath)));    // without the shader it isn't drawn
        mQuadMR->sharedMaterial()->SetFloat(RADIUS, 1);
    }
    float height = 2 * std::tan(camera->fieldOfView * 0.5f / DEGREES);
    Transform& quad = mQuadGO->transform;
    quad.SetParent(&camera->transform(), false);
    quad.set_localPosition({0, 0, 1});
    quad.set_localRotation({});
    quad.set_localScale({camera->aspect() * height, height, 1});
    mQuadGO->SetActive(true);
}

void SceneMaskEffect::Stop() {
    if (!mQuadGO) return;
    mQuadGO->SetActive(false);
    Shader::globals.SetFloat(MODE, 0);
    mIsPlaying = false;
}

void SceneMaskEffect::Loop() {
    if (!mIsPlaying || !mQuadMR) return;
    float time = float(Time::now() - mStartTime);
    Material& material = *mQuadMR->sharedMaterial();
    if (time < mFadeInTime + mPersistTime) {
        material.SetFloat(RADIUS, 1 - std::clamp(time / mFadeInTime, 0.0f, 1.0f));
        material.SetFloat(ALPHA, 1);
    } else if (time < mFadeInTime + mPersistTime + mFadeOutTime) {
        material.SetFloat(ALPHA, 1 - std::min((time - mFadeInTime - mPersistTime) / mFadeOutTime, 1.0f));
    } else Stop();
}

void SceneMaskEffect::Clear() {
    Destroy(mQuadGO.get());
    mQuadGO = {};
    mQuadMR = {};
    mIsPlaying = false;
}

}
