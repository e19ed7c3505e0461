#pragma once
#include <memory>
#include <string>

#include "base/Life.h"

namespace Orvane {

// Base of all that bundles hold: textures, meshes, materials, clips, texts. Made by Make<T>(...), held as an Asset<T>.
class AssetObject : public Living {
public:
    virtual ~AssetObject() = default;
    std::string name;

protected:
    AssetObject() = default;
    AssetObject(const AssetObject&) = default;
};

// Keeps a texture, mesh, material, clip or text in memory, and yet turns false once it is destroyed or its bundle
// is unloaded. What only the bundle's own cache still holds is unused.
template <class T>
class Asset {
public:
    Asset() = default;
    Asset(std::nullptr_t) {}
    Asset(std::shared_ptr<T> object) : mObject(std::move(object)) { if (mObject) mLife = mObject->life(); }
    template <class U> requires std::is_convertible_v<U*, T*>
    Asset(const Asset<U>& other) : mObject(other.mObject), mLife(other.mLife) {}

    T* get() const { return mLife.IsOver() ? nullptr : mObject.get(); }
    T* operator->() const { return Ref<T>(get()).operator->(); }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const Asset& other) const { return get() == other.get(); }
    bool IsUnused() const { return mObject.use_count() == 1; }

    template <class U> Asset<U> As() const {             // null when it is none
        Asset<U> same;
        same.mObject = std::dynamic_pointer_cast<U>(mObject);
        if (same.mObject) same.mLife = mLife;
        return same;
    }

private:
    template <class> friend class Asset;
    std::shared_ptr<T> mObject;
    Life mLife;
};

// Everyone who holds it finds it null from now on; its memory goes with the last of them.
template <class T> void Destroy(const Asset<T>& asset) { if (T* object = asset.get()) object->EndLife(); }

}
