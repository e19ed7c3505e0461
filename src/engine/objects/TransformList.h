#pragma once
#include <cstddef>
#include <vector>

namespace Orvane {

class Transform;

// The children of an object or the roots of a scene, in order. Those that are to be destroyed leave together when the
// list is next read, so that each costs the same however many there are.
class TransformList {
public:
    const std::vector<Transform*>& Read() const {
        if (mDoomedCount > 0) DropDoomed();
        return mAll;
    }
    void Add(Transform* transform) { mAll.push_back(transform); }
    void Remove(Transform* transform);
    void Move(Transform* transform, size_t index);
    Transform* TakeLast();    // null when there is none
    void Doom(Transform* transform) {
        mDoomed = transform;
        ++mDoomedCount;
    }

private:
    void DropDoomed() const;

    mutable std::vector<Transform*> mAll;
    Transform* mDoomed = nullptr;    // the last one that is still in the list
    mutable size_t mDoomedCount = 0;
};

}
