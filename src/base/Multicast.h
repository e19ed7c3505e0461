#pragma once
#include <memory>
#include <vector>

#include "base/Delegate.h"

namespace Orvane {

// The listeners of one event, called in the order in which they were added. One that was added twice is called twice.
// They may be added and removed during a call, which still reaches exactly those that were there when it began.
template <class... Args> class Multicast {
public:
    using Listener = Delegate<void(Args...)>;

    void Add(Listener listener) {
        auto longer = std::make_shared<std::vector<Listener>>();
        if (mListeners)
            for (auto& known : *mListeners)
                if (known) longer->push_back(known);
        longer->push_back(std::move(listener));
        mListeners = std::move(longer);
    }
    void Remove(const Listener& listener) {    // the one that was added last, if it is there several times
        for (size_t i = mListeners ? mListeners->size() : 0; i-- > 0;) {
            if ((*mListeners)[i] != listener) continue;
            auto shorter = std::make_shared<std::vector<Listener>>(*mListeners);
            shorter->erase(shorter->begin() + std::ptrdiff_t(i));
            mListeners = std::move(shorter);
            return;
        }
    }
    void Clear() { mListeners = nullptr; }
    explicit operator bool() const { return mListeners && !mListeners->empty(); }

    void operator()(const Args&... args) const {
        ForEach([&](auto& listener) { listener(args...); });
    }

protected:
    template <class Call> void ForEach(Call&& call) const {
        if (auto listeners = mListeners)
            for (auto& listener : *listeners) call(listener);
    }

private:
    std::shared_ptr<const std::vector<Listener>> mListeners;
};

}
