#pragma once
#include <map>
#include <memory>
#include <optional>

#include "base/OrderedMap.h"
#include "components/VxModel.h"

namespace Orvane {

class CapsuleCollider;
struct Part;

// The model of a player: a skeleton whose parts (body, head, weapons) can be exchanged and are drawn as one mesh. It
// can sit on a mount, which can carry further mounts, or on a throne. Calls before the model is loaded take effect when
// it is.
class PlayerModel : public VxModel {
public:
    PlayerModel();
    ~PlayerModel() override;

    virtual void ChangePart(std::string part, std::string path);    // `part` is one of Part's names
    virtual void RevertPart(std::string part);                      // shows the model's own part again
    std::string PathOf(const std::string& part) const;    // path of the part that was asked for; "" for the model's own
    virtual void Ride(std::string path, int32_t magicType);
    virtual void UnRide();
    virtual Task<> Throne(std::string path, std::string animPath);
    virtual void UnThrone();
    // The mount's effects are shown at every picture quality.
    virtual void SetAlwaysEffect() { mAlwaysEffect = true; }
    // Hangs a further mount on hanging point `index` of the mount, counted from 0.
    virtual void MoreRideMount(int32_t modelId, int32_t index);
    virtual void DeleteMoreMountModel();

    void UnInit() override;
    void Loop() override;
    void DestroyObj(const std::string& path, SceneObject* go) override;

protected:
    void AfterCreateGameObject() override;
    Transform* GetBoneRootTransfrom() override { return mRoot ? mRoot.get() : transform(); }
    void CollectComponent(bool needHideWeaponEff) override;
    void BeforeReturn() override;
    bool LoadComplete(std::string path) override;

private:
    // PlayerModelParts.cpp: the parts.
    std::shared_ptr<const Part> GenerateMesh(const std::vector<SkinnedMeshRenderer*>& renderers) const;
    void TakeOwnParts();
    void OnPartLoaded(SceneObject* go, const std::string& part, const std::string& path);
    void ReleasePartObj(const std::string& part);
    void UpdateRender();
    void ClearParts();
    Transform* FindBone(const std::string& name) const;

    OrderedMap<std::string, std::string> mLoadPart;    // path of each part that was asked for, by part name
    std::map<std::string, std::shared_ptr<const Part>> mPartDic;         // the parts that are drawn, by name
    std::map<std::string, std::shared_ptr<const Part>> mCachePartDic;    // the model's own parts, by name
    // Objects of the exchanged parts; kept so that their bundles stay loaded.
    std::map<std::string, Ref<SceneObject>> mHeroPartObj;
    bool mIsDirty = false;    // the mesh is built again in the next Loop
    Ref<Transform> mRoot;     // the figure inside the model's object; on a mount it is moved below the mount
    Ref<SkinnedMeshRenderer> mPlayerRender;    // draws all parts; null if the model has no such renderer

    // PlayerModelMount.cpp: the mount, and further mounts that hang on it.
    struct Capsule {
        Vector3 center;
        float radius, height;
    };
    struct Place {    // local position, scale and rotation
        Vector3 position, scale;
        Quaternion rotation;
    };
    struct MoreMount {
        std::string path;
        Ref<SceneObject> object;
    };
    void OnMountLoaded(SceneObject* go, const std::string& path, int32_t magicType, int32_t index);
    // Puts the figure back into the model; the caller returns the mount's object to the cache.
    Ref<SceneObject> LeaveMount();
    void UpdateMountEffect();
    void CreatePendingMounts();
    void CreateModel(const std::string& path, int32_t index);
    void OnMoreMountLoaded(SceneObject* go, const std::string& path, int32_t index);
    Transform* HangingPoint(int32_t index) const;
    void Attach(SceneObject& go, Transform& parent);    // hangs `go` below `parent`, shown or hidden like the model
    // Takes it out of the model's lists and returns it to the cache.
    void Detach(const std::string& path, SceneObject& go);
    void ReturnMoreMounts();

    std::string mRidePath;                    // path of the mount that was asked for
    int32_t mRideMagicType = -1;              // MagicType of the mount that was asked for; -1: none
    int32_t mLoadMagicType = -1;              // MagicType of the mount that is shown; -1: none
    int32_t rideLoadIndex = 0;                // counts the loads of mounts; the result of an older load is returned
    Ref<SceneObject> mMountGo;                // the mount's object, renamed to "mount" while it is used
    std::string mMountName;                   // its own name
    std::optional<Place> mRootPlace;          // where mRoot was in the model, while it sits on a mount
    Ref<CapsuleCollider> mCapsuleCollider;    // the model's collider, in which it can be hit
    std::optional<Capsule> mCapsule;          // the collider's own size, while it has the size of the mount's
    // The mount's effects that are shown from medium and from high quality on.
    std::vector<Ref<Transform>> mMiddleMountEffect, mHighMountEffect;
    bool mAlwaysEffect = false;
    int32_t mQuality;                             // picture quality at which the effects were shown or hidden last
    std::vector<Ref<Transform>> mHangingPoint;    // points for further mounts; null: the mount has no such bone
    // Paths of further mounts that aren't loaded yet, by hanging point.
    OrderedMap<int32_t, std::string> mLoadMountDic;
    OrderedMap<int32_t, MoreMount> mMoreMounts;    // further mounts that are shown, by hanging point

    // PlayerModelThrone.cpp
    void ReturnThrone();
    Task<> CheckThroneAnim();

    bool mIsThrone = false;                      // a throne was asked for
    std::string mThronePath, mThroneAnimPath;    // paths of the throne that was asked for, and of its motions
    Ref<SceneObject> mThroneObj;                 // the throne that is shown ...
    std::string mShownThronePath;                // ... and its path
    // Names of the motions that were added to the throne, from the file at ...
    std::vector<std::string> mThroneMotions;
    std::string mThroneMotionPath;    // ... this path; the file stays loaded as long
};

// The hero's model: loaded before others, and reported when it is shown.
class HeroModel : public PlayerModel {
public:
    using PlayerModel::LoadGoInstance;
    Task<Ref<SceneObject>> LoadGoInstance(std::string path, int32_t priority,
                                          Delegate<void(SceneObject*)> callback = {}) override;
    bool SetVisible(bool isShow) override;

private:
    static constexpr int32_t FIRST = 2;    // priority of its loads
};

}
