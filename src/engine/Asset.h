#pragma once
#include <memory>

#include "base/Life.h"

namespace Orvane {

// Keeps a texture, mesh, material, clip or text in memory, and yet turns false once it is destroyed or its bundle
// is unloaded. What only the bundle's own cache still holds is unused.
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::shared_ptr<T> object) : mObject(std::move(object)) { if (mObject) mLife = mObject->life(); }

    T* get() const { return mLife.IsOver() ? nullptr : mObject.get(); }
    T* operator->() const { return Ref<T>(get()).operator->(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const Asset& other) const { return get() == other.get(); }
    bool IsUnused() const { return mObject.use_count() == 1; }

private:
    std::shared_ptr<T> mObject;
    Life mLife;
};

}
