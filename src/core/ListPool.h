/*
 * Lends out cleared containers, with one pool for each container type, shared by the callers that
 * name that type.
 */
#pragma once
#include <unordered_set>
#include <vector>

#include "base/OrderedMap.h"
#include "core/ObjectPool.h"

namespace Orvane {

// Empty containers that keep their capacity from one use to the next:
//     auto names = ListPool<std::string>::Get();
//     ...
//     ListPool<std::string>::Release(names);
template <class Container> class ContainerPool {
public:
    static std::shared_ptr<Container> Get() { return sPool.Get(); }
    static void Release(std::shared_ptr<Container> toRelease) { sPool.Release(std::move(toRelease)); }

private:
    // The pool is allocated and never deleted, so code that runs during static destruction can
    // still use it. clear() leaves a vector its capacity.
    static inline ObjectPool<Container>& sPool =
        *new ObjectPool<Container>(nullptr, [](Container& used) { used.clear(); });
};

template <class T> using ListPool = ContainerPool<std::vector<T>>;
template <class T> using HashSetPool = ContainerPool<std::unordered_set<T>>;
template <class K, class V> using DictionaryPool = ContainerPool<OrderedMap<K, V>>;

}
