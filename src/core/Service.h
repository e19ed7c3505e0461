#pragma once
#include <stdexcept>
#include <string>

#include "base/Life.h"

namespace Orvane {

// A reference to a service in GlobalContext. `->` and `*` throw "... is null" when the service doesn't exist, so
// callers test for it only where they do something else without it.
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
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    const char* mName;
    Ref<T> mService;
};

}
