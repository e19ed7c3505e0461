#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Life.h"
#include "base/Make.h"
#include "engine/objects/Behaviour.h"
#include "engine/objects/Copies.h"
#include "engine/objects/Transform.h"

namespace Orvane {

class Scene;

// A thing in a scene: a name, a place, and the components that make it something. The engine owns it; others hold a
// Ref<SceneObject>.
class SceneObject final : public Living {
public:
    static SceneObject* Create(std::string name, Transform* parent = nullptr);    // at the root of the active scene

    // They lie side by side in memory, as components do: those of a figure, which are made together, are read together.
    static void* operator new(size_t size);
    static void operator delete(void* memory, size_t size);

    std::string name;
    std::string tag = "Untagged";
    Transform transform;

    bool activeSelf() const { return mIsActiveSelf; }
    bool activeInHierarchy() const { return mIsActive; }
    void SetActive(bool active);
    Scene& scene() const { return *mScene; }
    int layer() const { return mLayer; }    // see Layer()
    void set_layer(int layer);              // a number that no layer has is an error, and nothing changes
    void SetLayer(int layer, bool withChildren);
    static SceneObject& Shelf();    // the parent of all templates: inactive, in no scene, found by no look-up

    template <class T> T* AddComponent();
    template <class T> T* GetComponent() const;
    template <class T> std::vector<T*> GetComponents() const;
    template <class T> T* GetOrAddComponent() {
        T* known = GetComponent<T>();
        return known ? known : AddComponent<T>();
    }
    // InChildren: on the object itself and below it, depth first. InParent: on itself or the nearest object above it.
    template <class T> T* GetComponentInChildren(bool includeInactive = false) const;
    template <class T> std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;
    template <class T> T* GetComponentInParent() const;
    const std::vector<Component*>& components() const { return mComponents; }    // also those that are to be destroyed
    // Calls `each` for the components of an active object and of all active ones below it, without taking memory.
    template <class F> void EachComponent(F&& each) const {
        auto eachOf = [&](const SceneObject& at) {
            for (Component* component : at.mComponents) each(*component);
            return false;
        };
        Walk(eachOf, false);
    }

    // Active objects of all loaded scenes: by name, or by path from a root ("A/B").
    static SceneObject* Find(std::string_view path);
    static SceneObject* FindWithTag(std::string_view tag);
    static std::vector<SceneObject*> FindAllWithTag(std::string_view tag);
    template <class T> static T* FindByType();
    template <class T> static std::vector<T*> FindAllByType();

private:
    friend class Transform;
    friend class TransformList;
    friend class Component;
    friend class Scenes;
    friend class Frame;
    friend SceneObject* Clone(const SceneObject& original, Transform* parent);
    friend void Destroy(SceneObject* object, double delay);
    friend void Destroy(Component* component);
    friend void DestroyNow(SceneObject* object);
    friend void DestroyNow(Component* component);
    friend void KeepAcrossScenes(SceneObject* object);
    friend void MoveToScene(const std::vector<SceneObject*>& objects, Scene& scene);

    explicit SceneObject(std::string name) : name(std::move(name)), transform(*this) {}
    SceneObject* Copy(Transform* parent) const;
    SceneObject* CopyTree(Transform* parent, Copies& copies) const;
    void Keep();
    void MoveTo(Scene& scene);
    void Attach(Component* component, uint16_t callbacks);
    bool MarkActive();
    void RefreshComponents();
    void RefreshActive() {
        if (MarkActive()) RefreshComponents();
    }
    void SetScene(Scene& scene);
    void TearDown();
    void TearDown(Component& component);
    void Doom();
    static void BuryDoomed();
    static const std::vector<Transform*>& Roots(size_t scene);    // empty past the last scene
    static size_t SceneCount();

    // Calls `each` for the object and all below it until it returns true.
    template <class F> bool Walk(F&& each, bool includeInactive) const {
        if (!includeInactive && !mIsActive) return false;
        if (each(*this)) return true;
        for (size_t i = 0; i < transform.childCount(); ++i)
            if (transform.GetChild(i)->object().Walk(each, includeInactive)) return true;
        return false;
    }
    template <class F> static void WalkAll(F&& each) {
        for (size_t s = 0; s < SceneCount(); ++s)
            for (size_t i = 0; i < Roots(s).size(); ++i)
                if (Roots(s)[i]->object().Walk(each, false)) return;
    }

