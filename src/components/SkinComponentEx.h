#pragma once
#include <memory>
#include <vector>

#include "components/ShaderType.h"
#include "components/SkinComponent.h"
#include "components/SkinObject.h"
#include "engine/CullingGroup.h"

namespace Orvane {

class CommandBuffer;

// Draws all of a crowd that share model, layer and look in one call. A model's default batch owns those of its other
// looks: Rim for hit flashes, PureTextureForceTransparent for fades.
class SkinComponentEx : public Living {
public:
    struct Skin {    // of a SkinComponent; its assets may be unloaded while the batch waits
        Asset<GPUSkinningAnimation> anim;
        Asset<Mesh> mesh;
        Asset<Material> material;
    };

    void Init(ShaderType type, int32_t layer, int32_t model);
    void Bind(const Skin& skin);
    void Dispose();    // with its other looks; back to the pool

    ShaderType type() const { return mType; }
    int32_t model() const { return mModel; }
    const Skin& skin() const { return mSkin; }
    GPUSkinningAnimation* anim() const { return mSkin.anim.get(); }
    const Asset<Material>& material() const { return mMaterial; }    // its own
    SkinComponentEx& GetExtra(ShaderType type);                      // that of another look, made when first asked for

    bool Add(const std::shared_ptr<SkinObject>& object);    // false, and an error: it is full
    void Remove(const SkinObject& object);
    bool MoveObject(SkinObject& object, SkinComponentEx& to);    // false: that one is full
    const std::vector<std::shared_ptr<SkinObject>>& objects() const { return mObjects; }
    size_t TotalObjectCount() const;    // with the other looks

    GPUSkinningClip* PlayAnimation(SkinObject& object, const std::string& motion, float fadeLength);
    void Update();    // in each frame: time, joints, and who is seen
    void Render(CommandBuffer& buffer, const Camera& camera) const;
    void UpdateCamera();    // the main camera is another one

    double releaseTime = 0;    // game time from which on it may go, since nobody needs it; 0: it is needed

private:
    void OnCullingChanged(CullingGroup::Event event);
    Sphere SphereOf(const SkinObject& object) const;
    void UpdateSpheres();
    void DrawAll(CommandBuffer& buffer, int32_t layer) const;

    ShaderType mType = ShaderType::Default;
    int32_t mLayer = 0, mModel = 0;
    Skin mSkin;
    Asset<Material> mMaterial;
    bool mUsesRim = false, mUsesAlpha = false;    // its material does
    SkinComponentEx* mMain = nullptr;             // the default one
    std::vector<std::shared_ptr<SkinComponentEx>> mExtras;

    std::vector<std::shared_ptr<SkinObject>> mObjects;
    std::unique_ptr<CullingGroup> mCullingGroup;    // null: all are seen
    std::vector<Sphere> mSpheres;
    float mRadius = 0;

    // Those that are seen, in the order of mObjects.
    std::vector<Matrix4> mWorld;
    std::vector<Vector4> mFrameIndex, mFrameIndexCrossFade, mRimColor;
    std::vector<float> mRimPower, mRimIntensity, mAlpha;
    size_t mVisibleCount = 0;
};

}
