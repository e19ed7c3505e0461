/*
 * Ties the parts, the mount and the throne to the life of the model's object. Requests are kept as
 * paths: AfterCreateGameObject carries them out once the object exists, BeforeReturn takes off
 * what was attached, and UnInit forgets the mount and the throne. LoadComplete repeats a request
 * whose resource has been downloaded since.
 */
#include "components/PlayerModel.h"

#include "components/Part.h"
#include "components/VxListener.h"
#include "context/GlobalContext.h"
#include "context/Whereabouts.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "platform/PerformManager.h"

namespace Orvane {

PlayerModel::PlayerModel()
    : mQuality(GlobalContext::performManager ? GlobalContext::performManager->GetQuality() : 0) {}
PlayerModel::~PlayerModel() = default;

void PlayerModel::AfterCreateGameObject() {
    mCapsuleCollider = mOriginGameObject->GetComponent<CapsuleCollider>();
    TakeOwnParts();
    // ChangePart writes to mLoadPart, so the loop goes by index.
    for (size_t i = 0; i < mLoadPart.size(); ++i) ChangePart(mLoadPart.At(i).first, mLoadPart.At(i).second);
    // If a mount was asked for before, Ride clears both members through UnRide and then sets them
    // again; its arguments are copies and survive that.
    Ride(mRidePath, mRideMagicType);
    if (mIsThrone) Throne(mThronePath, mThroneAnimPath);
    UpdateRender();
}

void PlayerModel::BeforeReturn() {
    ReturnThrone();
    std::string ride = mRidePath;
    if (Ref<SceneObject> mount = LeaveMount()) {
        SendEvent(ComEvent::UNLOAD_RIDE, int64_t(0));
        if (mount) DestroyObj(ride, mount.get());
    }
    mLoadMountDic.clear();
    mHangingPoint.clear();
    mCapsuleCollider = {};
    // Must follow LeaveMount, which needs mRoot to take the figure off the mount.
    ClearParts();
}

void PlayerModel::UnInit() {
    VxModel::UnInit();
    mRidePath.clear();
    mRideMagicType = -1;
    mIsThrone = mAlwaysEffect = false;
    mThronePath.clear();
    mThroneAnimPath.clear();
}

void PlayerModel::Loop() {
    VxModel::Loop();
    UpdateRender();
    int32_t quality = GlobalContext::performManager ? GlobalContext::performManager->GetQuality() : mQuality;
    if (std::exchange(mQuality, quality) != quality) UpdateMountEffect();
}

// GenerateMesh switches off the renderers it has read. The direct children are switched on again
// here, so that the next user of the cached object finds them active.
void PlayerModel::DestroyObj(const std::string& path, SceneObject* go) {
    for (size_t i = 0; i < go->transform.childCount(); ++i) go->transform.GetChild(i)->object().SetActive(true);
    VxModel::DestroyObj(path, go);
}

bool PlayerModel::LoadComplete(std::string path) {
    if (VxModel::LoadComplete(path)) return false;
    if (path == mRidePath) {
        // A mount that is already shown isn't loaded again.
        if (mLoadMagicType == -1) Ride(mRidePath, mRideMagicType);
        CreatePendingMounts();
        return true;
    }
    if (path == mThronePath) {
        Throne(mThronePath, mThroneAnimPath);
        return true;
    }
    for (auto& [part, wanted] : mLoadPart) {
        if (wanted != path) continue;
        ChangePart(part, path);
        return true;
    }
    for (auto& [index, wanted] : mLoadMountDic) {
        if (wanted != path) continue;
        CreateModel(path, index);
        return true;
    }
    return false;
}

Task<Ref<SceneObject>> HeroModel::LoadGoInstance(std::string path, int32_t, Delegate<void(SceneObject*)> callback) {
    // The caller's priority is replaced by FIRST.
    return PlayerModel::LoadGoInstance(std::move(path), FIRST, std::move(callback));
}

bool HeroModel::SetVisible(bool isShow) {
    bool isDone = PlayerModel::SetVisible(isShow);
    Whereabouts::player().ShowHero(isShow);
    return isDone;
}

}
