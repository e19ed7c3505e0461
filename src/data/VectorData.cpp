#include "data/VectorData.h"

#include "context/SceneHelper.h"
#include "core/MathHelper.h"
#include "data/AroundGrid.h"
#include "engine/system/Time.h"

namespace Orvane {

void VectorData::SetPos(const Vector3& pos) {
    if (MathHelper::Vector3Equal(pos, mVector, POS_EPILON)) return;
    mVector = pos;
    OnMove();
    isNeedAysn = true;
    if (mAysn) Notify();
}

void VectorData::set_aysnState(bool state) {
    if (mAysn == state) return;
    mAysn = state;
    if (mAysn && isNeedAysn) Notify();
}

void VectorData::Notify() {
    DirtyData();
    isNeedAysn = false;
}

const VxKeyValues& VectorData::GetAysnPosData() {
    if (!mAysnData) {
        mAysnData->UpdateID(mID);
        for (int i = 0; i < 3; ++i) mAysnData->AddValue(mVector[i]);
    }
    mAysnData->UpdateValue(0, mID);
    for (int i = 0; i < 3; ++i) mAysnData->UpdateValue(i + 1, mVector[i]);
    return mAysnData->GetList();
}

void VectorData::Destroy() {
    mAysnData.Return();
    VxData::Destroy();
}

PosData::~PosData() {
    if (mGrid) mGrid->Remove(*this);
}

void PosData::OnMove() {
    if (mGrid) mGrid->Move(*this);
}

const std::vector<int64_t>& PosData::GetAroundList(float radius) {
    if (Time::now() - mAsynTime > CALC_INTERVAL) {
        mAroundList.clear();
        mAsynTime = Time::now();
        SceneHelper::CalcAroundList(this, radius);
    }
    return mAroundList;
}

void PosData::Destroy() {
    mAroundList.clear();
    VectorData::Destroy();
}

}
