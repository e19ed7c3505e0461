#pragma once
#include <memory>
#include <vector>

#include "core/BaseTween.h"
#include "engine/objects/Transform.h"

namespace Orvane {

class Material;
class GPUSkinningAnimation;
class SkinComponentEx;
struct GPUSkinningClip;

// One instance of a SkinComponentEx: its motion and its look. Pooled by SkinGroup.
struct SkinObject : Living {
    int64_t entityId = 0;
    int32_t model = 0;
    SkinComponentEx* batch = nullptr;    // the batch that draws it
    Ref<Transform> transform;            // transform of the entity's model

    bool visible = true;      // the main camera sees it
    bool isHidden = false;    // its model is hidden
    bool isFading = false;
    bool isFaded = false;    // a fade to alpha 0 has ended: it is invisible until the next fade begins
    bool IsShown() const { return visible && !isHidden && !isFaded; }

    int32_t clipIndex = -1;    // -1: no motion; it stands in the first frame of the first clip
    float time = 0;            // seconds since the clip began
    int32_t frame = 0;
    int32_t lastClipIndex = -1;    // the clip that fades out; -1: none
    float lastPlayedTime = 0;
    // Seconds: the length of the fade between clips, and how much of it has passed.
    float crossFadeTime = 0, crossFadeProgress = 0;

    Vector4 rimColor;
    float rimPower = 0, rimIntensity = 0, alpha = 1;

    std::vector<Ref<Transform>> joints;         // objects on which effects hang, one for each exposed bone
    int32_t jointClip = -1, jointFrame = -1;    // clip and frame in which they were placed last
    std::shared_ptr<BaseTween> effect;          // the flash or fade
    Ref<BaseTween> runningEffect;               // the same; false once it has ended

    void Reset();                              // sets all fields but entity and model back
    void TakeRim(const Material& material);    // copies the material's rim light
    void ConstructJoints(const GPUSkinningAnimation& animation);
    void UpdateJoints(const GPUSkinningClip& clip);
    void EndEffect();
    GPUSkinningClip* GetPlayingClip() const;    // null: none
};

}
