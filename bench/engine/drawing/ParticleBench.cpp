/*
 * Compares the stepping and writing of 50 particle systems with the same work on a plain array.
 * The systems are advanced by Frame::Run and then write their quads one after another into a
 * shared array of corners, since no enabled camera asks for them. Three variants differ in the
 * look and the start rotation, to show what each adds.
 */
#include <benchmark/benchmark.h>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int SYSTEMS = 50, EACH = 100;
constexpr float FRAME = 0.01f;

struct Plain {
    Vector3 place, speed;
    float age, lifetime, size, rotation;
};
}

// Plain: only what any implementation must do. Each particle ages, moves, and gives four corners and its distance for
// the bounds.
static void StepPlainArrays(benchmark::State& state) {
    std::vector<Plain> all(SYSTEMS * EACH);
    std::vector<StreamVertex> corners(all.size() * 4);
    // The tables have 129 entries for steps from 0 to 128.
    std::vector<Color32> tints(129);
    std::vector<float> sizes(129, 1);
    for (size_t i = 0; i < all.size(); ++i) all[i] = {{}, {0, 1, 0}, float(i % EACH) / EACH, 1, 1, 0};
    Vector3 right(0.5f, 0, 0), up(0, 0.5f, 0), fall(0, 0, 0);    // as a camera and a world would give them
    for (auto _ : state) {
        // Hides the values from the compiler, which could otherwise leave out work such as adding
        // a fall of zero.
        benchmark::DoNotOptimize(right);
        benchmark::DoNotOptimize(up);
        benchmark::DoNotOptimize(fall);
        StreamVertex* corner = corners.data();
        float farthest = 0;
        for (Plain& one : all) {
            one.age += FRAME;
            // The excess age is carried over, so the spread of the ages lasts. It also keeps the
            // age below the lifetime for the step computed further down.
            if (one.age >= one.lifetime) one = {{}, {0, 1, 0}, one.age - 1, 1, 1, 0};
            one.speed += fall;
            one.place += one.speed * FRAME;
            // The squared distance is enough to find the farthest particle and saves a root for
            // each.
            farthest = std::max(farthest, glm::dot(one.place, one.place));
            // The share of the lifetime that has passed, in 128 parts: an age of 0.25 with a
            // lifetime of 1 gives 32.
            int step = int(one.age / one.lifetime * 128);
            Vector3 x = right * (one.size * sizes[size_t(step)]), y = up * (one.size * sizes[size_t(step)]);
            Color32 color = tints[size_t(step)];
            *corner++ = {one.place - x - y, color, {0, 0}};
            *corner++ = {one.place - x + y, color, {0, 1}};
            *corner++ = {one.place + x + y, color, {1, 1}};
            *corner++ = {one.place + x - y, color, {1, 0}};
        }
        benchmark::DoNotOptimize(farthest);
        benchmark::DoNotOptimize(corners.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(StepPlainArrays)->Unit(benchmark::kMicrosecond);

static void StepParticleSystems(benchmark::State& state, ParticleSystem::Look look, float rotation) {
    Graphics::Start(Output::Recording);
    auto* camera = SceneObject::Create("eye")->AddComponent<Camera>();
    camera->set_enabled(false);    // the recording device would take longer than the rest
    // Room for 102 quads in each system, two more than the expected 100, as the number can vary a
    // little around the balance of births and deaths. All systems together must not exceed these
    // 20,400 corners.
    std::vector<StreamVertex> corners(SYSTEMS * (EACH + 2) * 4);
    auto material = Make<Material>(Shader::Find("Orvane/Sprite"));
    std::vector<ParticleSystem*> systems;
    for (int i = 0; i < SYSTEMS; ++i) {
        auto* system = systems.emplace_back(SceneObject::Create("effect")->AddComponent<ParticleSystem>());
        system->set_sharedMaterial(material);
        system->look = look;
        system->startRotation = {0, rotation};
        system->rateOverTime = EACH;
        system->startLifetime = system->startSpeed = 1;
        system->colorOverLifetime = {Color(), {1, 1, 1, 0}};
    }
    // Five seconds, so five lifetimes, after which the number of particles is steady.
    Frame::Run(FRAME, 500);
    int64_t before = allocations;
    for (auto _ : state) {
        Frame::Run(FRAME);
        size_t at = 0;
        for (auto* system : systems) {
            // Asked anew in each frame, because the number of particles can change. It sets the
            // size of the part this system may fill, and the next one starts right behind it.
            size_t own = system->QuadCount() * 4;
            system->WriteQuads(std::span(corners).subspan(at, own), *camera);
            at += own;
        }
        // Makes the corners count as used, so that writing them can't be left out.
        benchmark::DoNotOptimize(corners.data());
    }
    // The total for all iterations; the particles below are those alive at the end, counted before
    // Quit.
    state.counters["allocations"] = double(allocations - before);
    size_t count = 0;
    for (auto* system : systems) count += system->particleCount();
    state.counters["particles"] = double(count);
    Frame::Quit();
}
// The first two variants differ only in the rotation, so their difference is the price of turned
// quads; the third changes the look instead.
BENCHMARK_CAPTURE(StepParticleSystems, straight, ParticleSystem::Billboard, 0)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(StepParticleSystems, turned, ParticleSystem::Billboard, 360)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(StepParticleSystems, streaks, ParticleSystem::Streak, 0)->Unit(benchmark::kMicrosecond);
