#pragma once
#include <array>
#include <map>

#include "components/SkinGroup.h"
#include "core/VxSingleton.h"

namespace Orvane {

// Draws entities whose models have a SkinComponent, all instances of a model in one call. VxAnimation registers them.
// Scripts can let them flash and fade, and can keep unused model objects here.
class SkinManager : public VxSingleton<SkinManager> {
public:
    void Init() override;
    void Loop() override;
    void Uninit() override;
    void DoClean() override;    // releases all batches

    // Only for the layers "Entity" and "ModelRT". Null: another layer, no SkinComponent, registered already, or the
    // batch is full.
    SkinObject* Register(int64_t entity, int32_t model, SceneObject* target, int32_t layer);
    void RemoveEntity(int64_t entity);
    SkinObject* GetSkinObject(int64_t entity);    // null without an instance, also while it flashes or fades
    // Null: it has no such motion.
    GPUSkinningClip* PlayAnimation(SkinObject* obj, const std::string& motion, float fadeLength);
    void PlayAnimation(int64_t entityId, const std::string& motion, float fade);
    GPUSkinningAnimation* GetAnimation(int32_t model) const;                     // null: no batch for that model
    GPUSkinningClip* GetClip(int32_t model, int32_t clipIndex) const;            // null: no such motion
    GPUSkinningClip* GetClip(int32_t model, const std::string& motion) const;    // null: no such motion

    // False: the entity has no instance. A new effect ends the last one; an instance that fades can't flash.
    bool SetAlphaEffect(int64_t eid, float target, float duration);
    bool SetRimEffect(int64_t eid, float r, float g, float b, float power, float intensity, float duration);
    void UpdateMaterial(int64_t entityId, int32_t propertyIndex, float value);
    void ResetMaterial(int64_t entityId);    // called when its effect has ended

    void DrawMonster(Camera* camera);    // draws all batches for this camera in the current frame
    void DrawMonsterRT();                // the same for the cameras that were registered
    void RegisterCamera(Camera* camera);

    // Unused model objects that scripts give back and take again. They are kept for 30 s; those of persistent models
    // until SetPersistModels drops them.
    bool Recycle(int32_t model, SceneObject* object);    // false: the object has no SkinComponent
    SceneObject* Reuse(int32_t model);                   // null: there is none
    // Sets the persistent models; returns those that no longer are persistent.
    std::vector<int32_t> SetPersistModels(std::vector<int32_t> models);

    // For tests from scripts.
    void AddEntity();    // loads a scene with one monster
    void PlayAni();      // plays `motion` on `onlyOne`
    void NextFrame();
    void PrevFrame();
    Ref<SkinObject> onlyOne;    // the instance that was registered last
    std::string motion;

    static inline int32_t shaderPropID_GPUSkinning_TextureMatrix = -1;
    static inline int32_t shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame = 0;
    static inline int32_t shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation = 0;
    static inline int32_t shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade = 0;
    static inline int32_t shaderPropID_GPURimColor = 0;
    static inline int32_t shaderPropID_GPURimPower = 0;
    static inline int32_t shaderPropID_GPURimIntensity = 0;
    static inline int32_t shaderPropID_GPUAlpha = 0;
    static inline int32_t LimitMax = 128;     // most instances of one batch; Init sets it to 1023
    static inline Matrix4 InvisibleMatrix;    // matrix of an instance whose model object is gone: draws nothing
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
    std::vector<int32_t> mModels;    // models that have a batch; filled only in ReleaseUnused
    // By model id; each persistent model has an entry.
    std::map<int32_t, std::vector<Ref<SceneObject>>> mPersistPools;
    std::map<int32_t, std::vector<ModelPair>> mCommonPools;
    int32_t mReleaseCount = 0;    // frames since ReleaseUnused was called last
    std::vector<Ref<Camera>> mCameras;
};

}
