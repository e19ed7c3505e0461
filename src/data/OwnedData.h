#pragma once
#include "data/FightData.h"

namespace Orvane {

// Base of pets and followers. Settings say whether they and their effects are shown; the effects of the hero's are
// always shown.
template <class Base> class OwnedData : public Base {
public:
    using Base::Base;
    virtual int64_t belongID() const = 0;    // the owner
    bool isShowEffect() const override { return mIsShowEffect; }
    void set_isShowEffect(bool isShown) override { this->ChangeShowEffect(mIsShowEffect, isShown); }
    bool isCanShow() const { return mIsCanShow; }
    void set_isCanShow(bool isShown) { mIsCanShow = isShown; }
    bool isAirWarShow() const { return mIsAirWarShow; }
    void set_isAirWarShow(bool isShown) { mIsAirWarShow = isShown; }

    bool mIsCanShow = true, mIsShowEffect = true;
    bool mIsAirWarShow = true;

protected:
    void TakeSettings();
};

}
