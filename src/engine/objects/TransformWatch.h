#pragma once
#include <vector>

#include "engine/objects/Transform.h"

namespace Orvane {

// For a component that has to know when its transform has moved, as colliders and renderers do. Each move, also of a
// parent, puts it on the list of its kind, once; whoever keeps that list takes them off when he needs them up to date:
//
//     class Collider : public Component, TransformWatch { Collider() : TransformWatch(sMoved) {} ... }
//     TransformWatch::TakeMoved(sMoved, [](TransformWatch& watch) { static_cast<Collider&>(watch).Follow(); });
class TransformWatch {
public:
    using List = std::vector<TransformWatch*>;

    void Watch(Transform& transform);    // called when the component becomes active; joins the list at once
    void Unwatch();                      // leaves the list, too
    void Changed();                      // joins the list as after a move: the size, mesh or layer is another

    // Calls `each(watch)` for all on the list, which is empty then.
    template <class F> static void TakeMoved(List& list, F&& each) {
        while (!list.empty()) {
            TransformWatch& watch = *list.back();
            watch.TakeOff();
            watch.mTransform->localToWorld();    // only a transform that is up to date tells of its next move
            each(watch);
        }
    }

protected:
    explicit TransformWatch(List& list) : mList(list) {}
    TransformWatch(const TransformWatch& other) : mList(other.mList) {}
    TransformWatch& operator=(const TransformWatch&) = delete;
    ~TransformWatch() { Unwatch(); }

private:
    friend class Transform;
    friend class SceneObject;
    void TakeOff();

    static constexpr size_t NOWHERE = ~size_t(0);
    List& mList;
    size_t mPlace = NOWHERE;    // in the list
    Transform* mTransform = nullptr;
    TransformWatch* mNext = nullptr;    // the next watch on the same transform
};

}
