#include "components/PlayerModel.h"
#include "components/VxListener.h"
#include "core/CommonHelper.h"
#include "engine/bundles/Template.h"
#include "engine/motion/Animation.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

Task<> PlayerModel::Throne(std::string path, std::string animPath) {
    if (path.empty() || animPath.empty()) co_return;
    mThronePath = path;
    mThroneAnimPath = animPath;
    mIsThrone = true;
    if (!mOriginGameObject || mThroneObj) co_return;    // without a model: the throne is loaded once there is one
    Ref<SceneObject> throne = co_await LoadGoInstance(path, 0);
    if (!throne) co_return;
    if (!mOriginGameObject || !mIsThrone || path != mThronePath || mThroneObj) {
        DestroyObj(path, throne.get());
        co_return;
    }
    mThroneObj = throne;
    mShownThronePath = path;
    Attach(*throne, *mTransform);
    CollectComponent(false);
    SendEvent(ComEvent::LOAD_Throne_COMPLETE, int64_t(0));
    co_await CheckThroneAnim();
}

Task<> PlayerModel::CheckThroneAnim() {
    Ref<SceneObject> throne = mThroneObj;
    Ref<Animation> animation = throne ? throne->GetComponent<Animation>() : nullptr;
    if (!animation) co_return;
    if (!animation->clip || animation->states.empty()) {
        std::string path = mThroneAnimPath;
        Asset<Template> motions = co_await LoadGo(path, 0);
        if (!motions) co_return;
        if (!animation || throne != mThroneObj) {
            ResourceHelper::Release(path);
            co_return;
        }
        mThroneMotionPath = path;
        for (auto& clip : CommonHelper::GetAnimationClips(motions->root())) {
            if (!clip) continue;
            animation->AddClip(clip, clip->name);
            mThroneMotions.push_back(clip->name);
        }
    }
    animation->Play("stand_fight");
    animation->set_enabled(true);
}

void PlayerModel::UnThrone() {
    if (!std::exchange(mIsThrone, false)) return;
    ReturnThrone();
    mThronePath.clear();
}

void PlayerModel::ReturnThrone() {
    auto* animation = mThroneObj ? mThroneObj->GetComponent<Animation>() : nullptr;
    for (auto& motion : std::exchange(mThroneMotions, {}))
        if (animation) animation->RemoveClip(motion);
    if (!mThroneMotionPath.empty()) ResourceHelper::Release(std::exchange(mThroneMotionPath, ""));
    if (Ref<SceneObject> throne = std::exchange(mThroneObj, {})) Detach(mShownThronePath, *throne);
}

}
