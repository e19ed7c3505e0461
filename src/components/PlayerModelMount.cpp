/*
 * Seats the figure on a mount, hangs further mounts on that mount, and undoes both. Ride notes the
 * request and loads the object; OnMountLoaded checks that it is still wanted, moves the figure and
 * borrows the mount's collider size. LeaveMount restores what was saved then, for UnRide as well
 * as for the return of the whole model. Further mounts wait in mLoadMountDic until they are loaded
 * and their hanging point exists, then move to mMoreMounts.
 */
#include "components/Part.h"
#include "components/PlayerModel.h"
#include "components/VxListener.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Collider.h"
#include "platform/PerformManager.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    std::vector<Ref<Transform>> FindAll(SceneObject& go, std::string_view name) {
        std::vector<Transform*> found = CommonHelper::FindChildList(&go.transform, name);
        return {found.begin(), found.end()};
    }

    void Switch(const std::vector<Ref<Transform>>& effects, bool isOn) {
        for (auto& effect : effects)
            if (effect && effect->object().activeSelf() != isOn) effect->object().SetActive(isOn);
    }
}

void PlayerModel::Attach(SceneObject& go, Transform& parent) {
    if (!go.activeSelf()) go.SetActive(true);
    CommonHelper::SetParent(&go.transform, &parent, SetParentStyle::ResetLocal);
    go.SetLayer(mOriginGameObject->layer(), true);
    for (auto* renderer : go.GetComponentsInChildren<Renderer>()) renderer->set_enabled(mIsVisible);
}

void PlayerModel::Detach(const std::string& path, SceneObject& go) {
    // Must run while the object still hangs in place, as its renderers are recognised by their
    // position in the hierarchy. Listeners are told next, before the object goes back.
    std::erase_if(mRenders, [&](auto& renderer) { return renderer && renderer->transform().IsChildOf(go.transform); });
    SendEvent(ComEvent::ATTACHED_RELEASE_EVENT, ValueList{Value(Ref<SceneObject>(&go))});
    DestroyObj(path, &go);
}

void PlayerModel::Ride(std::string path, int32_t magicType) {
    if (path.empty()) return;
    // Comes before the new values are stored, since UnRide clears them.
    if (mRideMagicType != -1) UnRide();
    mRidePath = path;
    mRideMagicType = magicType;
    if (!mOriginGameObject) return;
    LoadGoInstance(path,
                   Delegate<void(SceneObject*)>([this, path, magicType, index = ++rideLoadIndex](
                                                    SceneObject* go) { OnMountLoaded(go, path, magicType, index); },
                                                life()));
}

void PlayerModel::OnMountLoaded(SceneObject* go, const std::string& path, int32_t magicType, int32_t index) {
    // After Ride(A) and Ride(B) the loads have index 1 and 2; when A arrives, 1 isn't the current
    // index and A goes back to the cache. UnRide doesn't change the index, but sets mRideMagicType
    // to -1, which refuses a load still under way.
    bool isWanted = mOriginGameObject && index == rideLoadIndex && magicType == mRideMagicType && magicType != -1 &&
                    magicType != mLoadMagicType;
    if (!isWanted) {
        if (go) DestroyObj(path, go);
        return;
    }
    // The request stays noted and mLoadMagicType stays -1, so LoadComplete can call Ride again
    // once the file is there.
    if (!go) return GlobalContext::eventDispatcher->Execute(VxEventType::OnResourceLoadedError, int64_t(id()), path);

    mLoadMagicType = magicType;
    mMountGo = go;
    mMountName = std::exchange(go->name, Part::MOUNT);
    Attach(*go, *mTransform);
    if (mRoot) {
        // Saved before the figure changes its parent, as local values then refer to the seat.
        mRootPlace = {mRoot->localPosition(), mRoot->localScale(), mRoot->localRotation()};
        Transform* seat = CommonHelper::FindChild(&go->transform, "guadian_mount");
        mRoot->SetParent(seat ? seat : &go->transform);
        mRoot->set_localPosition({});
        mRoot->set_localRotation({});
    }
    auto* capsule = go->GetComponent<CapsuleCollider>();
    if (mCapsuleCollider && capsule) {
        mCapsule = {mCapsuleCollider->center(), mCapsuleCollider->radius(), mCapsuleCollider->height()};
        mCapsuleCollider->set_center(capsule->center());
        mCapsuleCollider->set_radius(capsule->radius());
        mCapsuleCollider->set_height(capsule->height());
    }
    // Has to follow Attach: the hanging points are searched below the model, and
    // CreatePendingMounts needs those of the new mount.
    CollectComponent(false);
    if (!mAlwaysEffect) {
        mMiddleMountEffect = FindAll(*go, "mid");
        mHighMountEffect = FindAll(*go, "high");
        UpdateMountEffect();
    }
    // Listeners of these two events may dismount inside the call.
    if (mCapsule) SendEvent(ComEvent::BEHIT_BOX_UPDATE_EVENT, int64_t(0));
    if (mMountGo.get() == go) SendEvent(ComEvent::LOAD_RIDE_COMPLETE, int64_t(magicType));
    if (mMountGo.get() == go) CreatePendingMounts();
}

