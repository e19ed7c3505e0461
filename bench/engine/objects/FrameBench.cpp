/*
 * Sets the engine's costs per frame against plain C++ doing similar work: virtual calls against
 * behaviour updates, freeing memory against destroying objects, a pointer against a Ref, and bare
 * coroutines against tasks. RunIdleFrame has no counterpart and watches allocations instead. The
 * engine versions fill the scene before the timed loop or in paused time, and call End after it so
 * that the next benchmark doesn't inherit their objects.
 */
#include <benchmark/benchmark.h>

#include <memory>

#include "base/Task.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Waits.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int COUNT = 10000;

struct Mover : Behaviour {
    float way = 0;
    void OnUpdate() override { way += 0.5f; }
};

struct Plain {
    virtual ~Plain() = default;
    virtual void Update() = 0;
};
struct PlainMover : Plain {
    // If a Mover took 64 bytes and Plain 8, this would be 52, and 8 + 52 + 4 is 64 again. Equal
    // sizes make both loops stride over similar amounts of memory. Mover must stay larger than
    // Plain and a float together, or the array has no valid size.
    char rest[sizeof(Mover) - sizeof(Plain) - sizeof(float)];    // padding: as large as the other class
    float way = 0;
    void Update() override { way += 0.5f; }
};

void End() { Frame::Quit(); }
}

static void CallVirtualFunctions(benchmark::State& state) {
    std::vector<std::unique_ptr<Plain>> all;
    for (int i = 0; i < COUNT; ++i) all.push_back(std::make_unique<PlainMover>());
    for (auto _ : state)
        for (auto& plain : all) plain->Update();
}
BENCHMARK(CallVirtualFunctions)->Unit(benchmark::kMicrosecond);

static void UpdateBehaviours(benchmark::State& state) {
    for (int i = 0; i < COUNT; ++i) SceneObject::Create("mover")->AddComponent<Mover>();
    // One frame outside the timing takes the work that new components cause only once.
    Frame::Run(0.001);
    for (auto _ : state) Frame::Run(0.001);
    End();
}
BENCHMARK(UpdateBehaviours)->Unit(benchmark::kMicrosecond);

// Destroying all objects of a scene in one frame; the time should grow with their number.
static void DestroyObjects(benchmark::State& state) {
    std::vector<SceneObject*> all(size_t(state.range(0)));
    for (auto _ : state) {
        // Creating the objects is kept out of the measured time.
        state.PauseTiming();
        for (auto*& object : all) object = SceneObject::Create("thing");
        state.ResumeTiming();
        for (auto* object : all) Destroy(object);
        // Timed as well, so that whatever Destroy puts off until the frame is part of the result.
        Frame::Run(0.001);
    }
    End();
}
BENCHMARK(DestroyObjects)->Arg(8000)->Arg(32000)->Unit(benchmark::kMillisecond);

static void DeletePlainObjects(benchmark::State& state) {
    std::vector<std::unique_ptr<SceneObject*[]>> all(size_t(state.range(0)));
    for (auto _ : state) {
        state.PauseTiming();
        // A block of about the size of a SceneObject: 200 bytes would make 25 pointers of 8. Only
        // the freeing below is timed.
        for (auto& object : all) object = std::make_unique<SceneObject*[]>(sizeof(SceneObject) / sizeof(SceneObject*));
        state.ResumeTiming();
        for (auto& object : all) object = nullptr;
    }
}
BENCHMARK(DeletePlainObjects)->Arg(8000)->Arg(32000)->Unit(benchmark::kMillisecond);

static void ReadThroughPointer(benchmark::State& state) {
    auto* mover = SceneObject::Create("mover")->AddComponent<Mover>();
    for (auto _ : state) {
        // The compiler must assume that the pointer has changed, so it can't keep the value from
        // the round before.
        benchmark::DoNotOptimize(mover);
        benchmark::DoNotOptimize(mover->way);
    }
    End();
}
BENCHMARK(ReadThroughPointer);

static void ReadThroughRef(benchmark::State& state) {
    Ref<Mover> mover = SceneObject::Create("mover")->AddComponent<Mover>();
    for (auto _ : state) {
        benchmark::DoNotOptimize(mover);
        benchmark::DoNotOptimize(mover->way);
    }
    End();
}
BENCHMARK(ReadThroughRef);

static void ResumeBareCoroutines(benchmark::State& state) {
    struct Bare {
        struct promise_type {
            Bare get_return_object() { return {std::coroutine_handle<promise_type>::from_promise(*this)}; }
            // Runs at once up to the first co_await, so that the first resume in the timed loop
            // already continues a waiting coroutine.
            std::suspend_never initial_suspend() { return {}; }
            std::suspend_always final_suspend() noexcept { return {}; }
            void return_void() {}
            void unhandled_exception() {}
        };
        // A bare handle that owns nothing; whoever takes it has to destroy the coroutine.
        std::coroutine_handle<> frame;
    };
    std::vector<std::coroutine_handle<>> all;
    // The lambda object is gone after this statement while its coroutine lives on. That works
    // because it captures nothing.
    for (int i = 0; i < COUNT; ++i)
        all.push_back([]() -> Bare {
            for (;;) co_await std::suspend_always();
        }()
                                  .frame);
    for (auto _ : state)
        for (auto& frame : all) frame.resume();
    for (auto& frame : all) frame.destroy();
}
BENCHMARK(ResumeBareCoroutines)->Unit(benchmark::kMicrosecond);

static void ResumeTasks(benchmark::State& state) {
    // The returned Task is dropped at once; the benchmark relies on the coroutine running on
    // without it.
    for (int i = 0; i < COUNT; ++i)
        []() -> Task<> {
            for (;;) co_await NextFrame();
        }();
    Frame::Run(0.001);
    for (auto _ : state) Frame::Run(0.001);
    End();
}
BENCHMARK(ResumeTasks)->Unit(benchmark::kMicrosecond);

// A camera, a light, a few things and a waiting task: nothing changes, so nothing may be allocated.
static void RunIdleFrame(benchmark::State& state) {
    SceneObject::Create("eye")->AddComponent<Camera>()->transform().set_position({0, 0, -10});
    SceneObject::Create("sun")->AddComponent<Light>();
    for (int i = 0; i < 100; ++i) CreatePrimitive(Primitive::Cube)->AddComponent<Mover>();
    []() -> Task<> {
        // With frames of 0.001 the task wakes about every tenth frame, so both waiting and waking
        // up are covered.
        for (;;) co_await Seconds(0.01);
    }();
    Frame::Run(0.001, 100);
    int64_t before = allocations;
    for (auto _ : state) Frame::Run(0.001);
    state.counters["allocations"] = double(allocations - before);
    End();
}
BENCHMARK(RunIdleFrame)->Unit(benchmark::kMicrosecond);
