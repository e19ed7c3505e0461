#pragma once
#include <array>
#include <map>

#include "components/SkinGroup.h"
#include "core/VxSingleton.h"

namespace Orvane {

// Draws crowds: entities whose models have a SkinComponent, all of one model at once. Their animation components register
// them; scripts can flash and fade them, and keep spare models here.
class SkinManager : public VxSingleton<SkinManager> {
public:
    void Init() override;
    void Loop() override;
    void Uninit() override;
    void DoClean() override;    // no crowd stays

    // Layers "Entity" and "ModelRT" have crowds. Null: another layer, no SkinComponent, known already, or too many.
    SkinObject* Register(int64_t entity, int32_t model, SceneObject* target, int32_t layer);
    void RemoveEntity(int64_t entity);
    SkinObject* GetSkinObject(int64_t entity);    // null also while it flashes or fades
    GPUSkinningClip* PlayAnimation(SkinObject* obj, const std::string& motion, float fadeLength);    // null: none
    void PlayAnimation(int64_t entityId, const std::string& motion, float fade);
    GPUSkinningAnimation* GetAnimation(int32_t model) const;                     // null: there is no such crowd
    GPUSkinningClip* GetClip(int32_t model, int32_t clipIndex) const;            // null: none
    GPUSkinningClip* GetClip(int32_t model, const std::string& motion) const;    // null: none

    // False: no such entity in a crowd. A new effect ends the former one; who fades doesn't flash.
    bool SetAlphaEffect(int64_t eid, float target, float duration);
    bool SetRimEffect(int64_t eid, float r, float g, float b, float power, float intensity, float duration);
    void UpdateMaterial(int64_t entityId, int32_t propertyIndex, float value);
    void ResetMaterial(int64_t entityId);    // its effect is over

    void DrawMonster(Camera* camera);    // in this frame
    void DrawMonsterRT();                // for the cameras that were registered
    void RegisterCamera(Camera* camera);

    // Spare models for the scripts. They are kept for 30 s, or for good.
    bool Recycle(int32_t model, SceneObject* object);    // false: it is for no crowd
    SceneObject* Reuse(int32_t model);                   // null: there is none
    std::vector<int32_t> SetPersistModels(
        std::vector<int32_t> models);    // kept for good; gives those that no longer are

    // For trying things out from the scripts.
    void AddEntity();    // a scene with one monster
    void PlayAni();      // `motion`, on `onlyOne`
    void NextFrame();
    void PrevFrame();
    Ref<SkinObject> onlyOne;    // registered last
    std::string motion;

    static inline int32_t shaderPropID_GPUSkinning_TextureMatrix = -1;
    static inline int32_t shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame = 0;
    static inline int32_t shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation = 0;
    static inline int32_t shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade = 0;
    static inline int32_t shaderPropID_GPURimColor = 0;
    static inline int32_t shaderPropID_GPURimPower = 0;
    static inline int32_t shaderPropID_GPURimIntensity = 0;
    static inline int32_t shaderPropID_GPUAlpha = 0;
    static inline int32_t LimitMax = 128;     // instances of one batch; 1023 once the manager is there
    static inline Matrix4 InvisibleMatrix;    // of one whose model has gone
    std::shared_ptr<ObjectPool<SkinComponentEx>> SkinPools = std::make_shared<ObjectPool<SkinComponentEx>>();

private:
    struct ModelPair {
        Ref<SceneObject> gameObject;
        double releaseTime;    // game time
    };
    void OnRoleRemove(int64_t entity) { RemoveEntity(entity); }
    void OnMainCameraChanged(ValueList);
    void ReleaseUnused();
    template <class F> auto FirstOf(F&& ask) const;

    std::vector<SkinGroup> mSkinGroups;
    std::vector<int32_t> mModels;                                      // that have a crowd; only for ReleaseUnused
    std::map<int32_t, std::vector<Ref<SceneObject>>> mPersistPools;    // by model; each persistent one has a list
    std::map<int32_t, std::vector<ModelPair>> mCommonPools;
    int32_t mReleaseCount = 0;    // loops since the last release
    std::vector<Ref<Camera>> mCameras;
};

}
