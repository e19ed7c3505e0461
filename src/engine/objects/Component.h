#pragma once
#include <concepts>
#include <cstddef>

#include "base/Life.h"
#include "base/Uncopied.h"
#include "base/Vector.h"

namespace Orvane {

class Copies;
class SceneObject;
class Transform;

// A part of a scene object. It is made by SceneObject::AddComponent and owned by its object. Clones of the object copy
// all its members but those that are Uncopied.
class Component : public Living {
public:
    virtual ~Component() = default;

    // They lie side by side in memory, so that the frame's walks over them are quick.
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

    SceneObject& object() const { return *mObject; }
    Transform& transform() const;
    bool enabled() const { return mIsEnabled; }
    void set_enabled(bool enabled);
    bool isActive() const { return mIsActive; }    // enabled, on an active object, and not torn down
    bool IsLeaving() const;                        // it, its object or one above will be destroyed when the frame ends

    virtual void OnAwake() {}    // once, as soon as its object is active: inside AddComponent as a rule
    virtual void OnEnable() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}    // only if OnAwake was called; references to it still work here

protected:
    Component() = default;
    Component(const Component& other) : Living(other), mIsEnabled(other.mIsEnabled) {}    // for copies of its object
    virtual void OnActiveChanged() {}

private:
    friend class SceneObject;
    friend class Behaviour;
    friend class Frame;
    friend void Destroy(Component* component);
    void Refresh();    // brings mIsActive up to date and calls the hooks

    SceneObject* mObject = nullptr;
    bool mIsEnabled = true;
    bool mIsActive = false;
    bool mIsAwake = false;
    bool mIsDoomed = false;    // to be destroyed at the end of the frame: searches pass it over
    Component* (*mCopy)(const Component&) = nullptr;
    void (*mMoveRefs)(Component&, const Copies&) = nullptr;
    uint16_t mCallbacks = 0;
};

}
