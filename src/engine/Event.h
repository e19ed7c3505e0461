#pragma once
#include <algorithm>
#include <memory>
#include <vector>

#include "base/Delegate.h"
#include "engine/Log.h"

namespace Orvane {

// Something that others listen to, in the order in which they came. A dispatch goes to those who listened when it
// began; what one of them throws is logged, and the next one hears. A copy has no listeners: they belong to the original.
template <class... Args>
class Event {
public:
    using Listener = Delegate<void(Args...)>;

    Event() = default;
    Event(const Event&) {}
    Event& operator=(const Event&) { return *this; }

    void Add(Listener listener) {
        auto chain = std::make_shared<Chain>();
        if (mChain) std::copy_if(mChain->begin(), mChain->end(), std::back_inserter(*chain), [](auto& known) { return bool(known); });
        chain->push_back(std::move(listener));
        mChain = std::move(chain);
    }
    void Remove(const Listener& listener) {
        if (!mChain) return;
        auto chain = std::make_shared<Chain>(*mChain);
        if (auto found = std::find(chain->begin(), chain->end(), listener); found != chain->end()) chain->erase(found);
        mChain = std::move(chain);
    }
    void RemoveAll() { mChain = nullptr; }
    bool empty() const { return !mChain || mChain->empty(); }

    void Invoke(Args... args) const {
        auto chain = mChain;                 // a listener may destroy this very event
        if (!chain) return;
        for (const Listener& listener : *chain) {
            try { listener(args...); }
            catch (...) { Log::Exception(std::current_exception()); }
        }
    }

private:
    using Chain = std::vector<Listener>;
    std::shared_ptr<const Chain> mChain;
};

}
