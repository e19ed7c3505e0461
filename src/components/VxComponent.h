#pragma once
#include <cstdint>
#include <string>

#include "base/Delegate.h"
#include "base/Task.h"
#include "base/Value.h"
#include "components/ComEvent.h"
#include "engine/Asset.h"

namespace Orvane {

class AudioClip;
class SceneObject;
class Template;
class Transform;
class VxListener;

// A part of an entity: its look, its motions, its sounds ... The entity owns its components and calls them; they talk to
// one another only by events (ComEvent) on the entity's bus. Include VxListener.h to post or hear them.
//
// Create and Destroy begin and end a life: entities are pooled with their components. Tasks, listeners and loads of the
// old life are silent in the next; what a load brings too late goes back to where it came from.
class VxComponent : public Living {
public:
    explicit VxComponent(std::string name) : mName(std::move(name)) {}
    virtual ~VxComponent() = default;

    const std::string& name() const { return mName; }
    int64_t id() const { return mId; }    // of the entity
    void SetID(int64_t id) { mId = id; }
    bool inView() const { return mInView; }    // of the player; written by the entity before each Loop
    void set_inView(bool isInView);
    bool inHide() const { return mInHide; }    // stealth and the like; written by the entity before each Loop
    void set_inHide(bool isHidden);

    void AddEventListener(VxListener* listener) { mListener = listener; }    // the entity's bus
    void Create() { Init(); }
    void Destroy();
    void UpdateComponent(SceneObject* go);    // the entity has a new model object; null is passed over

    void ReleaseObject();    // the model object is about to go back to the cache

    virtual void Init() {}      // registers listeners
    virtual void UnInit() {}    // removes them, and gives back all that the component holds
    virtual void Loop() {}      // once a frame

    // An instance of the template at `path`: null when there is none. With a callback a parked instance is taken, and
    // handed over inside this call; without one the instance is always a new one.
    virtual Task<Ref<SceneObject>> LoadGoInstance(std::string path, int32_t priority,
                                                  Delegate<void(SceneObject*)> callback = {});
    virtual void LoadGoInstance(std::string path, Delegate<void(SceneObject*)> callback, int32_t priority = 0);
    virtual Task<Asset<Template>> LoadGo(std::string path, int32_t priority,
                                         Delegate<void(Asset<Template>)> callback = {});    // no instance
    Task<Asset<AudioClip>> LoadAudio(std::string path);
    virtual void DestroyObj(const std::string& path, SceneObject* go);    // parks an instance for the next who asks

    template <class Listener> void AddEvent(int32_t eventId, const Listener& listener);
    template <class Listener> void RemoveEvent(int32_t eventId, const Listener& listener);
    template <class... Args> void SendEvent(int32_t eventId, const Args&... args);    // exact types: int64_t(0)

protected:
    virtual void OnUpdateComponent() {}    // mOriginGameObject is new
    virtual void OnReleaseObject() {}      // mOriginGameObject is still there: put back what was changed in it
    virtual void OnInViewChange() {}
    virtual void OnInHideChange() {}
    void SetParent(Transform* trans);                           // below the root of all models
    static SceneObject* TakeParked(const std::string& path);    // out of the scene's cache; null: none

    int64_t mId = 0;
    VxListener* mListener = nullptr;    // null: the component neither posts nor hears
    Ref<SceneObject> mOriginGameObject;
    Ref<Transform> mTransform, mParentTrans;

private:
    std::string mName;
    bool mInView = false, mInHide = false;
};

}
