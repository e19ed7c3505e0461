/*
 * Passes the making and running of tweens on to the TweenManager singleton, and keeps no state
 * itself.
 */
#include "core/EffectHelper.h"

#include "core/TweenManager.h"

namespace Orvane {

std::shared_ptr<BaseTween> EffectHelper::CreateTween(TweenType type) {
    return TweenManager::Instance()->CreateTween(type);
}
void EffectHelper::ExecuteTween(const std::shared_ptr<BaseTween>& tween) {
    TweenManager::Instance()->ExecuteTween(tween);
}

}
