#pragma once
#include "engine/system/Time.h"

namespace Orvane {

// Delays what the scripts are told, so that many changes make one message. Set() notes a change; Take() is asked in
// each frame and is true once, when more than `interval` seconds have passed since the last Set().
class AsynTimer {
public:
    explicit AsynTimer(double interval) : mInterval(interval) {}
    void Set() {
        mIsSet = true;
        mTime = Time::now();
    }
    bool Take() {
        bool isDue = mIsSet && Time::now() - mTime > mInterval;
        if (isDue) mIsSet = false;
        return isDue;
    }

private:
    double mInterval, mTime = 0;
    bool mIsSet = false;
};

}
