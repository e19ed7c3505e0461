// 500 running tweens of points, and short tweens that are started and end.
#include "support/Allocations.h"

#include <functional>

#include <benchmark/benchmark.h>

#include "context/GlobalContext.h"
#include "core/EffectHelper.h"
#include "core/TweenManager.h"

using namespace Orvane;

namespace {
// Receives the callbacks of the tweens, so that each of them has some small visible effect.
struct Stone : Living {
    Vector3 at;
    void OnMove(Vector3 to) { at = to; }
    void OnCall() { at.x += 1; }
};

void Running(benchmark::State& state) {
    auto* manager = TweenManager::Instance();
    std::vector<Stone> stones(500);
    for (auto& stone : stones) {
        // The cast isn't checked at run time: it relies on TweenType::Position giving a
        // PositionTween, so both have to be changed together.
        auto tween = std::static_pointer_cast<PositionTween>(manager->CreateTween(TweenType::Position));
        tween->SetParam(Vector3(0), Vector3(1, 2, 3), 1000, EaseType::InOutQuad);
        // The callback is set before the tween is started, and it refers to an element of stones,
        // which must not be resized from here on.
        tween->onChange = Bind<&Stone::OnMove>(&stone);
        manager->ExecuteTween(tween);
    }
    Measure(state, [&] { manager->Loop(); });
    // Runs while the stones that the callbacks are bound to still exist.
    manager->DoChangeBefore();
}
void PlainRunning(benchmark::State& state) {
    struct Plain {
        float time;
        std::function<void(Vector3)> onChange;
    };
    std::vector<Stone> stones(500);
    std::vector<Plain> tweens;
    // The lambda holds a reference to its stone, which stays valid as stones keeps its size. The
    // time remains 0, so the same point of the curve is calculated in each pass.
    for (auto& stone : stones) tweens.push_back({0, [&](Vector3 to) { stone.OnMove(to); }});
    Measure(state, [&] {
        for (auto& tween : tweens)
            tween.onChange(TweenUtil::EaseValue(EaseType::InOutQuad, Vector3(0), Vector3(1, 2, 3), tween.time / 1000));
    });
}
void ComeAndGo(benchmark::State& state) {
    // Has to be set before measuring, as each pass calls Loop through it.
    GlobalContext::tweenManager = TweenManager::Instance();
    Stone stone;
    Measure(state, [&] {
        for (int i = 0; i < 100; ++i) {
            auto group = EffectHelper::CreateTween<ParallelTween>();
            auto call = EffectHelper::CreateTween<CallbackTween>();
            call->SetParam(Bind<&Stone::OnCall>(&stone));
            // The callback goes into the group before the group starts, and only the group is
            // handed to ExecuteTween.
            group->Append(call);
            EffectHelper::ExecuteTween(group);
        }
        // One Loop serves all 100 groups that this pass has started.
        GlobalContext::tweenManager->Loop();
    });
}
}
BENCHMARK(Running)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainRunning)->Unit(benchmark::kMicrosecond);
BENCHMARK(ComeAndGo)->Unit(benchmark::kMicrosecond);
