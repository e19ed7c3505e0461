#include "core/CallbackTween.h"
#include "core/ComposeTween.h"
#include "core/MaterialTween.h"
#include "core/PositionTween.h"
#include "core/TweenManager.h"
#include "script/ScriptListener.h"
#include "scriptapi/CoreScript.h"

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
        .Method<&ParamsCallbackTween::SetParam>("SetParam(func, args)")
        .Method<&ParamsCallbackTween::AddCallbackArg>("AddCallbackArg");
    Class<IntervalTween, BaseTween>("Orvane.IntervalTween")
        .Constructor<>()
        .Method<&IntervalTween::SetParam>("SetParam");
    Class<MaterialTween, BaseTween>("Orvane.MaterialTween")
        .Constructor<>()
        .Method<&SetMaterial>("SetParam(material, property, from, to, time, easeType)");
    Class<PositionTween, BaseTween>("Orvane.PositionTween")
        .Constructor<>()
        .Method<&PositionTween::SetParam>("SetParam(from, to, time, easeType)")
        .Method<&PositionTween::SetDropTweenParam>("SetDropTweenParam")
        .Property<&OnChange, &SetOnChange>("onChange")
        .Property<&OnFinish<PositionTween>, &SetOnFinish<PositionTween>>("onFinish");

    Class<ComposeTween, BaseTween>("Orvane.ComposeTween")
        .Method<&ComposeTween::Append>("Append")
        .Method<&ComposeTween::AppendCallback>("AppendCallback(func, args)")
        .Method<&ComposeTween::AppendOneParamCallback>("AppendOneParamCallback(func, arg)")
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
        .Method<As<float(EaseType, float, float, float, float)>(&U::EaseValue)>(
            "EaseValue(easeType, from, to, time, duration)")
        .Method<As<float(EaseType, float, float, float)>(&U::EaseValue)>("EaseValue(easeType, from, to, timeFactor)")
        .Method<As<Vector2(EaseType, const Vector2&, const Vector2&, float)>(&U::EaseValue)>(
            "EaseValue(easeType, from, to, timeFactor)")
        .Method<As<Vector3(EaseType, const Vector3&, const Vector3&, float)>(&U::EaseValue)>(
            "EaseValue(easeType, from, to, timeFactor)")
        .Method<&U::EaseLinear>("EaseLinear(from, to, time, duration)")
        .Method<&U::EaseInQuad>("EaseInQuad(from, to, time, duration)")
        .Method<&U::EaseOutQuad>("EaseOutQuad(from, to, time, duration)")
        .Method<&U::EaseInOutQuad>("EaseInOutQuad(from, to, time, duration)")
        .Method<&U::EaseInCubic>("EaseInCubic(from, to, time, duration)")
        .Method<&U::EaseOutCubic>("EaseOutCubic(from, to, time, duration)")
        .Method<&U::EaseInOutCubic>("EaseInOutCubic(from, to, time, duration)")
        .Method<&U::EaseInQuart>("EaseInQuart(from, to, time, duration)")
        .Method<&U::EaseOutQuart>("EaseOutQuart(from, to, time, duration)")
        .Method<&U::EaseInOutQuart>("EaseInOutQuart(from, to, time, duration)")
        .Method<&U::EaseInQuint>("EaseInQuint(from, to, time, duration)")
        .Method<&U::EaseOutQuint>("EaseOutQuint(from, to, time, duration)")
        .Method<&U::EaseInOutQuint>("EaseInOutQuint(from, to, time, duration)")
        .Method<&U::EaseInSine>("EaseInSine(from, to, time, duration)")
        .Method<&U::EaseOutSine>("EaseOutSine(from, to, time, duration)")
        .Method<&U::EaseInOutSine>("EaseInOutSine(from, to, time, duration)")
        .Method<&U::EaseInExpo>("EaseInExpo(from, to, time, duration)")
        .Method<&U::EaseOutExpo>("EaseOutExpo(from, to, time, duration)")
        .Method<&U::EaseInOutExpo>("EaseInOutExpo(from, to, time, duration)")
        .Method<&U::EaseInCirc>("EaseInCirc(from, to, time, duration)")
        .Method<&U::EaseOutCirc>("EaseOutCirc(from, to, time, duration)")
        .Method<&U::EaseInOutCirc>("EaseInOutCirc(from, to, time, duration)");
}

}
