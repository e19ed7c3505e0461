#pragma once
#include <map>
#include <memory>
#include <optional>

#include "base/OrderedMap.h"
#include "components/VxModel.h"

namespace Orvane {

class CapsuleCollider;
struct Part;

// The model of players: a skeleton whose pieces (body, head, weapons) can be changed, drawn as one mesh. It can sit on a
// mount, which carries further mounts, or on a throne. Changes that are asked for before the model is there wait for it.
class PlayerModel : public VxModel {
public:
    PlayerModel();
    ~PlayerModel() override;

    virtual void ChangePart(std::string part, std::string path);    // `part` is one of Part's names
    virtual void RevertPart(std::string part);                      // back to the model's own piece
    std::string PathOf(const std::string& part) const;              // of the piece asked for; "": the model's own
    virtual void Ride(std::string path, int32_t magicType);
    virtual void UnRide();
    virtual Task<> Throne(std::string path, std::string animPath);
    virtual void UnThrone();
    virtual void SetAlwaysEffect() { mAlwaysEffect = true; }       // the mount's effects stay, whatever the quality
    virtual void MoreRideMount(int32_t modelId, int32_t index);    // a further mount on point `index`, from 0 on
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
    // PlayerModelParts.cpp: the pieces.
    std::shared_ptr<const Part> GenerateMesh(const std::vector<SkinnedMeshRenderer*>& renderers) const;
    void TakeOwnParts();
    void OnPartLoaded(SceneObject* go, const std::string& part, const std::string& path);
    void ReleasePartObj(const std::string& part);
    void UpdateRender();
    void ClearParts();
    Transform* FindBone(const std::string& name) const;

    OrderedMap<std::string, std::string> mLoadPart;                 // paths of the pieces asked for, by their names
    std::map<std::string, std::shared_ptr<const Part>> mPartDic;    // what is drawn
    std::map<std::string, std::shared_ptr<const Part>> mCachePartDic;    // the model's own pieces
    std::map<std::string, Ref<SceneObject>> mHeroPartObj;    // where changed pieces come from: they hold their bundles
    bool mIsDirty = false;                                   // the mesh is made anew in the next loop
    Ref<Transform> mRoot;                                    // the figure in the model's object: it sits on the mount
    Ref<SkinnedMeshRenderer> mPlayerRender;                  // draws all pieces; null: the model has none

    // PlayerModelMount.cpp: what it sits on, and what that carries.
    struct Capsule {
        Vector3 center;
        float radius, height;
    };
    struct Place {    // below the parent
        Vector3 position, scale;
        Quaternion rotation;
    };
    struct MoreMount {
        std::string path;
        Ref<SceneObject> object;
    };
    void OnMountLoaded(SceneObject* go, const std::string& path, int32_t magicType, int32_t index);
    Ref<SceneObject> LeaveMount();    // gives the figure its place back; the result has still to go back to the cache
    void UpdateMountEffect();
    void CreatePendingMounts();
    void CreateModel(const std::string& path, int32_t index);
    void OnMoreMountLoaded(SceneObject* go, const std::string& path, int32_t index);
    Transform* HangingPoint(int32_t index) const;
    void Attach(SceneObject& go, Transform& parent);          // as visible as the model
    void Detach(const std::string& path, SceneObject& go);    // back to the cache
    void ReturnMoreMounts();

    std::string mRidePath;                                               // of the mount asked for
    int32_t mRideMagicType = -1;                                         // the mount asked for; -1: none
    int32_t mLoadMagicType = -1;                                         // the mount shown; -1: none
    int32_t rideLoadIndex = 0;                                           // loads of mounts begun
    Ref<SceneObject> mMountGo;                                           // its name is "mount" ...
    std::string mMountName;                                              // ... and was this
    std::optional<Place> mRootPlace;                                     // that of mRoot, while it sits on the mount
    Ref<CapsuleCollider> mCapsuleCollider;                               // of the model: where it can be hit
    std::optional<Capsule> mCapsule;                                     // its own size, while it has the mount's
    std::vector<Ref<Transform>> mMiddleMountEffect, mHighMountEffect;    // shown from this quality on
    bool mAlwaysEffect = false;
    int32_t mQuality;                                  // for which the effects were switched
    std::vector<Ref<Transform>> mHangingPoint;         // of further mounts; null: the bone is missing
    OrderedMap<int32_t, std::string> mLoadMountDic;    // further mounts that aren't there yet, by their points
    OrderedMap<int32_t, MoreMount> mMoreMounts;        // those that are

    // PlayerModelThrone.cpp
    void ReturnThrone();
    Task<> CheckThroneAnim();

    bool mIsThrone = false;                      // one is asked for
    std::string mThronePath, mThroneAnimPath;    // of that
    Ref<SceneObject> mThroneObj;                 // the one shown ...
    std::string mShownThronePath;                // ... and its path
    std::vector<std::string> mThroneMotions;     // lent to it by the file at ...
    std::string mThroneMotionPath;               // ... this path, which is held as long
};

// That of the local hero: loaded first, and reported when it is seen.
class HeroModel : public PlayerModel {
public:
    using PlayerModel::LoadGoInstance;
    Task<Ref<SceneObject>> LoadGoInstance(std::string path, int32_t priority,
                                          Delegate<void(SceneObject*)> callback = {}) override;
    bool SetVisible(bool isShow) override;

private:
    static constexpr int32_t FIRST = 2;    // its priority
};

}
