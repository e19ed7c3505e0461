#include "engine/widgets/Layout.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    struct Active {
        Layout* layout;
        int depth;
    };
    std::vector<Active>& all = *new std::vector<Active>;
}

RectTransform& Layout::rect() const { return *object().GetOrAddComponent<RectTransform>(); }

void Layout::OnActiveChanged() {
    std::erase_if(all, [this](const Active& active) { return active.layout == this; });
    if (!isActive()) return;
    rect();
    all.push_back({this, 0});
}

void Layout::LayOutAll() {
    for (Active& active : all) {
        active.depth = 0;
        for (const Transform* at = &active.layout->transform(); at; at = at->parent()) ++active.depth;
    }
    for (size_t i = 1; i < all.size(); ++i)    // in order as a rule; a stable sort would allocate
        for (size_t k = i; k > 0 && all[k].depth > all[k - 1].depth; --k) std::swap(all[k], all[k - 1]);
    for (size_t i = 0; i < all.size(); ++i) Guard([&] { all[i].layout->LayOut(); });
}

}
