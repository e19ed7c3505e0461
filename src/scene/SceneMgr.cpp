/*
 * Casts rays between the main camera and the hero in each frame, fades out the renderers they hit
 * and fades in those no longer hit. DitherFade starts both changes on a renderer's own copy of its
 * material, while a record in mDitherTweens keeps the shared ones. OnFadedIn puts these back and
 * drops the record when a fade-in ends; Clear does the same at once for all records.
 */
#include "scene/SceneMgr.h"

#include <algorithm>

#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/ComposeTween.h"
#include "core/EffectHelper.h"
#include "core/MaterialTween.h"
#include "data/BaseCoreData.h"
#include "data/HeroData.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    const PropertyId DITHER("_Dither");

    // Tests the shared material, because material() would make a copy for every renderer that is
    // merely looked at.
    bool CanFade(const MeshRenderer* renderer) {
        auto material = renderer ? renderer->sharedMaterial() : Asset<Material>();
        return material && material->Has(DITHER);
    }
}

void SceneMgr::UpdateCameraRaycast() {
    Camera* camera = GlobalContext::mainCamera();
    HeroData* hero = SceneHelper::GetHeroData();
    if (!camera || !hero) return;
    Vector3 from = camera->transform().position(), to = hero->coreData->position();
    float distance = Distance(from, to);
    Vector3 direction = Normalized(to - from);
    static const uint32_t LAYERS = LayerMask({"Default", "ModelNormal"});

    mCameraRaycastRenderers.clear();
    auto collect = [&](const Ray& ray) {
        Physics::RaycastAll(ray, mHits, distance, LAYERS);
        for (auto& hit : mHits) {
            auto* renderer = hit.collider->object().GetComponent<MeshRenderer>();
            // Both rays can hit the same object, so each renderer is listed once.
            if (CanFade(renderer) && !std::ranges::count(mCameraRaycastRenderers, renderer))
                mCameraRaycastRenderers.push_back(renderer);
        }
    };
    collect({from, direction});
    collect({to, -direction});    // a ray hits surfaces only from their front

    for (MeshRenderer* renderer : mCameraRaycastRenderers) {
        auto known = std::ranges::find_if(mDitherTweens, [&](auto& fade) { return fade.renderer.get() == renderer; });
        // A renderer already on its way out is left alone, or its tween would restart in each
        // frame. One that is fading in is turned round.
        if (known == mDitherTweens.end() || !known->isOut) DitherFade(renderer, DitherFadeType::FadeOut);
    }
    for (size_t i = 0; i < mDitherTweens.size(); ++i) {
        MeshRenderer* renderer = mDitherTweens[i].renderer.get();
        if (renderer && mDitherTweens[i].isOut && !std::ranges::count(mCameraRaycastRenderers, renderer))
            DitherFade(renderer, DitherFadeType::FadeIn);
    }
    std::erase_if(mDitherTweens, [](auto& fade) { return !fade.renderer; });
}

void SceneMgr::DitherFade(MeshRenderer* renderer, DitherFadeType type) {
    if (!CanFade(renderer)) return;
    auto fade = std::ranges::find_if(mDitherTweens, [&](auto& known) { return known.renderer.get() == renderer; });
    if (fade == mDitherTweens.end()) {
        // The shared materials must be saved before material() below replaces them with a copy.
        mDitherTweens.push_back({renderer, renderer->sharedMaterials(), {}, false});
        fade = mDitherTweens.end() - 1;
    }
    // Otherwise the old tween would keep changing the same value against the new one.
    if (fade->tween) fade->tween->Stop();
    fade->isOut = type == DitherFadeType::FadeOut;

    Asset<Material> material = renderer->material();    // material() makes a copy for this renderer
    material->EnableKeyword("DITHER");
    float now = material->GetFloat(DITHER), target = fade->isOut ? ditherFadeAlpha : 1;
    auto change = EffectHelper::CreateTween<MaterialTween>();
    // Time follows the remaining distance: from 1 to 0.35 takes 0.65 * 0.5 = 0.325 s, and turning
    // back at 0.6 takes 0.4 * 0.5 = 0.2 s.
    change->SetParam(material, DITHER, now, target, std::abs(target - now) * ditherFadeTime, EaseType::Linear);
    auto sequence = EffectHelper::CreateTween<SequenceTween>();
    sequence->Append(change);
    // Only a fade-in ends the record; a faded object still needs its saved materials.
    if (!fade->isOut)
        sequence->AppendOneParamCallback(Bind<&SceneMgr::OnFadedIn>(this), Value(Ref<MeshRenderer>(renderer)));
    fade->tween = sequence.get();
    EffectHelper::ExecuteTween(sequence);
}

void SceneMgr::OnFadedIn(ValueList args) {
    auto* renderer = args.empty() ? nullptr : args[0].As<MeshRenderer>();
    for (size_t i = 0; i < mDitherTweens.size(); ++i) {
        // Without the null test, a destroyed renderer would match any record whose renderer is
        // gone too.
        if (!renderer || mDitherTweens[i].renderer.get() != renderer) continue;
        Restore(mDitherTweens[i]);
        mDitherTweens.erase(mDitherTweens.begin() + int64_t(i));
        return;
    }
}

void SceneMgr::Restore(Fade& fade) {
    if (fade.renderer) fade.renderer->set_sharedMaterials(fade.shared);
}

void SceneMgr::Clear() {
    // The list is emptied before the loop, so nothing called from it finds a record that is being
    // undone.
    for (auto& fade : std::exchange(mDitherTweens, {})) {
        if (fade.tween) fade.tween->Stop();
        Restore(fade);
    }
    mCameraRaycastRenderers.clear();
}

}