    std::vector<Component*> mComponents;
    Scene* mScene = nullptr;
    // Its place among the objects to be destroyed at the end of the frame, from 1 on; 0: none.
    uint32_t mDoomedAt = 0;
    int mLayer = 0;
    bool mIsActiveSelf = true;
    bool mIsActive = false;
    bool mIsDoomed = false;
    bool mIsGone = false;
};

// Destroy ends an object with all below it, or a component, at the end of the frame; DestroyNow at once. Look-ups don't
// find it any more from the call on.
void Destroy(SceneObject* object, double delay = 0);
void Destroy(Component* component);
void DestroyNow(SceneObject* object);
void DestroyNow(Component* component);
template <class T> void Destroy(const Ref<T>& object) { Destroy(object.get()); }
template <class T> void DestroyNow(const Ref<T>& object) { DestroyNow(object.get()); }

SceneObject* Clone(const SceneObject& original, Transform* parent = nullptr);    // with its name, flags and components
void KeepAcrossScenes(SceneObject* object);
// Makes the objects roots of the scene. All are in it before the first of them becomes active.
void MoveToScene(const std::vector<SceneObject*>& objects, Scene& scene);

constexpr int LAYER_COUNT = 32;
int Layer(std::string_view name);                                     // -1 when there is none
uint32_t LayerMask(std::initializer_list<std::string_view> names);    // one bit for each that exists

template <class T> T* SceneObject::AddComponent() {
    T* component = new T;
    if constexpr (std::is_copy_constructible_v<T>)
        component->mCopy = [](const Component& from) -> Component* { return new T(static_cast<const T&>(from)); };
    if constexpr (HasFields<T>)
        component->mMoveRefs = [](Component& copy, const Copies& copies) { copies.MoveRefs(static_cast<T&>(copy)); };
    uint16_t callbacks = 0;
    if constexpr (std::is_base_of_v<Behaviour, T>) callbacks = Behaviour::CallbacksOf<T>();
    Ref<T> made = component;
    Attach(component, callbacks);
    return made.get();    // null when its own wake hook destroyed it
}

template <class T> T* SceneObject::GetComponent() const {
    for (size_t i = 0; i < mComponents.size(); ++i)
        if (!mComponents[i]->mIsDoomed)
            if (T* found = dynamic_cast<T*>(mComponents[i])) return found;
    return nullptr;
}

template <class T> std::vector<T*> SceneObject::GetComponents() const {
    std::vector<T*> all;
    for (Component* component : mComponents)
        if (!component->mIsDoomed)
            if (T* found = dynamic_cast<T*>(component)) all.push_back(found);
    return all;
}

template <class T> T* SceneObject::GetComponentInChildren(bool includeInactive) const {
    T* found = nullptr;
    Walk([&](const SceneObject& at) { return (found = at.GetComponent<T>()) != nullptr; }, includeInactive);
    return found;
}

template <class T> std::vector<T*> SceneObject::GetComponentsInChildren(bool includeInactive) const {
    std::vector<T*> all;
    Walk(
        [&](const SceneObject& at) {
            auto some = at.GetComponents<T>();
            all.insert(all.end(), some.begin(), some.end());
            return false;
        },
        includeInactive);
    return all;
}

template <class T> T* SceneObject::GetComponentInParent() const {
    for (const Transform* at = &transform; at; at = at->parent())
        if (T* found = at->object().GetComponent<T>()) return found;
    return nullptr;
}

template <class T> T* SceneObject::FindByType() {
    T* found = nullptr;
    WalkAll([&](const SceneObject& at) { return (found = at.GetComponent<T>()) != nullptr; });
    return found;
}

template <class T> std::vector<T*> SceneObject::FindAllByType() {
    std::vector<T*> all;
    WalkAll([&](const SceneObject& at) {
        auto some = at.GetComponents<T>();
        all.insert(all.end(), some.begin(), some.end());
        return false;
    });
    return all;
}

}
