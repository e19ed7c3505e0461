#include "components/VxMountAnimation.h"

#include <algorithm>

#include "components/VxListener.h"
#include "core/LogHelper.h"
#include "engine/bundles/Template.h"
#include "engine/motion/MotionPlayer.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    constexpr float MOUNT_FADE_TIME = 0.3f;    // seconds
}

void VxMountAnimation::Init() {
    AddEvent(ComEvent::LOAD_COMPLETE, Bind<&VxMountAnimation::LoadComplete>(this));
    AddEvent(ComEvent::UNLOAD_RIDE, Bind<&VxMountAnimation::OnRideUnload>(this));
}

void VxMountAnimation::UnInit() {
    set_inHide(true);
    RemoveEvent(ComEvent::LOAD_COMPLETE, Bind<&VxMountAnimation::LoadComplete>(this));
    RemoveEvent(ComEvent::UNLOAD_RIDE, Bind<&VxMountAnimation::OnRideUnload>(this));
    ClearAnimation();
    mMotionPlayer = {};
    ClearMixMotionFile();
    mMotionName.clear();
    mMixMotionName.clear();
}

Task<Asset<Template>> VxMountAnimation::LoadGo(std::string path, int32_t priority,
                                               Delegate<void(Asset<Template>)> callback) {
    Asset<Template> file = co_await VxComponent::LoadGo(path, priority);
    if (file) ++mAniRefCountDic[path];
    callback(file);
    co_return file;
}

void VxMountAnimation::UnloadAni() {
    for (auto& [path, count] : mAniRefCountDic)
        for (int32_t i = 0; i < count; ++i) ResourceHelper::Release(path);
    mAniRefCountDic.clear();
}

void VxMountAnimation::OnUpdateComponent() {
    mMotionPlayer = mOriginGameObject->GetOrAddComponent<MotionPlayer>();
    mMotionPlayer->set_enabled(true);
    ShowAnimation(!inHide());
    for (auto& path : std::vector(mMixMotionPaths)) AddMixMotionFile(path);
}

void VxMountAnimation::ShowAnimation(bool isShown) {
    if (!mMotionPlayer || !mMotionPlayer->animator()) return;
    mMotionPlayer->animator()->cullingMode = isShown ? CullingMode::BasedOnRenderers : CullingMode::CullCompletely;
}

Task<> VxMountAnimation::AddMixMotionFile(std::string path) {
    if (path.empty()) {
        LogHelper::Warning("VxAnimation motion path is null !!   please check the config !!");
        co_return;
    }
    if (std::ranges::find(mMixMotionPaths, path) == mMixMotionPaths.end()) mMixMotionPaths.push_back(path);
    if (!mMotionPlayer) co_return;    // called again when there is a mount
    Ref<MotionPlayer> player = mMotionPlayer;
    Asset<Template> file = co_await LoadGo(path, 0);
    if (!file || !player || player != mMotionPlayer) co_return;    // the player has another mount now
    auto* from = file->root().GetComponent<Animator>();
    if (!from || !from->controller()) co_return;
    for (auto& clip : from->controller()->clips) player->Create(clip);
    if (player->animator()) player->animator()->set_enabled(true);
    if (!mMixMotionName.empty()) {
        AppendMixMotion(mMixMotionName);
        // It doesn't play yet if it is in a motion file that is still loading.
        if (player->IsPlaying(mMixMotionName)) mMixMotionName.clear();
    }
    PlayMotion(mMotionName, false, 1);
}

bool VxMountAnimation::LoadComplete(std::string path) {
    if (std::ranges::find(mMixMotionPaths, path) == mMixMotionPaths.end()) return false;
    AddMixMotionFile(path);
    std::erase(mMixMotionPaths, path);
    return true;
}

void VxMountAnimation::ClearMixMotionFile() {
    UnloadAni();
    mMixMotionPaths.clear();
}

void VxMountAnimation::ClearAnimation() {
    if (!mMotionPlayer) return;
    mMotionPlayer->Stop();
    while (!mMotionPlayer->states.empty()) mMotionPlayer->Destroy(std::string(mMotionPlayer->states.front().name));
}

// The motions were added for this rider: they are removed before the mount goes back to the cache.
void VxMountAnimation::OnRideUnload(int64_t) {
    ClearAnimation();
    mMotionPlayer = {};
}

void VxMountAnimation::AppendMixMotion(std::string motionName) {
    mMixMotionName = motionName;
    auto* state = mMotionPlayer ? mMotionPlayer->Find(motionName) : nullptr;
    if (!state || !state->clip) return;
    state->time = 0;
    mMotionPlayer->Play(state, MOUNT_FADE_TIME);
}

void VxMountAnimation::StopMixMotion() {
    if (!mMotionPlayer || mMixMotionName.empty()) return;
    mMotionPlayer->Stop(mMixMotionName);
    mMixMotionName.clear();
}

void VxMountAnimation::PlayMotion(std::string motionName, bool isCrossFade, int32_t) {
    if (motionName.empty()) return;
    mMotionName = motionName;
    auto* state = mMotionPlayer ? mMotionPlayer->Find(motionName) : nullptr;
    if (!state) return;
    mMotionPlayer->Stop(motionName);
    mMotionPlayer->Play(state, isCrossFade ? MOUNT_FADE_TIME : 0);
}

}
