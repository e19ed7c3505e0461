#include "components/SkinComponentEx.h"

#include <algorithm>

#include "components/SkinManager.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/drawing/CommandBuffer.h"
#include "engine/drawing/Light.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

namespace {
    // Moves the time of a clip on and returns the frame. A looping clip starts again, others keep their last frame.
    int32_t Advance(const GPUSkinningClip& clip, float& time, float seconds) {
        time += seconds;
        int32_t frame = clip.FrameAt(time);
        if (frame < clip.frames) return frame;
        if (clip.wrapMode != WrapMode::Loop) return std::max(clip.frames - 1, 0);
        time = 0;
        return 0;
    }

    const char* ShaderOf(ShaderType type) {    // null: the shader of the model's material stays
        switch (type) {
            case ShaderType::Rim: return "Shader/Orvane/Role/VxCharacter.shader";
            case ShaderType::PureTextureForceTransparent:
                return "Shader/Orvane/PureTexture/PureTextureForceTransparent_gpu.shader";
            default: return nullptr;
        }
    }

    const Light* FirstSunOf(int32_t layer) {
        for (const Light* light : Light::all())
            if (light->type == Light::Directional && light->cullingMask >> layer & 1) return light;
        return nullptr;
    }

    template <class T> std::string TextOf(const Asset<T>& asset) { return asset ? asset->name : "null"; }
}

void SkinComponentEx::Init(ShaderType type, int32_t layer, int32_t model) {
    mType = type;
    mLayer = layer;
    mModel = model;
    mMain = this;
    releaseTime = 0;
    if (layer != Layer("Entity")) return;
    mCullingGroup = std::make_unique<CullingGroup>();
    mCullingGroup->onStateChanged = Orvane::Bind<&SkinComponentEx::OnCullingChanged>(this);
    UpdateCamera();
}

void SkinComponentEx::Bind(const Skin& skin) {
    mSkin = skin;
    if (skin.anim) skin.anim->Prepare();
    if (skin.mesh) {
        skin.mesh->RecalculateBounds();
        Vector3 extents = skin.mesh->bounds().extents;
        // Larger than the mesh at rest, since motions reach further.
        mRadius = 4 * std::max({extents.x, extents.y, extents.z});
    }
    mMaterial = {};
    if (skin.material) {
        mMaterial = Make<Material>(*skin.material);
        if (const char* path = ShaderOf(mType))
            if (auto shader = GlobalContext::resMgr->GetShaderByPath(path)) mMaterial->set_shader(shader);
        mMaterial->enableInstancing = true;
        mMaterial->EnableKeyword("GPUSKIN");
        if (mType != ShaderType::PureTextureForceTransparent)
            mMaterial->EnableKeyword("ROOTOFF_BLENDON_CROSSFADEROOTOFF");
    }
    mUsesRim = mMaterial && mMaterial->Has("_RimColor");
    mUsesAlpha = mMaterial && mMaterial->Has("_Alpha");
    for (auto& extra : mExtras) extra->Bind(skin);
}

void SkinComponentEx::Dispose() {
    for (auto& extra : mExtras) {
        extra->Dispose();
        GlobalContext::skinManager->SkinPools->Release(extra);
    }
    mExtras.clear();
    mObjects.clear();
    mCullingGroup = nullptr;
    mSkin = {};
    mMaterial = {};
    mVisibleCount = 0;
}

SkinComponentEx& SkinComponentEx::GetExtra(ShaderType type) {
    if (type == mType) return *this;
    if (mMain != this) return mMain->GetExtra(type);
    for (auto& extra : mExtras)
        if (extra->mType == type) return *extra;
    auto& extra = mExtras.emplace_back(GlobalContext::skinManager->SkinPools->Get());
    extra->Init(type, mLayer, mModel);
    extra->mMain = this;
    extra->Bind(mSkin);
    return *extra;
}

