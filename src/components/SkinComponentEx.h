#pragma once
#include <memory>
#include <vector>

#include "components/SkinComponent.h"
#include "components/SkinObject.h"
#include "engine/drawing/CullingGroup.h"
#include "resources/ShaderType.h"

namespace Orvane {

class CommandBuffer;

// A batch: draws in one call all instances of a model that are on one layer and drawn in the same way. The default
// batch of a model owns batches for other looks: Rim for hit flashes, PureTextureForceTransparent for fades.
class SkinComponentEx : public Living {
public:
    struct Skin {    // the fields of a SkinComponent; the assets may be unloaded while the batch has no instances
        Asset<GPUSkinningAnimation> anim;
        Asset<Mesh> mesh;
        Asset<Material> material;
    };

    void Init(ShaderType type, int32_t layer, int32_t model);
    void Bind(const Skin& skin);
    void Dispose();    // also disposes the batches for other looks; returns them to the pool

    ShaderType type() const { return mType; }
    int32_t model() const { return mModel; }
    const Skin& skin() const { return mSkin; }
    GPUSkinningAnimation* anim() const { return mSkin.anim.get(); }
    const Asset<Material>& material() const { return mMaterial; }    // a copy that belongs to the batch
    SkinComponentEx& GetExtra(ShaderType type);    // the batch for another look; created when it is first asked for

    bool Add(const std::shared_ptr<SkinObject>& object);    // false if it is full; logs an error
    void Remove(const SkinObject& object);
    bool MoveObject(SkinObject& object, SkinComponentEx& to);    // false if `to` is full
    const std::vector<std::shared_ptr<SkinObject>>& objects() const { return mObjects; }
    size_t TotalObjectCount() const;    // includes the batches for other looks

    GPUSkinningClip* PlayAnimation(SkinObject& object, const std::string& motion, float fadeLength);
    void Update();    // once a frame: moves the motions on, places the joints and collects what the camera sees
    void Render(CommandBuffer& buffer, const Camera& camera) const;
    void UpdateCamera();    // called when the main camera has changed

    double releaseTime = 0;    // game time from which it may be released because it has no instances; 0: it has some

private:
    void OnCullingChanged(CullingGroup::Event event);
    Sphere SphereOf(const SkinObject& object) const;
    void UpdateSpheres();
    void DrawAll(CommandBuffer& buffer, int32_t layer) const;

    ShaderType mType = ShaderType::Default;
    int32_t mLayer = 0, mModel = 0;
    Skin mSkin;
    Asset<Material> mMaterial;
    bool mUsesRim = false, mUsesAlpha = false;    // its material has rim light, and a transparency
    SkinComponentEx* mMain = nullptr;             // the default batch, also in the default batch itself
    std::vector<std::shared_ptr<SkinComponentEx>> mExtras;

    std::vector<std::shared_ptr<SkinObject>> mObjects;
    std::unique_ptr<CullingGroup> mCullingGroup;    // null: all instances are drawn
    std::vector<Sphere> mSpheres;
    float mRadius = 0;

    // Values for the shader, for each visible instance, in the order of mObjects.
    std::vector<Matrix4> mWorld;
    std::vector<Vector4> mFrameIndex, mFrameIndexCrossFade, mRimColor;
    std::vector<float> mRimPower, mRimIntensity, mAlpha;
    size_t mVisibleCount = 0;
};

}
