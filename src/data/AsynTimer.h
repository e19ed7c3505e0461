#pragma once
#include "engine/Time.h"

namespace Orvane {

// Something is new for the scripts: they are told once it has been quiet for that many seconds.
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
