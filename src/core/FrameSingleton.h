#pragma once
#include "core/FrameBehaviour.h"
#include "core/VxSingleton.h"

namespace Orvane {

// A service that is a FrameBehaviour: initialised on its first frame, every frame from then on.
template <class T> class FrameSingleton : public FrameBehaviour {
public:
    static T* Instance() {
        if (!sInstance) sInstance = FindOrCreateService<T>();
        return sInstance.get();
    }
    static bool Exists() { return bool(sInstance); }

    void OnAwake() final {
        if (!sInstance) sInstance = static_cast<T*>(this);
    }
    void Destroy() override {
        if (!sInstance) return;
        FrameBehaviour::Destroy();
        Orvane::Destroy(&object());
        if (sInstance.get() == this) sInstance = {};
    }

private:
    static inline Ref<T>& sInstance = *new Ref<T>;
};

}
