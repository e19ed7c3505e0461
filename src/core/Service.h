#pragma once
#include <stdexcept>
#include <string>

#include "base/Life.h"

namespace Orvane {

// A service as GlobalContext holds it: `->` on one that isn't there throws "... is null", so nobody tests for it
// unless its absence means something.
template <class T> class Service {
public:
    explicit Service(const char* name) : mName(name) {}
    Service& operator=(T* service) {
        mService = service ? Ref<T>(service) : Ref<T>();
        return *this;
    }

    T* get() const { return mService.get(); }
    T* operator->() const {
        if (T* service = get()) return service;
        throw std::runtime_error(std::string(mName) + " is null");
    }
    explicit operator bool() const { return get() != nullptr; }

private:
    const char* mName;
    Ref<T> mService;
};

}
