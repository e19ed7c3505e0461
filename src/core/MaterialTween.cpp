/*
 * Eases a float over time and writes it to a material or hands it to a callback. SetParam stores
 * the way through SetWay, and each Step takes its value from Next().
 */
#include "core/MaterialTween.h"

namespace Orvane {

void NumberTween::SetWay(float from, float to, float time, EaseType easeType) {
    mFrom = from;
    mTo = to;
    mTime = time;
    mEaseType = easeType;
}

float NumberTween::Next() {
    // Returns mTo itself at the end, so no rounding of the easing remains.
    return FinishAfter(mTime) ? mTo : TweenUtil::EaseValue(mEaseType, mFrom, mTo, Factor(mTime));
}

void MaterialTween::SetParam(Asset<Material> mat, PropertyId property, float from, float to, float time,
                             EaseType easeType) {
    mMat = std::move(mat);
    mProperty = property;
    SetWay(from, to, time, easeType);
}

void MaterialTween::Step() {
    // Next() is what notices the end of the time; where it isn't called, mFinished must be set
    // here.
    if (mMat && mMat->HasFloat(mProperty)) mMat->SetFloat(mProperty, Next());
    else mFinished = true;
}

void MaterialTween::Clear() {
    BaseTween::Clear();
    mMat = {};
}

void GpuMaterialTween::SetParam(int64_t entityId, int32_t property, float from, float to, float time,
                                EaseType easeType) {
    mEntityId = entityId;
    mPropertyIndex = property;
    SetWay(from, to, time, easeType);
}

void GpuMaterialTween::Clear() {
    BaseTween::Clear();
    onFinish = {};
    onChanged = {};
}

}
