#include "engine/objects/SceneObject.h"

#include <algorithm>
#include <array>
#include <memory_resource>
#include <unordered_map>

#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TransformWatch.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"

namespace Orvane {

namespace {
    std::vector<SceneObject*>& doomed = *new std::vector<SceneObject*>;
    // By parent: the places in `doomed` of children that were destroyed in this frame, while the parent was not.
    auto& doomedBelow = *new std::unordered_map<const Transform*, std::vector<size_t>>;
    std::vector<Ref<Component>>& doomedComponents = *new std::vector<Ref<Component>>;

    constexpr std::array<std::string_view, LAYER_COUNT> LAYERS = {"Default",
                                                                  "TransparentFX",
                                                                  "Ignore Raycast",
                                                                  "",
                                                                  "Water",
                                                                  "UI",
                                                                  "",
                                                                  "",
                                                                  "Ground",
                                                                  "GroundNormal",
                                                                  "ModelNormal",
                                                                  "Entity",
                                                                  "Hud",
                                                                  "ModelRT",
                                                                  "Ignore Projector",
                                                                  "Reflection",
                                                                  "Bloom"};

    bool IsLayer(int layer, const SceneObject& object) {
        if (layer >= 0 && layer < LAYER_COUNT) return true;
        Log::Error("The object " + object.name + " can't be on the layer " + std::to_string(layer) + ".");
        return false;
    }
}

int Layer(std::string_view name) {
    auto found = std::find(LAYERS.begin(), LAYERS.end(), name);
    return name.empty() || found == LAYERS.end() ? -1 : int(found - LAYERS.begin());
}

uint32_t LayerMask(std::initializer_list<std::string_view> names) {
    uint32_t mask = 0;
    for (std::string_view name : names)
        if (int layer = Layer(name); layer >= 0) mask |= 1u << layer;
    return mask;
}

namespace {
#if __has_feature(address_sanitizer)    // which watches each piece of memory on its own
    void* Allocate(size_t size) { return ::operator new(size); }
    void Free(void* memory, size_t size) { ::operator delete(memory, size); }
#else
    auto& pool = *new std::pmr::unsynchronized_pool_resource;
    void* Allocate(size_t size) { return pool.allocate(size); }
    void Free(void* memory, size_t size) { pool.deallocate(memory, size); }
#endif
}
void* Component::operator new(size_t size) { return Allocate(size); }
void Component::operator delete(void* memory, size_t size) { Free(memory, size); }
void* SceneObject::operator new(size_t size) { return Allocate(size); }
void SceneObject::operator delete(void* memory, size_t size) { Free(memory, size); }

Transform& Component::transform() const { return mObject->transform; }

bool Component::IsLeaving() const {
    bool isLeaving = mIsDoomed;
    for (const Transform* at = &transform(); at && !isLeaving; at = at->parent()) isLeaving = at->object().mIsDoomed;
    return isLeaving;
}

void Component::set_enabled(bool enabled) {
    mIsEnabled = enabled;
    Refresh();
}

void Component::Refresh() {
    auto isOnActive = [this] {
        bool staysOff = mIsDoomed && !mIsActive;    // a component that leaves doesn't become active again
        return mObject->mIsActive && !mObject->mIsGone && !staysOff;
    };
    Ref<Component> self = this;
    if (isOnActive() && !mIsAwake) {
        mIsAwake = true;
        Guard([&] { OnAwake(); });    // it may deactivate its object
        if (!self) return;
    }
    bool isActive = isOnActive() && mIsEnabled;
    if (isActive == mIsActive) return;
    mIsActive = isActive;
    OnActiveChanged();
    Guard([&] { isActive ? OnEnable() : OnDisable(); });
}

SceneObject* SceneObject::Create(std::string name, Transform* parent) {
    auto* object = new SceneObject(std::move(name));
    object->mScene = parent ? parent->mObject.mScene : Scenes::active();
    object->transform.mParent = parent;
    object->transform.JoinSiblings();
    object->RefreshActive();
    return object;
}

void SceneObject::Attach(Component* component, uint16_t callbacks) {
    component->mObject = this;
    component->mCallbacks = callbacks;
    mComponents.push_back(component);
    if (callbacks) {
        auto& behaviour = static_cast<Behaviour&>(*component);
        behaviour.mIsStarted = behaviour.mIsTicking = false;    // a copy starts anew
        Frame::Register(behaviour, callbacks);
    }
    component->Refresh();
}

void SceneObject::SetActive(bool active) {
    mIsActiveSelf = active;
    RefreshActive();
}

namespace {
    int telling = 0;    // calls of RefreshComponents that haven't returned
}

// Marks the whole tree as active or inactive before the first component is told, so that OnAwake finds active objects
// below its own. Returns whether components have to be told; within a hook also without a change, since the tree may
// have been marked and not told yet.
bool SceneObject::MarkActive() {
    bool isActive = mIsActiveSelf && (!transform.mParent || transform.mParent->mObject.mIsActive);
    if (isActive == mIsActive || mIsGone) return telling > 0 && !mIsGone;
    mIsActive = isActive;
    for (Transform* child : transform.children()) child->mObject.MarkActive();
    return true;
}

// Tells all components of the tree whether they are active. It goes over copies of the lists, since the hooks may
// remove, move and add things.
void SceneObject::RefreshComponents() {
    std::vector<Ref<Component>> own(mComponents.begin(), mComponents.end());
    std::vector<Ref<SceneObject>> below;
    for (Transform* child : transform.children()) below.push_back(&child->mObject);
    ++telling;
    for (auto& component : own)
        if (component) component->Refresh();
    for (auto& child : below)
        if (child && child->mIsActiveSelf) child->RefreshComponents();
    --telling;
}

void SceneObject::set_layer(int layer) {
    if (layer == mLayer || !IsLayer(layer, *this)) return;
    mLayer = layer;
    for (TransformWatch* watch = transform.mWatches; watch; watch = watch->mNext) watch->Changed();
}

void SceneObject::SetLayer(int layer, bool withChildren) {
    if (!IsLayer(layer, *this)) return;
    set_layer(layer);
    if (withChildren)
        for (Transform* child : transform.children()) child->mObject.SetLayer(layer, true);
}

void SceneObject::SetScene(Scene& scene) {
    mScene = &scene;
    for (Transform* child : transform.children()) child->mObject.SetScene(scene);
}

void KeepAcrossScenes(SceneObject* object) {
    if (object) object->transform.root().object().Keep();
}

void SceneObject::Keep() { MoveTo(Scenes::kept()); }

void SceneObject::MoveTo(Scene& scene) {
    if (mIsDoomed || (mScene == &scene && !transform.mParent)) return;
    transform.LeaveSiblings();
    transform.mParent = nullptr;
    transform.Moved();
    SetScene(scene);
    transform.JoinSiblings();
}

void MoveToScene(const std::vector<SceneObject*>& objects, Scene& scene) {
    for (SceneObject* object : objects) object->MoveTo(scene);
    std::vector<Ref<SceneObject>> changed;
    for (SceneObject* object : objects)
        if (object->MarkActive()) changed.push_back(object);
    for (auto& object : changed)
        if (object) object->RefreshComponents();
}

SceneObject& SceneObject::Shelf() {
    static SceneObject& shelf = []() -> SceneObject& {
        auto* object = new SceneObject("templates");
        object->mScene = new Scene;
        object->mScene->name = object->name;
        object->mScene->mRoots.Add(&object->transform);
        return *object;    // never marked active
    }();
    return shelf;
}

SceneObject* Clone(const SceneObject& original, Transform* parent) { return original.Copy(parent); }

SceneObject* SceneObject::Copy(Transform* parent) const {
    Copies copies;
    SceneObject* copy = CopyTree(parent, copies);
    for (auto& [from, made] : copies.components)
        if (made->mMoveRefs) made->mMoveRefs(*made, copies);
    copy->transform.JoinSiblings();
    copy->RefreshActive();
    return copy;
}

SceneObject* SceneObject::CopyTree(Transform* parent, Copies& copies) const {
    auto* copy = new SceneObject(name);
    copies.objects.emplace_back(this, copy);
    copy->tag = tag;
    copy->mLayer = mLayer;
    copy->mIsActiveSelf = mIsActiveSelf;
    copy->mScene = parent ? &parent->object().scene() : Scenes::active();
    copy->transform.mParent = parent;
    copy->transform.mPosition = transform.mPosition;
    copy->transform.mRotation = transform.mRotation;
    copy->transform.mScale = transform.mScale;

    // Nothing is active yet: OnAwake is called when the whole tree has been copied.
    for (Component* component : mComponents) {
        if (component->mIsDoomed) continue;
        if (!component->mCopy) {
            Log::Error("A component of " + name + " can't be copied.");
            continue;
        }
        Component* made = component->mCopy(*component);
        made->mCopy = component->mCopy;
        made->mMoveRefs = component->mMoveRefs;
        copies.components.emplace_back(component, made);
        copy->Attach(made, component->mCallbacks);
    }
    for (Transform* child : transform.children())
        copy->transform.mChildren.Add(&child->object().CopyTree(&copy->transform, copies)->transform);
    return copy;
}

SceneObject* Copies::Of(SceneObject* original) const {
    for (auto& [from, copy] : objects)
        if (from == original) return copy;
    return original;
}

Transform* Copies::Of(Transform* original) const { return original ? &Of(&original->object())->transform : nullptr; }

Component* Copies::Of(Component* original) const {
    for (auto& [from, copy] : components)
        if (from == original) return copy;
    return original;
}

void SceneObject::Doom() {
    if (mIsDoomed) return;
    mIsDoomed = true;
    transform.Siblings().Doom(&transform);    // look-ups and child counts pass it over from now on
    transform.TreeChanged();
    if (transform.mParent) doomedBelow[transform.mParent].push_back(doomed.size());
    doomed.push_back(this);
    mDoomedAt = uint32_t(doomed.size());
}

void Destroy(SceneObject* object, double delay) {
    if (!object || object->mIsDoomed || object->mIsGone) return;
    if (delay <= 0) return object->Doom();
    [](Ref<SceneObject> object, double delay) -> Task<> {
        co_await Seconds(delay);
        Destroy(object.get());
    }(object, delay);
}

void Destroy(Component* component) {
    if (!component || component->mIsDoomed) return;
    component->mIsDoomed = true;
    doomedComponents.push_back(component);
}

void DestroyNow(SceneObject* object) {
    if (!object || object->mIsGone) return;
    object->TearDown();
}

void DestroyNow(Component* component) {
    if (!component || component->object().mIsGone) return;
    SceneObject& object = component->object();
    // It is no longer there while it is being torn down.
    if (std::erase(object.mComponents, component)) object.TearDown(*component);
}

void SceneObject::TearDown(Component& component) {
    Ref<Component> self = &component;
    component.mIsDoomed = true;
    if (component.mIsActive) {
        component.mIsActive = false;
        component.OnActiveChanged();
        Guard([&] { component.OnDisable(); });
    }
    if (self && component.mIsAwake) Guard([&] { component.OnDestroy(); });
    component.mIsAwake = false;
    if (component.mCallbacks) Frame::Forget();
    Graveyard::Bury(&component);
}

void SceneObject::TearDown() {
    mIsGone = true;
    if (!std::exchange(mIsDoomed, true)) transform.LeaveSiblings();
    if (mDoomedAt > 0) {
        transform.Siblings().Read();    // removes it from the list
        transform.TreeChanged();
        doomed[mDoomedAt - 1] = nullptr;
    }
    do {    // again if its hooks have made children
        while (Transform* last = transform.mChildren.TakeLast()) {
            last->mObject.mIsDoomed = true;
            last->mObject.TearDown();
        }
        if (auto below = doomedBelow.extract(&transform))
            for (size_t at : below.mapped())
                if (SceneObject* child = doomed[at]; child && child->transform.mParent == &transform) child->TearDown();
        while (!mComponents.empty()) {
            Component* component = mComponents.back();
            mComponents.pop_back();
            TearDown(*component);
        }
    } while (transform.childCount() > 0);
    transform.EndLife();
    Graveyard::Bury(this);
}

void SceneObject::BuryDoomed() {
    for (size_t i = 0; i < doomed.size(); ++i)
        if (doomed[i]) doomed[i]->TearDown();
    doomed.clear();
    doomedBelow.clear();
    for (size_t i = 0; i < doomedComponents.size(); ++i) DestroyNow(doomedComponents[i].get());
    doomedComponents.clear();
}

size_t SceneObject::SceneCount() { return Scenes::sAll.size(); }

const std::vector<Transform*>& SceneObject::Roots(size_t scene) {
    static const std::vector<Transform*> none;
    return scene < Scenes::sAll.size() ? Scenes::sAll[scene]->roots() : none;
}

SceneObject* SceneObject::Find(std::string_view path) {
    SceneObject* found = nullptr;
    size_t slash = path.find('/');
    WalkAll([&](const SceneObject& at) {
        if (at.name != path.substr(0, slash) || (slash != path.npos && at.transform.mParent)) return false;
        const Transform* place = slash == path.npos ? &at.transform : at.transform.Find(path.substr(slash + 1));
        if (place && place->mObject.mIsActive) found = &place->mObject;
        return found != nullptr;
    });
    return found;
}

SceneObject* SceneObject::FindWithTag(std::string_view tag) {
    auto all = FindAllWithTag(tag);
    return all.empty() ? nullptr : all[0];
}

std::vector<SceneObject*> SceneObject::FindAllWithTag(std::string_view tag) {
    std::vector<SceneObject*> all;
    WalkAll([&](const SceneObject& at) {
        if (at.tag == tag) all.push_back(&at.transform.mObject);
        return false;
    });
    return all;
}

}