bool SkinComponentEx::Add(const std::shared_ptr<SkinObject>& object) {
    if (mObjects.size() >= std::min(size_t(std::max(SkinManager::LimitMax, 0)), CommandBuffer::MAX_INSTANCES)) {
        LogHelper::Error("已到达绘制上限");    // "the limit for drawing is reached"
        return false;
    }
    mObjects.push_back(object);
    object->batch = this;
    UpdateSpheres();
    return true;
}

void SkinComponentEx::Remove(const SkinObject& object) {
    std::erase_if(mObjects, [&](auto& known) { return known.get() == &object; });
    UpdateSpheres();
}

bool SkinComponentEx::MoveObject(SkinObject& object, SkinComponentEx& to) {
    auto found = std::find_if(mObjects.begin(), mObjects.end(), [&](auto& known) { return known.get() == &object; });
    if (found == mObjects.end() || !to.Add(*found)) return false;
    Remove(object);
    return true;
}

size_t SkinComponentEx::TotalObjectCount() const {
    size_t count = mObjects.size();
    for (auto& extra : mExtras) count += extra->mObjects.size();
    return count;
}

GPUSkinningClip* SkinComponentEx::PlayAnimation(SkinObject& object, const std::string& motion, float fadeLength) {
    int32_t index = anim() ? anim()->Find(motion) : -1;
    if (index < 0) {
        LogHelper::Warning(motion + " not exist");
        return nullptr;
    }
    bool isFading = fadeLength > 0 && index != object.clipIndex;
    if (isFading) {
        object.crossFadeProgress = 0;
        object.crossFadeTime = fadeLength;
    }
    object.lastClipIndex = isFading ? object.clipIndex : -1;
    object.lastPlayedTime = isFading ? object.time : 0;
    object.clipIndex = index;
    object.time = 0;
    object.frame = 0;
    return anim()->Clip(index);
}

Sphere SkinComponentEx::SphereOf(const SkinObject& object) const {
    return {object.transform ? object.transform->position() : Vector3(), mRadius};
}

void SkinComponentEx::UpdateSpheres() {
    if (!mCullingGroup) return;
    mSpheres.resize(mObjects.size());
    // An instance may have another index than in the last frame.
    for (size_t i = 0; i < mObjects.size(); ++i) mSpheres[i] = SphereOf(*mObjects[i]);
    mCullingGroup->SetBoundingSpheres(mSpheres.data());
    mCullingGroup->SetBoundingSphereCount(mObjects.size());
}

void SkinComponentEx::UpdateCamera() {
    if (mCullingGroup) mCullingGroup->targetCamera = GlobalContext::mainCamera();
    for (auto& extra : mExtras) extra->UpdateCamera();
}

void SkinComponentEx::OnCullingChanged(CullingGroup::Event event) {
    if (event.index < mObjects.size()) mObjects[event.index]->visible = event.hasBecomeVisible;
}

