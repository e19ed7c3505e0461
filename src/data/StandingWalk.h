#pragma once
#include <algorithm>
#include <memory>

#include "base/OrderedMap.h"

namespace Orvane {

// Calls `each` for the elements that are in the map now, in order, and skips those that were removed before their turn.
// Listeners may add and remove elements meanwhile. `number` must be greater for each element that is made later.
template <class T, class Each> void ForEachStanding(const OrderedMap<int32_t, std::shared_ptr<T>>& map, Each&& each) {
    int64_t end = map.empty() ? 0 : map.At(map.size() - 1).second->number;
    for (int64_t last = 0; last < end;) {
        auto next = std::upper_bound(map.begin(), map.end(), last,
                                     [](int64_t number, auto& entry) { return number < entry.second->number; });
        if (next == map.end() || next->second->number > end) return;
        auto held = next->second;
        last = held->number;
        each(*held);
    }
}

}
