#pragma once
#include <cstdint>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>
#include <vector>

namespace Orvane {

// Tells whether an object still exists. Its life ends when it is destroyed, or goes back to its pool: whoever uses it
// next has another life. Main thread only.
class Life {
public:
    Life() = default;    // of no object: never over
    bool IsOver() const { return sNumbers[mSlot] != mNumber; }
    bool operator==(const Life&) const = default;

private:
    friend class Living;
    uint32_t mSlot = 0;
    uint32_t mNumber = 0;

    static inline std::vector<uint32_t>& sNumbers = *new std::vector<uint32_t>{0};
    static inline std::vector<uint32_t>& sFreeSlots = *new std::vector<uint32_t>;
};

// Base of every class whose objects may be destroyed while a listener, a task, a reference or a script still knows
// them.
class Living {
public:
    Living(const Living&) {}
    Living& operator=(const Living&) { return *this; }

    Life life() const;
    void EndLife();    // called when it goes back to its pool: references turn false, its listeners hear nothing more

protected:
    Living() = default;
    ~Living() { EndLife(); }

private:
    mutable Life mLife;    // given out by the first call of life()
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

[[noreturn]] void ThrowNull(const std::type_info& type);    // names the class of the object that is asked for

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
        ThrowNull(typeid(T));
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
