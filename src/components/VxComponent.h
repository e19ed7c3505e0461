#pragma once
#include <cstdint>
#include <string>

#include "base/Delegate.h"
#include "base/Task.h"
#include "base/Value.h"
#include "components/ComEvent.h"
#include "engine/objects/Asset.h"

namespace Orvane {

class AudioClip;
class SceneObject;
class Template;
class Transform;
class VxListener;

// A part of an entity: its look, its motions, its sounds ... The entity owns its components and calls them. They talk
// to each other only by events (ComEvent) on the entity's bus; include VxListener.h to post events or to listen.
// Entities are pooled with their components: Create and Destroy begin and end a life. Tasks, listeners and loads of an
// earlier life do nothing in the next one; what an old load brings is returned to the cache.
class VxComponent : public Living {
public:
    explicit VxComponent(std::string name) : mName(std::move(name)) {}
    virtual ~VxComponent() = default;

    const std::string& name() const { return mName; }
    int64_t id() const { return mId; }    // id of the entity
    void SetID(int64_t id) { mId = id; }
    bool inView() const { return mInView; }    // the player sees the entity; set by the entity before each Loop
    void set_inView(bool isInView) {
        if (mInView == isInView) return;
        mInView = isInView;
        OnInViewChange();
    }
    // The entity is hidden, for instance by stealth; set by the entity before each Loop.
    bool inHide() const { return mInHide; }
    void set_inHide(bool isHidden) {
        if (mInHide == isHidden) return;
        mInHide = isHidden;
        OnInHideChange();
    }

    void AddEventListener(VxListener* listener) { mListener = listener; }    // the entity's bus
    void Create() {
        Wake();
        Init();
    }
    void Destroy();
    void UpdateComponent(SceneObject* go);    // called when the entity has a new model object; null is ignored

    void ReleaseObject();    // called before the model object goes back to the cache

    virtual void Init() {}      // registers listeners
    virtual void UnInit() {}    // removes the listeners, and returns all that the component has loaded
    void Step() {               // called by the entity once a frame
        if (mIsAwake) Loop();
    }
    virtual void Loop() { Rest(); }    // one that has nothing to do here may Rest, and must Wake when it has

    // Makes an instance of the template at `path`; null if it can't be loaded. With a callback an instance from the
    // cache may be taken, and the callback is then called inside this call; without one the instance is always new.
    virtual Task<Ref<SceneObject>> LoadGoInstance(std::string path, int32_t priority,
                                                  Delegate<void(SceneObject*)> callback = {});
    virtual void LoadGoInstance(std::string path, Delegate<void(SceneObject*)> callback, int32_t priority = 0);
    // Loads the template, without making an instance.
    virtual Task<Asset<Template>> LoadGo(std::string path, int32_t priority,
                                         Delegate<void(Asset<Template>)> callback = {});
    Task<Asset<AudioClip>> LoadAudio(std::string path);
    virtual void DestroyObj(const std::string& path, SceneObject* go);    // returns an instance to the cache

    template <class Listener> void AddEvent(int32_t eventId, const Listener& listener);
    template <class Listener> void RemoveEvent(int32_t eventId, const Listener& listener);
    // The types must be those of the event: write int64_t(0).
    template <class... Args> void SendEvent(int32_t eventId, const Args&... args);

protected:
    virtual void OnUpdateComponent() {}    // called when mOriginGameObject is a new object
    // Called before mOriginGameObject is returned: undo here what was changed in it.
    virtual void OnReleaseObject() {}
    virtual void OnInViewChange() {}
    virtual void OnInHideChange() {}
    void SetParent(Transform* trans);    // moves `trans` below the root of all models
    void Wake() { mIsAwake = true; }
    void Rest() { mIsAwake = false; }

private:
    bool mInView = false, mInHide = false, mIsAwake = true;    // first: the entity reads them in each frame

protected:
    int64_t mId = 0;
    VxListener* mListener = nullptr;    // null: events are neither posted nor received
    Ref<SceneObject> mOriginGameObject;
    Ref<Transform> mTransform, mParentTrans;

private:
    std::string mName;
};

}
