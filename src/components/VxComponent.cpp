/*
 * Ties a component to the entity's model object and passes its loads on to the resource layer.
 * UpdateComponent stores the object and its transform before it calls the hook, and ReleaseObject
 * calls the hook before it drops them, so both hooks can use them. Instances are looked up and
 * parked in SceneHelper under their path.
 */
#include "components/VxComponent.h"

#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "engine/bundles/Template.h"
#include "engine/sound/AudioClip.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

void VxComponent::Destroy() {
    // Comes first, while the object can still be reached: an override may have to restore it.
    UnInit();
    mOriginGameObject = {};
    mTransform = mParentTrans = {};
    EndLife();
}

void VxComponent::UpdateComponent(SceneObject* go) {
    if (!go) return;
    mOriginGameObject = go;
    mTransform = &go->transform;
    OnUpdateComponent();
}

void VxComponent::ReleaseObject() {
    if (!mOriginGameObject) return;
    OnReleaseObject();
    mOriginGameObject = {};
    mTransform = {};
}

Task<Ref<SceneObject>> VxComponent::LoadGoInstance(std::string path, int32_t priority,
                                                   Delegate<void(SceneObject*)> callback) {
    if (Ref<SceneObject> parked = callback ? SceneHelper::GetGO(path) : nullptr) {
        callback(parked.get());
        co_return parked;
    }
    Delegate<void(SceneObject*)> arrive;
    if (callback) {
        auto tell = [path, callback](SceneObject* go) {
            SceneHelper::OnNewGO(path, go);
            callback(go);
        };
        // The wrapper gets the life of `callback`, since the lambda by itself knows nothing of it.
        arrive = {tell, callback.life()};
    }
    Ref<SceneObject> made = co_await ResourceHelper::LoadGameObjectAsync(path, arrive, priority);
    // With a callback, `tell` has this task, and does it before the caller sees the object.
    if (!callback) SceneHelper::OnNewGO(path, made.get());
    co_return made;
}

void VxComponent::LoadGoInstance(std::string path, Delegate<void(SceneObject*)> callback, int32_t priority) {
    LoadGoInstance(std::move(path), priority, std::move(callback));
}

Task<Asset<Template>> VxComponent::LoadGo(std::string path, int32_t priority,
                                          Delegate<void(Asset<Template>)> callback) {
    return ResourceHelper::LoadResourceAsync<Template>(std::move(path), std::move(callback), priority);
}

Task<Asset<AudioClip>> VxComponent::LoadAudio(std::string path) {
    return ResourceHelper::LoadResourceAsync<AudioClip>(std::move(path));
}

void VxComponent::DestroyObj(const std::string& path, SceneObject* go) { SceneHelper::CacheGO(path, go); }

void VxComponent::SetParent(Transform* trans) { GlobalContext::AssignModelRoot(trans); }

}
