#pragma once
#include "base/Delegate.h"
#include "core/BaseTween.h"
#include "core/TweenUtil.h"
#include "engine/drawing/Material.h"

namespace Orvane {

// Eases a number from one value to another.
class NumberTween : public BaseTween {
protected:
    using BaseTween::BaseTween;
    void SetWay(float from, float to, float time, EaseType easeType);
    float Next();    // the value of now; past its time the last one

private:
    float mFrom = 0, mTo = 0, mTime = 0;
    EaseType mEaseType = EaseType::Linear;
};

// Eases a number among a material's properties. Without the material or the property it is over at once.
class MaterialTween : public NumberTween {
public:
    static constexpr TweenType TYPE = TweenType::Material;
    MaterialTween() : NumberTween(TYPE) {}
    void SetParam(Asset<Material> mat, PropertyId property, float from, float to, float time, EaseType easeType);
    void Clear() override;

private:
    void Step() override;
    Asset<Material> mMat;
    PropertyId mProperty = 0;
};

// Eases a property of one entity in a GPU-skinned crowd: onChanged is called with each value, and has to set it.
class GpuMaterialTween : public NumberTween {
public:
    static constexpr TweenType TYPE = TweenType::GpuMaterial;
    GpuMaterialTween() : NumberTween(TYPE) {}
    void SetParam(int64_t entityId, int32_t property, float from, float to, float time, EaseType easeType);
    void OnFinished() override { onFinish(mEntityId); }
    void Clear() override;

    Delegate<void(int64_t entityId)> onFinish;
    Delegate<void(int64_t entityId, int32_t property, float value)> onChanged;

private:
    void Step() override { onChanged(mEntityId, mPropertyIndex, Next()); }
    int64_t mEntityId = 0;
    int32_t mPropertyIndex = 0;
};

}
