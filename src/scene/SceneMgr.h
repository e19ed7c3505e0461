#pragma once
#include <vector>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "context/BaseMgr.h"
#include "core/BaseTween.h"
#include "engine/drawing/Material.h"
#include "engine/physics/Physics.h"

namespace Orvane {

class MeshRenderer;

// Keeps the hero visible: objects between the hero and the camera fade, and come back afterwards.
class SceneMgr : public BaseMgr {
public:
    enum class DitherFadeType { FadeIn, FadeOut };
    static constexpr float ditherFadeTime = 0.5f;      // seconds in which the alpha changes by 1
    static constexpr float ditherFadeAlpha = 0.35f;    // alpha of faded objects

    explicit SceneMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "SceneMgr") {}
    void OnUninit() override { Clear(); }
    void OnLoop() override { UpdateCameraRaycast(); }
    void OnAfter() override { Clear(); }

    void DitherFade(MeshRenderer* renderer, DitherFadeType type);

private:
    struct Fade {
        Ref<MeshRenderer> renderer;
        // Its materials before it faded; put back afterwards, so that it is drawn together with others again.
        std::vector<Asset<Material>> shared;
        Ref<BaseTween> tween;    // false once it has ended
        bool isOut = false;
    };
    void UpdateCameraRaycast();
    void Clear();    // shows all objects as before, at once
    void Restore(Fade& fade);
    void OnFadedIn(ValueList args);

    std::vector<RaycastHit> mHits;
    std::vector<MeshRenderer*> mCameraRaycastRenderers;    // renderers between the hero and the camera in this frame
    std::vector<Fade> mDitherTweens;
};

}
