#pragma once
#include <memory>
#include <utility>
#include <vector>

namespace Orvane {

// Keeps the memory of objects without an owner until the end of the frame, since a member function of theirs may still
// be running. Their lives are over at once.
class Graveyard {
public:
    template <class T> static void Bury(T* object) {
        object->EndLife();
        sDead.push_back({object, [](void* dead) { delete static_cast<T*>(dead); }});
    }
    // Frees what was buried. True when a destructor has buried others meanwhile: the frame calls it until it is false.
    static bool Clear() {
        for (auto dead = std::exchange(sDead, {}); !dead.empty(); dead.pop_back()) dead.back().free(dead.back().object);
        return !sDead.empty();
    }

private:
    struct Dead {
        void* object;
        void (*free)(void*);
    };
    static inline std::vector<Dead>& sDead = *new std::vector<Dead>;
};

// Makes a shared object, and calls its Construct() if it has one: virtual calls work there.
template <class T, class... Args> std::shared_ptr<T> Make(Args&&... args) {
    std::shared_ptr<T> object(new T(std::forward<Args>(args)...), Graveyard::Bury<T>);
    if constexpr (requires { object->Construct(); }) object->Construct();
    return object;
}

}
