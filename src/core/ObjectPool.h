#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "base/Make.h"
#include "engine/system/Log.h"

namespace Orvane {

class IObjectPool {
public:
    virtual ~IObjectPool() = default;
    virtual int32_t countAll() const = 0;       // objects that this pool has made
    virtual int32_t countActive() const = 0;    // those of them that are in use
    virtual int32_t countInactive() const = 0;
};

// Keeps objects for reuse; the last one given back is the next one handed out. An object need not be
// given back. Main thread only.
template <class T> class ObjectPool : public IObjectPool {
public:
    using Action = void (*)(T& element);
    explicit ObjectPool(Action actionOnGet = nullptr, Action actionOnRelease = nullptr)
        : mActionOnGet(actionOnGet), mActionOnRelease(actionOnRelease) {}

    std::shared_ptr<T> Get() {
        std::shared_ptr<T> element;
        if (!mStack.empty()) {
            element = std::move(mStack.back());
            mStack.pop_back();
        } else {
            if constexpr (std::is_base_of_v<Living, T>) element = Make<T>();
            else element = std::make_shared<T>();
            ++mCountAll;
        }
        if (mActionOnGet) mActionOnGet(*element);
        return element;
    }

    void Release(std::shared_ptr<T> element) {
        if (!element || (!mStack.empty() && mStack.back() == element))
            return Log::Error("Internal error. Trying to destroy object that is already released to pool.");
        if (mActionOnRelease) mActionOnRelease(*element);
        if constexpr (std::is_base_of_v<Living, T>) element->EndLife();
        mStack.push_back(std::move(element));
    }

    int32_t countAll() const override { return mCountAll; }
    int32_t countActive() const override { return mCountAll - countInactive(); }
    int32_t countInactive() const override { return int32_t(mStack.size()); }

private:
    std::vector<std::shared_ptr<T>> mStack;
    Action mActionOnGet, mActionOnRelease;
    int32_t mCountAll = 0;
};

}
