#include "context/CoreScript.h"
#include "core/CallbackTween.h"
#include "core/ComposeTween.h"
#include "core/MaterialTween.h"
#include "core/PositionTween.h"
#include "core/TweenManager.h"
#include "script/ScriptListener.h"

namespace Orvane {

namespace {
    void SetMaterial(MaterialTween* tween, Asset<Material> material, const std::string& property, float from, float to,
                     float time, EaseType easeType) {
        tween->SetParam(std::move(material), PropertyId(property), from, to, time, easeType);
    }
    ScriptListener<Vector3> OnChange(PositionTween* tween) { return {tween->onChange}; }
    void SetOnChange(PositionTween* tween, Delegate<void(Vector3)> function) { tween->onChange = std::move(function); }
    template <class T> ScriptListener<> OnFinish(T* tween) { return {tween->onFinish}; }
    template <class T> void SetOnFinish(T* tween, Delegate<void()> function) { tween->onFinish = std::move(function); }
}

void RegisterTweensForScripts() {
    Enum<TweenType>("Orvane.TweenType");
    Enum<EaseType>("Orvane.EaseType");

    Class<BaseTween>("Orvane.BaseTween")
        .Property<&BaseTween::tweenType>("tweenType")
        .Property<&BaseTween::started>("started")
        .Property<&BaseTween::finished>("finished")
        .Property<&BaseTween::time, &BaseTween::set_time>("time")
        .Field<&BaseTween::isInited>("isInited")
        .Method<&BaseTween::Execute>("Execute")
        .Method<&BaseTween::ExecuteInternal>("ExecuteInternal")
        .Method<&BaseTween::Reset>("Reset")
        .Method<&BaseTween::OnFinished>("OnFinished")
        .Method<&BaseTween::Stop>("Stop")
        .Method<&BaseTween::Destroy>("Destroy")
        .Method<&BaseTween::Loop>("Loop")
        .Method<&BaseTween::Clear>("Clear");
    Class<CallbackTween, BaseTween>("Orvane.CallbackTween")
        .Constructor<>()
        .Method<&CallbackTween::SetParam>("SetParam");
    Class<ParamsCallbackTween, BaseTween>("Orvane.ParamsCallbackTween")
        .Constructor<>()
        .Method<&ParamsCallbackTween::SetParam>("SetParam")
        .Method<&ParamsCallbackTween::AddCallbackArg>("AddCallbackArg");
    Class<IntervalTween, BaseTween>("Orvane.IntervalTween")
        .Constructor<>()
        .Method<&IntervalTween::SetParam>("SetParam");
    Class<MaterialTween, BaseTween>("Orvane.MaterialTween").Constructor<>().Method<&SetMaterial>("SetParam");
    Class<PositionTween, BaseTween>("Orvane.PositionTween")
        .Constructor<>()
        .Method<&PositionTween::SetParam>("SetParam")
        .Method<&PositionTween::SetDropTweenParam>("SetDropTweenParam")
        .Property<&OnChange, &SetOnChange>("onChange")
        .Property<&OnFinish<PositionTween>, &SetOnFinish<PositionTween>>("onFinish");

    Class<ComposeTween, BaseTween>("Orvane.ComposeTween")
        .Method<&ComposeTween::Append>("Append")
        .Method<&ComposeTween::AppendCallback>("AppendCallback")
        .Method<&ComposeTween::AppendOneParamCallback>("AppendOneParamCallback")
        .Method<&ComposeTween::AppendInterval>("AppendInterval")
        .Method<&ComposeTween::GetChild>("GetChild")
        .Property<&ComposeTween::childCount>("childCount")
        .Property<&OnFinish<ComposeTween>, &SetOnFinish<ComposeTween>>("onFinish");
    Class<ParallelTween, ComposeTween>("Orvane.ParallelTween").Constructor<>();
    Class<SequenceTween, ComposeTween>("Orvane.SequenceTween").Constructor<>();

    Class<TweenManager>("Orvane.TweenManager")
        .Method<&TweenManager::CreateTween>("CreateTween")
        .Method<&TweenManager::ExecuteTween>("ExecuteTween")
        .Method<&TweenManager::CollectTween>("CollectTween");

    using U = TweenUtil;
    Class<U>("Orvane.TweenUtil")
        .Method<As<float(EaseType, float, float, float, float)>(&U::EaseValue)>("EaseValue")
        .Method<As<float(EaseType, float, float, float)>(&U::EaseValue)>("EaseValue")
        .Method<As<Vector2(EaseType, const Vector2&, const Vector2&, float)>(&U::EaseValue)>("EaseValue")
        .Method<As<Vector3(EaseType, const Vector3&, const Vector3&, float)>(&U::EaseValue)>("EaseValue")
        .Method<&U::EaseLinear>("EaseLinear")
        .Method<&U::EaseInQuad>("EaseInQuad")
        .Method<&U::EaseOutQuad>("EaseOutQuad")
        .Method<&U::EaseInOutQuad>("EaseInOutQuad")
        .Method<&U::EaseInCubic>("EaseInCubic")
        .Method<&U::EaseOutCubic>("EaseOutCubic")
        .Method<&U::EaseInOutCubic>("EaseInOutCubic")
        .Method<&U::EaseInQuart>("EaseInQuart")
        .Method<&U::EaseOutQuart>("EaseOutQuart")
        .Method<&U::EaseInOutQuart>("EaseInOutQuart")
        .Method<&U::EaseInQuint>("EaseInQuint")
        .Method<&U::EaseOutQuint>("EaseOutQuint")
        .Method<&U::EaseInOutQuint>("EaseInOutQuint")
        .Method<&U::EaseInSine>("EaseInSine")
        .Method<&U::EaseOutSine>("EaseOutSine")
        .Method<&U::EaseInOutSine>("EaseInOutSine")
        .Method<&U::EaseInExpo>("EaseInExpo")
        .Method<&U::EaseOutExpo>("EaseOutExpo")
        .Method<&U::EaseInOutExpo>("EaseInOutExpo")
        .Method<&U::EaseInCirc>("EaseInCirc")
        .Method<&U::EaseOutCirc>("EaseOutCirc")
        .Method<&U::EaseInOutCirc>("EaseInOutCirc");
}

}
