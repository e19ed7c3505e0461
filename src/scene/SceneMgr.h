#pragma once
#include <vector>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "core/BaseTween.h"
#include "engine/Material.h"
#include "engine/Physics.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class MeshRenderer;

// Keeps the hero in sight: what stands between him and the camera fades, and comes back.
class SceneMgr : public BaseMgr {
public:
    enum class DitherFadeType { FadeIn, FadeOut };
    static constexpr float ditherFadeTime = 0.5f;      // seconds for a change by 1
    static constexpr float ditherFadeAlpha = 0.35f;    // of what has faded

    explicit SceneMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "SceneMgr") {}
    void OnUninit() override { Clear(); }
    void OnLoop() override { UpdateCameraRaycast(); }
    void OnAfter() override { Clear(); }

    void DitherFade(MeshRenderer* renderer, DitherFadeType type);

private:
    struct Fade {
        Ref<MeshRenderer> renderer;
        Asset<Material> shared;    // before it faded; given back, so that it is drawn together with others again
        Ref<BaseTween> tween;      // false once it has ended
        bool isOut = false;
    };
    void UpdateCameraRaycast();
    void Clear();    // all stand there as before, at once
    void Restore(Fade& fade);
    void OnFadedIn(ValueList args);

    std::vector<RaycastHit> mHits;
    std::vector<MeshRenderer*> mCameraRaycastRenderers;    // in the way in this frame
    std::vector<Fade> mDitherTweens;
};

}
