#pragma once
#include <memory>
#include <utility>
#include <vector>

namespace Orvane {

// Objects that nobody owns any more. Their lives are over, but their memory stays until the end of the frame,
// since the one who let go may be a member function of the dead.
class Graveyard {
public:
    template <class T> static void Bury(T* object) {
        object->EndLife();
        sDead.push_back({object, [](void* dead) { delete static_cast<T*>(dead); }});
    }
    static void Clear() {    // at the end of each frame; the dead may let go of others
        while (!sDead.empty()) {
            auto [object, free] = sDead.back();
            sDead.pop_back();
            free(object);
        }
    }

private:
    struct Dead {
        void* object;
        void (*free)(void*);
    };
    static inline std::vector<Dead>& sDead = *new std::vector<Dead>;
};

// The one way to make a shared object. What needs virtual calls to set itself up does so in Construct().
template <class T, class... Args> std::shared_ptr<T> Make(Args&&... args) {
    std::shared_ptr<T> object(new T(std::forward<Args>(args)...), Graveyard::Bury<T>);
    if constexpr (requires { object->Construct(); }) object->Construct();
    return object;
}

}
