#pragma once
#include <cstdint>
#include <stdexcept>
#include <vector>

namespace Orvane {

// Tells whether an object is still living the life in which it was met. A life ends when the object is
// destroyed and when its pool takes it back. Main thread only.
class Life {
public:
    Life() = default;    // the life of nothing: it never ends
    bool IsOver() const { return sNumbers[mSlot] != mNumber; }
    bool operator==(const Life&) const = default;

private:
    friend class Living;
    uint32_t mSlot = 0;
    uint32_t mNumber = 0;

    static inline std::vector<uint32_t>& sNumbers = *new std::vector<uint32_t>{0};
    static inline std::vector<uint32_t>& sFreeSlots = *new std::vector<uint32_t>;
};

// Base of everything that a listener, a task, a reference or a script may outlive.
class Living {
public:
    Living(const Living&) {}
    Living& operator=(const Living&) { return *this; }

    Life life() const;
    void EndLife();    // given back to a pool: whoever still waits for it is dropped

protected:
    Living() = default;
    ~Living() { EndLife(); }

private:
    mutable Life mLife;    // taken when first asked for
};

inline Life Living::life() const {
    if (mLife.mSlot == 0) {
        if (Life::sFreeSlots.empty()) {
            Life::sFreeSlots.push_back(uint32_t(Life::sNumbers.size()));
            Life::sNumbers.push_back(0);
        }
        mLife.mSlot = Life::sFreeSlots.back();
        mLife.mNumber = Life::sNumbers[mLife.mSlot];
        Life::sFreeSlots.pop_back();
    }
    return mLife;
}

inline void Living::EndLife() {
    if (mLife.mSlot == 0) return;
    ++Life::sNumbers[mLife.mSlot];
    Life::sFreeSlots.push_back(mLife.mSlot);
    mLife = {};
}

// Refers to an object without keeping it: false once its life is over, and then `->` throws.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(T* object) : mObject(object) {
        if (object) mLife = object->life();
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : mObject(other.mObject), mLife(other.mLife) {}

    T* get() const { return mLife.IsOver() ? nullptr : mObject; }
    T* operator->() const {
        if (T* object = get()) return object;
        throw std::runtime_error("the object is null");
    }
    T& operator*() const { return *operator->(); }
    explicit operator bool() const { return get() != nullptr; }
    bool operator==(const Ref& other) const { return get() == other.get(); }

private:
    template <class> friend class Ref;
    T* mObject = nullptr;
    Life mLife;
};

}
