#pragma once
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Fetch.h"
#include "engine/objects/Frame.h"
#include "engine/system/Log.h"

namespace Orvane {

// A kind of component that the frame steps at a moment of its own: T::Step() is called for each that is active, in the
// order in which they became so. What it throws is logged, and the next one runs.
//     class NavAgent : public Stepped<NavAgent, Frame::AGENTS> { void Step(); friend Stepped; };
template <class T, Frame::Moment MOMENT> class Stepped : public Component {
public:
    static void StepAll() {    // called by the frame
        All& all = Active();
        size_t count = all.size(), kept = 0;    // one that becomes active now is stepped in the next frame
        for (size_t i = 0; i < count; ++i) {
            if (i + FETCH_AHEAD < count) Fetch(all[i + FETCH_AHEAD]);
            if (!all[i]) continue;
            Guard([&] { all[i]->Step(); });
        }
        for (T* one : all)
            if (one) {
                static_cast<Stepped*>(one)->mPlace = kept;
                all[kept++] = one;
            }
        all.resize(kept);
    }

protected:
    void OnActiveChanged() override {
        All& all = Active();
        if (isActive()) {
            mPlace = all.size();
            all.push_back(static_cast<T*>(this));
        } else {
            all[mPlace] = nullptr;    // StepAll may be walking over the list
        }
    }

private:
    using All = std::vector<T*>;
    static All& Active() {
        static All& all = []() -> All& {
            Frame::Add(MOMENT, StepAll);
            return *new All;
        }();
        return all;
    }

    size_t mPlace = 0;    // in this list, while it is active
};

}
