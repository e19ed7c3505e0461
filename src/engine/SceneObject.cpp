#include "engine/SceneObject.h"

#include <algorithm>
#include <array>

#include "engine/Frame.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "engine/Time.h"
#include "engine/Waits.h"

namespace Orvane {

namespace {
    std::vector<SceneObject*>& doomed = *new std::vector<SceneObject*>;
    std::vector<Ref<Component>>& doomedComponents = *new std::vector<Ref<Component>>;

    template <class F> void Guard(F&& call) {
        try { call(); }
        catch (...) { Log::Exception(std::current_exception()); }
    }

    constexpr std::array<std::string_view, 32> LAYERS = {
        "Default", "TransparentFX", "Ignore Raycast", "", "Water", "UI", "", "", "Ground", "GroundNormal", "ModelNormal",
        "Entity", "Hud", "ModelRT"};
}

int Layer(std::string_view name) {
    auto found = std::find(LAYERS.begin(), LAYERS.end(), name);
    return name.empty() || found == LAYERS.end() ? -1 : int(found - LAYERS.begin());
}

std::string_view LayerName(int layer) { return layer >= 0 && layer < 32 ? LAYERS[size_t(layer)] : ""; }

Transform& Component::transform() const { return mObject->transform; }

void Component::set_enabled(bool enabled) {
    mIsEnabled = enabled;
    Refresh();
}

void Component::Refresh() {
    bool isOnActive = mObject->mIsActive && !mObject->mIsGone;
    Ref<Component> self = this;
    if (isOnActive && !mIsAwake) {
        mIsAwake = true;
        Guard([&] { OnAwake(); });
        if (!self) return;
    }
    bool isActive = isOnActive && mIsEnabled;
    if (isActive == mIsActive) return;
    mIsActive = isActive;
    OnActiveChanged();
    Guard([&] { isActive ? OnEnable() : OnDisable(); });
}

SceneObject* SceneObject::Create(std::string name, Transform* parent) {
    auto* object = new SceneObject(std::move(name));
    object->mScene = parent ? parent->mObject.mScene : Scenes::active();
    object->transform.mParent = parent;
    object->transform.Siblings().push_back(&object->transform);
    object->transform.mIsDirty = true;
    object->RefreshActive();
    return object;
}

void SceneObject::Attach(Component* component, uint8_t callbacks) {
    component->mObject = this;
    component->mCallbacks = callbacks;
    mComponents.push_back(component);
    if (callbacks) Frame::Register(static_cast<Behaviour&>(*component), callbacks);
    component->Refresh();
}

void SceneObject::SetActive(bool active) {
    mIsActiveSelf = active;
    RefreshActive();
}

void SceneObject::RefreshActive() {
    bool isActive = mIsActiveSelf && (!transform.mParent || transform.mParent->mObject.mIsActive);
    if (isActive == mIsActive || mIsGone) return;
    mIsActive = isActive;
    Ref<SceneObject> self = this;
    for (size_t i = 0; self && i < mComponents.size(); ++i) mComponents[i]->Refresh();
    for (size_t i = 0; self && i < transform.childCount(); ++i) transform.GetChild(i)->mObject.RefreshActive();
}

void SceneObject::SetLayer(int value, bool withChildren) {
    layer = value;
    if (withChildren) for (Transform* child : transform.children()) child->mObject.SetLayer(value, true);
}

void SceneObject::SetScene(Scene& scene) {
    mScene = &scene;
    for (Transform* child : transform.mChildren) child->mObject.SetScene(scene);
}

void KeepAcrossScenes(SceneObject* object) {
    if (object) object->transform.root().object().Keep();
}

void SceneObject::Keep() {
    if (mScene == &Scenes::kept() || mIsDoomed) return;
    std::erase(transform.Siblings(), &transform);
    SetScene(Scenes::kept());
    transform.Siblings().push_back(&transform);
}

SceneObject* Clone(const SceneObject& original, Transform* parent) { return original.Copy(parent); }

SceneObject* SceneObject::Copy(Transform* parent) const {
    const SceneObject& original = *this;
    auto* copy = new SceneObject(original.name);
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->mIsActiveSelf = original.mIsActiveSelf;
    copy->mScene = parent ? &parent->object().scene() : Scenes::active();
    copy->transform.mParent = parent;
    copy->transform.mPosition = original.transform.mPosition;
    copy->transform.mRotation = original.transform.mRotation;
    copy->transform.mScale = original.transform.mScale;
    copy->transform.mIsDirty = true;

    // Children and components first, awake only when the whole tree stands: mIsGone keeps them still.
    copy->mIsGone = true;
    for (Transform* child : original.transform.children()) child->object().Copy(&copy->transform);
    for (Component* component : original.mComponents) {
        if (component->mIsDoomed) continue;
        if (!component->mCopy) {
            Log::Error("A component of " + original.name + " can't be copied.");
            continue;
        }
        Component* made = component->mCopy(*component);
        made->mCopy = component->mCopy;
        copy->Attach(made, component->mCallbacks);
    }
    copy->mIsGone = false;
    copy->transform.Siblings().push_back(&copy->transform);
    bool isInside = parent && parent->object().mIsGone;
    if (!isInside) copy->RefreshActive();
    return copy;
}

void SceneObject::Doom() {
    if (mIsDoomed) return;
    mIsDoomed = true;
    std::erase(transform.Siblings(), &transform);        // look-ups and child counts pass it over from now on
    doomed.push_back(this);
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
    object->Doom();
    object->TearDown();
}

void DestroyNow(Component* component) {
    if (!component || component->object().mIsGone) return;
    SceneObject& object = component->object();
    std::erase(object.mComponents, component);
    object.TearDown(*component);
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
    while (!transform.mChildren.empty()) {
        SceneObject& child = transform.mChildren.back()->mObject;
        transform.mChildren.pop_back();
        child.mIsDoomed = true;
        child.TearDown();
    }
    for (size_t i = 0; i < doomed.size(); ++i)           // children that were destroyed on their own this frame
        if (doomed[i] && doomed[i] != this && doomed[i]->transform.mParent == &transform) std::exchange(doomed[i], nullptr)->TearDown();
    while (!mComponents.empty()) {
        Component* component = mComponents.back();
        mComponents.pop_back();
        TearDown(*component);
    }
    std::replace(doomed.begin(), doomed.end(), this, static_cast<SceneObject*>(nullptr));
    transform.EndLife();
    Graveyard::Bury(this);
}

void SceneObject::BuryDoomed() {
    for (size_t i = 0; i < doomed.size(); ++i) if (doomed[i]) doomed[i]->TearDown();
    doomed.clear();
    for (size_t i = 0; i < doomedComponents.size(); ++i) DestroyNow(doomedComponents[i].get());
    doomedComponents.clear();
}

size_t SceneObject::SceneCount() { return Scenes::sAll.size(); }

const std::vector<Transform*>& SceneObject::Roots(size_t scene) {
    static const std::vector<Transform*> none;
    return scene < Scenes::sAll.size() ? Scenes::sAll[scene]->mRoots : none;
}

SceneObject* SceneObject::Find(std::string_view path) {
    SceneObject* found = nullptr;
    size_t slash = path.find('/');
    WalkAll([&](const SceneObject& at) {
        if (at.name != path.substr(0, slash) || (slash != path.npos && at.transform.mParent)) return false;
        Transform* place = slash == path.npos ? nullptr : at.transform.Find(path.substr(slash + 1));
        auto* here = slash == path.npos ? const_cast<SceneObject*>(&at) : place ? &place->mObject : nullptr;
        found = here && here->mIsActive ? here : nullptr;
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
    WalkAll([&](const SceneObject& at) { if (at.tag == tag) all.push_back(const_cast<SceneObject*>(&at)); return false; });
    return all;
}

}
