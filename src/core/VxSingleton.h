#pragma once
#include "base/Text.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// A new object by that name; it is placed under the persistent root "Managers" once its service is awake.
void PlaceUnderManagers(SceneObject& object);

template <class T> T* FindOrCreateService() {
    if (T* known = SceneObject::FindByType<T>()) return known;
    auto* object = SceneObject::Create(FullNameOf(typeid(T)));
    T* made = object->AddComponent<T>();
    PlaceUnderManagers(*object);
    return made;
}

// A service on an engine object of its own. The first Instance() makes it and calls Init; Loop runs in every frame,
// also during a pause.
template <class T> class VxSingleton : public Behaviour {
public:
    static T* Instance() {
        if (!sInstance) sInstance = FindOrCreateService<T>();
        return sInstance.get();
    }
    static bool Exists() { return bool(sInstance); }

    virtual void Init() {}
    virtual void Loop() {}
    virtual void LateLoop() {}
    virtual void Uninit() {}
    virtual void DoClean() {}

    void OnAwake() final {
        if (!sInstance) sInstance = static_cast<T*>(this);
        Init();
    }
    void OnUpdate() final { Loop(); }
    void OnLateUpdate() final { LateLoop(); }
    void OnDestroy() final {
        if (!sInstance) return;
        Uninit();
        Destroy(&object());
        if (sInstance.get() == this) sInstance = {};    // not when this is a second object of the class
    }

private:
    static inline Ref<T>& sInstance = *new Ref<T>;
};

}