void SkinComponentEx::Update() {
    GPUSkinningAnimation* anim = this->anim();
    if (!anim || anim->clips().empty()) return;
    const float delta = Time::delta();
    const size_t count = mObjects.size();
    if (mWorld.size() < count) {
        mWorld.resize(count);
        for (auto* list : {&mFrameIndex, &mFrameIndexCrossFade, &mRimColor}) list->resize(count);
        for (auto* list : {&mRimPower, &mRimIntensity, &mAlpha}) list->resize(count);
    }
    size_t slot = 0;
    for (size_t i = 0; i < count; ++i) {
        SkinObject& object = *mObjects[i];
        const Transform* transform = object.transform.get();
        if (mCullingGroup) mSpheres[i] = SphereOf(object);

        GPUSkinningClip* clip = anim->Clip(object.clipIndex);
        if (clip) object.frame = Advance(*clip, object.time, delta);
        float firstPixel = float((clip ? *clip : anim->clips()[0]).pixelSegmentation);
        Vector4 now(float(object.frame), firstPixel, float(mLayer), 0), last(float(object.frame), firstPixel, 0, 0);
        GPUSkinningClip* lastClip = anim->Clip(object.lastClipIndex);
        if (lastClip && object.crossFadeTime > 0 && object.crossFadeProgress <= object.crossFadeTime) {
            int32_t frame = Advance(*lastClip, object.lastPlayedTime, delta);
            last = {float(frame), float(lastClip->pixelSegmentation),
                    std::min(object.crossFadeProgress / object.crossFadeTime, 1.0f), 0};
            object.crossFadeProgress += delta;
        } else {
            object.lastClipIndex = -1;
        }
        if (clip) object.UpdateJoints(*clip);
        if (!object.IsShown()) continue;

        mWorld[slot] = transform ? transform->localToWorld() : SkinManager::InvisibleMatrix;
        mFrameIndex[slot] = now;
        mFrameIndexCrossFade[slot] = last;
        if (mUsesRim) {
            mRimColor[slot] = object.rimColor;
            mRimPower[slot] = object.rimPower;
            mRimIntensity[slot] = object.rimIntensity;
        }
        if (mUsesAlpha) mAlpha[slot] = object.alpha;
        ++slot;
    }
    mVisibleCount = slot;
    for (auto& extra : mExtras) extra->Update();
}

void SkinComponentEx::Render(CommandBuffer& buffer, const Camera& camera) const {
    // A camera on one of these two layers (for previews) draws to its own layer.
    int32_t own = camera.object().layer();
    int32_t layer = own == Layer("Entity") || own == Layer("ModelRT") ? own : mLayer;
    if (!(camera.cullingMask >> layer & 1)) return;
    if (mVisibleCount > 0 && mMaterial && anim()) {
        if (!mSkin.mesh) {
            LogHelper::Error("mesh:" + TextOf(mSkin.mesh));
            LogHelper::Error("material:" + TextOf(mMaterial));
            LogHelper::Error("anim:" + TextOf(mSkin.anim));
            return LogHelper::Error("Error!!!!!");
        }
        if (anim()->texture()) DrawAll(buffer, layer);
    }
    for (auto& extra : mExtras) extra->Render(buffer, camera);
}

void SkinComponentEx::DrawAll(CommandBuffer& buffer, int32_t layer) const {
    static auto& property = *new PropertyBlock;
    property.Clear();
    const Asset<Texture2D>& texture = anim()->texture();
    property.SetTexture(SkinManager::shaderPropID_GPUSkinning_TextureMatrix, texture);
    property.SetVector(SkinManager::shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame,
                       {float(texture->width()), float(texture->height()), float(anim()->bones() * 3), 0});
    auto seen = [&](auto& list) { return std::span(list.data(), mVisibleCount); };
    property.SetVectors(SkinManager::shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation, seen(mFrameIndex));
    property.SetVectors(SkinManager::shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade,
                        seen(mFrameIndexCrossFade));
    if (mUsesRim) {
        property.SetVectors(SkinManager::shaderPropID_GPURimColor, seen(mRimColor));
        property.SetFloats(SkinManager::shaderPropID_GPURimPower, seen(mRimPower));
        property.SetFloats(SkinManager::shaderPropID_GPURimIntensity, seen(mRimIntensity));
    }
    if (mUsesAlpha) property.SetFloats(SkinManager::shaderPropID_GPUAlpha, seen(mAlpha));

    static const PropertyId lightColor("_LightColor0"), lightPlace("_WorldSpaceLightPos0");
    const Light* sun = FirstSunOf(layer);
    buffer.SetGlobalVector(lightColor, sun ? sun->color.ToVector() * sun->intensity : Vector4(1));
    buffer.SetGlobalVector(lightPlace, sun ? Vector4(-sun->transform().forward(), 0) : Vector4(0, 0, 1, 0));
    buffer.DrawMeshInstanced(mSkin.mesh, 0, mMaterial, 0, seen(mWorld), &property);
}

}
