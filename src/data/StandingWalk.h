#pragma once
#include <algorithm>
#include <memory>

#include "base/OrderedMap.h"

namespace Orvane {

// Calls `each` in order for those that are in the map now, unless they are gone when their turn comes: handlers may add
// and remove some meanwhile. The `number` of each is greater than that of all made before it.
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
