#pragma once
#include <memory>
#include <string>

#include "base/Life.h"

namespace Orvane {

// What assets hold: a texture, mesh, material, clip or text.
class Resource : public Living {
public:
    virtual ~Resource() = default;

    std::string name;
    int id() const { return mId; }    // of this object alone, never 0
    // Frees its content; every Asset of it turns false.
    void Unload() {
        OnUnload();
        EndLife();
    }

protected:
    Resource() = default;
    Resource(const Resource& other) : Living(other), name(other.name) {}
    virtual void OnUnload() {}

private:
    static inline int sLast = 0;
    int mId = ++sLast;
};

// Keeps a resource in memory, and turns false all the same once the resource is destroyed or its bundle unloaded.
template <class T> class Asset {
public:
    Asset() = default;
    template <class U>
    requires std::is_convertible_v<U*, T*> Asset(std::shared_ptr<U> object) : mObject(std::move(object)) {
        if (mObject) mLife = mObject->life();
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Asset(const Asset<U>& other) : mObject(other.mObject), mLife(other.mLife) {}

    T* get() const { return mLife.IsOver() ? nullptr : mObject.get(); }
    T* operator->() const { return Ref<T>(get()).operator->(); }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }
    template <class U> bool operator==(const Asset<U>& other) const { return get() == other.get(); }
    bool IsUnused() const { return mObject.use_count() == 1; }    // only its bundle's cache still holds it

    template <class U> Asset<U> As() const {    // false when it is of another kind
        Asset<U> other;
        if ((other.mObject = std::dynamic_pointer_cast<U>(mObject))) other.mLife = mLife;
        return other;
    }

private:
    template <class> friend class Asset;
    std::shared_ptr<T> mObject;
    Life mLife;
};

template <class T> void Destroy(const Asset<T>& asset) {
    if (asset) asset->Unload();
}

}
