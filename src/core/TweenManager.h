#pragma once
#include <array>

#include "core/BaseTween.h"
#include "core/FrameSingleton.h"

namespace Orvane {

// Updates the running tweens in each frame, and pools those that have finished.
class TweenManager : public FrameSingleton<TweenManager> {
public:
    static constexpr size_t MAX_POOL_COUNT = 200;    // idle tweens of each type

    std::shared_ptr<BaseTween> CreateTween(TweenType type);        // null for an unknown type
    void ExecuteTween(const std::shared_ptr<BaseTween>& tween);    // one that is running begins anew
    void CollectTween(std::shared_ptr<BaseTween> tween);           // back to its pool, without callbacks

    void Loop() override;
    void Uninit() override;
    void DoChangeBefore() override;    // a scene change ends all tweens

private:
    void Complete(std::shared_ptr<BaseTween> tween);
    std::vector<std::shared_ptr<BaseTween>>& PoolOf(const BaseTween& tween) {
        return mTweenPools[size_t(tween.tweenType())];
    }

    std::array<std::vector<std::shared_ptr<BaseTween>>, 9> mTweenPools;    // by type
    std::vector<std::shared_ptr<BaseTween>> mTweenList;                    // running
};

}
