#include "engine/objects/TransformWatch.h"

namespace Orvane {

void TransformWatch::Watch(Transform& transform) {
    Unwatch();
    mTransform = &transform;
    mNext = transform.mWatches;
    transform.mWatches = this;
    transform.MarkWatched();
    Changed();
}

void TransformWatch::Unwatch() {
    if (!mTransform) return;
    TakeOff();
    TransformWatch** at = &mTransform->mWatches;
    while (*at != this) at = &(*at)->mNext;
    *at = mNext;
    mTransform = nullptr;
}

void TransformWatch::Changed() {
    if (!mTransform || mPlace != NOWHERE) return;
    mPlace = mList.size();
    mList.push_back(this);
}

void TransformWatch::TakeOff() {
    if (mPlace == NOWHERE) return;
    mList[mPlace] = mList.back();
    mList[mPlace]->mPlace = mPlace;
    mList.pop_back();
    mPlace = NOWHERE;
}

}