void PlayerModel::UnRide() {
    mRideMagicType = -1;
    std::string path = std::exchange(mRidePath, "");
    // LeaveMount resets mCapsule, so this is read first.
    bool hadCapsule = mCapsule.has_value();
    Ref<SceneObject> mount = LeaveMount();
    if (!mount) return;
    SetParent(&mount->transform);
    CollectComponent(false);
    // Listeners let go of the mount's object before it goes back to the cache.
    SendEvent(ComEvent::UNLOAD_RIDE, int64_t(0));
    if (mount) DestroyObj(path, mount.get());
    if (hadCapsule) SendEvent(ComEvent::BEHIT_BOX_UPDATE_EVENT, int64_t(0));
}

Ref<SceneObject> PlayerModel::LeaveMount() {
    mLoadMagicType = -1;
    // Further mounts hang on the mount's bones and would otherwise go back to the cache with it.
    ReturnMoreMounts();
    if (mRootPlace && mRoot && mTransform) {
        mRoot->SetParent(mTransform.get(), false);
        mRoot->SetSiblingIndex(0);    // other code expects the figure as the model's first child
        mRoot->set_localPosition(mRootPlace->position);
        mRoot->set_localRotation(mRootPlace->rotation);
        mRoot->set_localScale(mRootPlace->scale);
    }
    mRootPlace.reset();
    if (mCapsule && mCapsuleCollider) {
        mCapsuleCollider->set_center(mCapsule->center);
        mCapsuleCollider->set_radius(mCapsule->radius);
        mCapsuleCollider->set_height(mCapsule->height);
    }
    mCapsule.reset();
    // Effects hidden because of the picture quality are shown again, so that the next user of the
    // mount's object doesn't find them switched off.
    Switch(std::exchange(mMiddleMountEffect, {}), true);
    Switch(std::exchange(mHighMountEffect, {}), true);
    if (mMountGo) mMountGo->name = mMountName;
    return std::exchange(mMountGo, {});
}

void PlayerModel::UpdateMountEffect() {
    // A quality outside LOW to HIGH leaves the effects as they are. At MID the "mid" effects are
    // shown and the "high" ones hidden; at HIGH both are shown.
    if (mAlwaysEffect || mQuality < PerformManager::LOW || mQuality > PerformManager::HIGH) return;
    Switch(mMiddleMountEffect, mQuality >= PerformManager::MID);
    Switch(mHighMountEffect, mQuality == PerformManager::HIGH);
}

void PlayerModel::CollectComponent(bool needHideWeaponEff) {
    VxModel::CollectComponent(needHideWeaponEff);
    mHangingPoint.clear();
    int32_t count = mTransform ? ParamConfigHelper::GetInt("multipleMountMaGuest", 0) : 0;
    // Bones are numbered from 1, hanging points from 0: "multi_mount_1" belongs to index 0. A
    // missing bone still takes up an entry, so the later ones keep their index.
    for (int32_t i = 1; i <= count; ++i) {
        Transform* bone = CommonHelper::FindChild(mTransform.get(), "multi_mount_" + std::to_string(i));
        mHangingPoint.push_back(bone ? HolderAt(*bone, "back_multi_mount_" + std::to_string(i)) : nullptr);
    }
}

Transform* PlayerModel::HangingPoint(int32_t index) const {
    return index >= 0 && size_t(index) < mHangingPoint.size() ? mHangingPoint[size_t(index)].get() : nullptr;
}

void PlayerModel::MoreRideMount(int32_t modelId, int32_t index) {
    std::string path = modelId == 0 ? "" : ConfigHelper::GetModelPath(ConfigHelper::GetFlxConfig("model", modelId));
    if (path.empty()) return;
    if (!mLoadMountDic.Has(index)) mLoadMountDic[index] = path;
    // The points may not have been collected since the hierarchy changed, so they are searched
    // once more. If the point is still missing, the request waits in mLoadMountDic for the next
    // mount.
    if (!HangingPoint(index)) CollectComponent(false);
    if (HangingPoint(index)) CreateModel(path, index);
}

void PlayerModel::CreatePendingMounts() {
    // Works on a copy, because OnMoreMountLoaded removes entries and may do so during the loop if
    // a load ends at once.
    auto pending = mLoadMountDic;
    for (auto& [index, path] : pending) CreateModel(path, index);
}

void PlayerModel::CreateModel(const std::string& path, int32_t index) {
    LoadGoInstance(path, Delegate<void(SceneObject*)>(
                             [this, path, index](SceneObject* go) { OnMoreMountLoaded(go, path, index); }, life()));
}

void PlayerModel::OnMoreMountLoaded(SceneObject* go, const std::string& path, int32_t index) {
    if (!go) return;
    const std::string* wanted = mLoadMountDic.Find(index);
    Transform* point = HangingPoint(index);
    // Of two loads for the same point and path, the first takes the entry away; the second finds
    // none and its object goes back.
    if (!mOriginGameObject || !wanted || *wanted != path || !point) return DestroyObj(path, go);
    mLoadMountDic.Remove(index);
    MoreMount former = std::exchange(mMoreMounts[index], {path, go});
    if (former.object) Detach(former.path, *former.object);
    Attach(*go, *point);
    CollectComponent(false);
}

void PlayerModel::DeleteMoreMountModel() {
    // Loads still under way find no entry when they arrive and are returned.
    mLoadMountDic.clear();
    ReturnMoreMounts();
}

void PlayerModel::ReturnMoreMounts() {
    // The list is emptied first, so a listener called by Detach doesn't find objects that are
    // about to leave.
    for (auto& [index, more] : std::exchange(mMoreMounts, {}))
        if (more.object) Detach(more.path, *more.object);
}

}
