#pragma once
#include <atomic>
#include <mutex>

namespace Orvane {

// One object for the whole process, made on first use. Any thread.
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
