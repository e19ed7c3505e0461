#pragma once
#include <utility>
#include <vector>

#include "base/Fields.h"
#include "engine/objects/Component.h"

namespace Orvane {

// The objects and components of a tree that is being cloned, each with its copy. With it, every Ref among a component's
// Fields that points into the original tree is turned to the copy.
class Copies {
public:
    std::vector<std::pair<const SceneObject*, SceneObject*>> objects;
    std::vector<std::pair<const Component*, Component*>> components;

    SceneObject* Of(SceneObject* original) const;    // the original itself when it was not copied
    Transform* Of(Transform* original) const;
    Component* Of(Component* original) const;

    template <class T> void MoveRefs(T& record) const {
        Visitor<T> visitor{*this, record};
        T::Fields(visitor);
    }

private:
    template <class V> struct IsRef : std::false_type {};
    template <class V> struct IsRef<Ref<V>> : std::true_type {};
    template <class V> static constexpr bool HOLDS_REFS = IsRef<V>::value || HasFields<V>;
    template <class V> static constexpr bool HOLDS_REFS<std::vector<V>> = HOLDS_REFS<V>;

    template <class T> struct Visitor {
        const Copies& copies;
        T& record;
        template <class M> void operator()(std::string_view, M member) {
            if constexpr (HOLDS_REFS<std::remove_cvref_t<decltype(record.*member)>>) copies.Move(record.*member);
        }
        template <class Get, class Set> void operator()(std::string_view, Get get, Set set) {
            using V = std::remove_cvref_t<decltype((record.*get)())>;
            if constexpr (HOLDS_REFS<V>) {
                V value = (record.*get)();
                copies.Move(value);
                (record.*set)(value);
            }
        }
    };

    template <class V> void Move(std::vector<V>& values) const {
        for (V& value : values) Move(value);
    }
    template <class V>
    requires HasFields<V>
    void Move(V& record) const { MoveRefs(record); }
    template <class V> void Move(Ref<V>& target) const {
        V* original = target.get();
        if constexpr (std::is_base_of_v<Component, V>) {
            Component* copy = Of(static_cast<Component*>(original));
            if (copy != original) target = dynamic_cast<V*>(copy);
        } else if constexpr (requires { Of(original); }) target = Of(original);
    }
};

}
