// Calculating the positions of name plates on the screen.
#include "context/WindowHelper.h"

#include <benchmark/benchmark.h>

#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

using namespace Orvane;

namespace {
// The object is created in the first call and kept. Later calls set the same tag again and get the
// same component, so calling it repeatedly adds nothing.
Camera& MainCamera() {
    static auto* object = SceneObject::Create("camera");
    object->tag = "MainCamera";
    return *object->GetOrAddComponent<Camera>();
}

void NamePlate(benchmark::State& state) {
    // Called for its effect only: a tagged main camera must be there before the helper is used.
    MainCamera();
    WindowHelper::InitScreen();
    Vector3 place(1, 2, 10);
    for (auto _ : state) {
        benchmark::DoNotOptimize(place);
        benchmark::DoNotOptimize(WindowHelper::WorldToUIPos(place));
    }
}
void BareProjection(benchmark::State& state) {
    // Multiplied once, ahead of the loop, so only the transform, the division by w and the scaling
    // are timed.
    Matrix4 toScreen = MainCamera().projection() * MainCamera().worldToCamera();
    Vector4 place(1, 2, 10, 1);
    for (auto _ : state) {
        benchmark::DoNotOptimize(place);
        Vector4 point = toScreen * place;
        benchmark::DoNotOptimize(Vector2(point) / point.w * Vector2(1334, 750));
    }
}
}
BENCHMARK(NamePlate);
BENCHMARK(BareProjection);
