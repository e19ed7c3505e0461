/*
 * Measures a text that is set anew before each frame, once with links and pictures in a VxLinkText
 * and once as a Text with the string that the markup was rewritten to. Both go through Change,
 * which builds the scene, runs 100 frames untimed, then times set_text together with Frame::Run,
 * so the difference between the results is the cost of the markup.
 */
#include <benchmark/benchmark.h>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/RectTransform.h"
#include "hud/VxLinkText.h"

#include "support/Allocations.h"

using namespace Orvane;

namespace {
// A chat line with three links and two pictures that changes in each frame.
const std::string LINKED[] = {
    "A <a color=#ffcc00 data=one>traveller</a> found <quad name=#7 size=24 width=1 /> near the "
    "<a color=#ffcc00 data=two>mill</a> and <quad name=#8 size=24 width=1 /> by <a color=red data=3>night</a> 1",
    "A <a color=#ffcc00 data=one>traveller</a> found <quad name=#7 size=24 width=1 /> near the "
    "<a color=#ffcc00 data=two>mill</a> and <quad name=#8 size=24 width=1 /> by <a color=red data=3>night</a> 2"};

template <class T> void Change(benchmark::State& state, const std::string (&texts)[2]) {
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    auto* text = SceneObject::Create("text", &canvas->transform())->AddComponent<T>();
    text->rectTransform().set_sizeDelta({400, 100});
    // Both variants get this child, so their scenes have the same shape, but it is enabled just
    // for VxLinkText.
    auto* sprites = SceneObject::Create("sprites", &text->transform())->template AddComponent<VxSpriteGraphic>();
    sprites->set_enabled(std::is_same_v<T, VxLinkText>);
    int i = 0;
    for (; i < 100; ++i) text->set_text(texts[i & 1]), Frame::Run(0.001);
    // Counted from here, so what the first 100 frames allocate stays out of the result.
    int64_t before = allocations;
    for (auto _ : state) {
        text->set_text(texts[++i & 1]);
        Frame::Run(0.001);
    }
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    Frame::Quit();
}
}

static void ChangePlainText(benchmark::State& state) {
    std::string rewritten[2];
    for (int i = 0; i < 2; ++i) {
        auto* text = SceneObject::Create("text")->AddComponent<VxLinkText>();
        text->set_text(LINKED[i]);
        rewritten[i] = text->textParsed();
    }
    // The rewritten strings are copies by now, so they outlast the texts they came from.
    Frame::Quit();
    Change<Text>(state, rewritten);
}
BENCHMARK(ChangePlainText)->Unit(benchmark::kMicrosecond);

static void ChangeLinkText(benchmark::State& state) { Change<VxLinkText>(state, LINKED); }
BENCHMARK(ChangeLinkText)->Unit(benchmark::kMicrosecond);
