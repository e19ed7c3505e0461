/*
 * Compares a whole frame of a canvas with 1,000 images, of which none, one or all change colour,
 * with a bare copy of 4,000 vertices, four for each image.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <cstring>

#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"

#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int WIDGETS = 1000;
}

static void CopyVertices(benchmark::State& state) {
    std::vector<UIVertex> from(WIDGETS * 4), to(from.size());
    for (auto _ : state) {
        benchmark::DoNotOptimize(from.data());
        std::memcpy(static_cast<void*>(to.data()), from.data(), from.size() * sizeof(UIVertex));
        benchmark::DoNotOptimize(to.data());
        // Together with DoNotOptimize this makes the compiler treat the copy as used; otherwise it
        // could drop it.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopyVertices)->Unit(benchmark::kMicrosecond);

// A whole frame in which as many widgets change as the argument says. The driver draws nothing.
static void ChangeWidgets(benchmark::State& state) {
    // Has to be set before Graphics::Start, since the driver reads its environment when it is
    // loaded.
    setenv("GALLIUM_NOOP", "1", 1);
    setenv("GALLIUM_THREAD", "0", 1);
    Graphics::Start(Output::Headless);
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    std::vector<Image*> images;
    for (int i = 0; i < WIDGETS; ++i) {
        images.push_back(SceneObject::Create("image", &canvas->transform())->AddComponent<Image>());
        images.back()->rectTransform().set_sizeDelta({20, 20});
        // Rows of 40, 25 apart: image 41 lies at (-475, -275). With a size of 20 they don't
        // overlap.
        images.back()->rectTransform().set_anchoredPosition({float(i % 40) * 25 - 500, float(i / 40) * 25 - 300});
    }
    Frame::Run(0.001, 10);
    int64_t before = allocations;
    float shade = 0;
    for (auto _ : state) {
        // A new colour in every frame, so that setting it is a real change.
        shade = shade < 1 ? shade + 0.01f : 0;
        // A single change hits image 500, in the middle of the list. With 1,000 the index wraps
        // around and reaches every image once.
        for (int64_t i = 0; i < state.range(0); ++i) images[size_t(i + 500) % WIDGETS]->set_color({shade, 1, 1, 1});
        Frame::Run(0.001);
    }
    state.counters["allocations"] = double(allocations - before);
    Frame::Quit();
}
BENCHMARK(ChangeWidgets)->Arg(0)->Arg(1)->Arg(1000)->Unit(benchmark::kMicrosecond);
