#pragma once
#include <atomic>
#include <mutex>

namespace Orvane {

// A plain object, made on first use by whichever thread comes first, and kept until the process ends.
template <class T> class Singleton {
public:
    static T* Instance() {
        if (T* made = sInstance.load(std::memory_order_acquire)) return made;
        std::lock_guard guard(sLock);
        if (!sInstance) sInstance = new T;
        return sInstance;
    }
    static bool Exists() { return sInstance != nullptr; }

private:
    static inline std::recursive_mutex sLock;
    static inline std::atomic<T*> sInstance = nullptr;
};

}
