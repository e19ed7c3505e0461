#include "context/EffectHelper.h"

#include "context/GlobalContext.h"
#include "core/TweenManager.h"

namespace Orvane {

std::shared_ptr<BaseTween> EffectHelper::CreateTween(TweenType type) {
    return GlobalContext::tweenManager->CreateTween(type);
}
void EffectHelper::ExecuteTween(const std::shared_ptr<BaseTween>& tween) {
    GlobalContext::tweenManager->ExecuteTween(tween);
}

}
