#pragma once
#include "core/CallbackTween.h"
#include "core/ComposeTween.h"
#include "core/MaterialTween.h"
#include "core/PositionTween.h"

namespace Orvane {

// Makes and runs tweens:
//     auto fall = EffectHelper::CreateTween<PositionTween>();
//     fall->SetParam(from, to, 0.5f, EaseType::InQuad);
//     fall->onChange = Bind<&Stone::OnMove>(this);
//     EffectHelper::ExecuteTween(fall);
// A tween that has finished goes back to its pool and is used again: to stop one later, keep a Ref, which is false
// then.
class EffectHelper {
public:
    static std::shared_ptr<BaseTween> CreateTween(TweenType type);    // null for an unknown type
    template <class T> static std::shared_ptr<T> CreateTween() {
        return std::static_pointer_cast<T>(CreateTween(T::TYPE));
    }
    static void ExecuteTween(const std::shared_ptr<BaseTween>& tween);
};

}
