#pragma once
#include "data/FightData.h"

namespace Orvane {

// A pet or follower: whether it and its effects are shown is a matter of the settings, except for the hero's effects.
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
