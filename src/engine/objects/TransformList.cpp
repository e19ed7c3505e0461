#include "engine/objects/TransformList.h"

#include <algorithm>
#include <utility>

#include "engine/objects/SceneObject.h"

namespace Orvane {

void TransformList::DropDoomed() const {
    if (std::exchange(mDoomedCount, 0) == 1) std::erase(mAll, mDoomed);
    else std::erase_if(mAll, [](Transform* transform) { return transform->object().mIsDoomed; });
}

// Searched from the end: the latest ones are removed most often, and so is the last when a list is emptied.
void TransformList::Remove(Transform* transform) {
    auto found = std::find(mAll.rbegin(), mAll.rend(), transform);
    if (found != mAll.rend()) mAll.erase(found.base() - 1);
}

void TransformList::Move(Transform* transform, size_t index) {
    Read();
    Remove(transform);
    mAll.insert(mAll.begin() + std::ptrdiff_t(std::min(index, mAll.size())), transform);
}

Transform* TransformList::TakeLast() {
    if (Read().empty()) return nullptr;
    Transform* last = mAll.back();
    mAll.pop_back();
    return last;
}

}
