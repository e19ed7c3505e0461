#pragma once
#include <memory>
#include <vector>

#include "core/BaseTween.h"
#include "engine/Transform.h"

namespace Orvane {

class Material;
class GPUSkinningAnimation;
class SkinComponentEx;
struct GPUSkinningClip;

// One of a crowd: what it plays, and how it looks. It goes back to the pool of its SkinGroup.
struct SkinObject : Living {
    int64_t entityId = 0;
    int32_t model = 0;
    SkinComponentEx* batch = nullptr;    // who draws it
    Ref<Transform> transform;            // of the entity's model

    bool visible = true;      // the main camera sees it
    bool isHidden = false;    // its model is hidden
    bool isFading = false;
    bool isFaded = false;    // a fade to 0 has ended: it isn't seen until the next one begins
    bool IsShown() const { return visible && !isHidden && !isFaded; }

    int32_t clipIndex = -1;    // -1: it plays none, and stands as the first clip begins
    float time = 0;            // seconds since the clip began
    int32_t frame = 0;
    int32_t lastClipIndex = -1;    // the clip that fades out; -1: none
    float lastPlayedTime = 0;
    float crossFadeTime = 0, crossFadeProgress = 0;    // seconds: the length of the fade, and how much has passed

    Vector4 rimColor;
    float rimPower = 0, rimIntensity = 0, alpha = 1;

    std::vector<Ref<Transform>> joints;         // one for each exposed bone
    int32_t jointClip = -1, jointFrame = -1;    // where they stand
    std::shared_ptr<BaseTween> effect;          // that changes its look
    Ref<BaseTween> runningEffect;               // false once it has ended

    void Reset();                              // as new, but for entity and model
    void TakeRim(const Material& material);    // what the material has of it
    void ConstructJoints(const GPUSkinningAnimation& animation);
    void UpdateJoints(const GPUSkinningClip& clip);
    void EndEffect();
    GPUSkinningClip* GetPlayingClip() const;    // null: none
};

}
