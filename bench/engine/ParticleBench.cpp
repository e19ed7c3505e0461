/*
 * Compares 50 particle systems, stepped by whole frames, with the same number of particles in a
 * plain array. The array version only ages, moves and writes corners, which gives a lower limit
 * for the time. The systems first run until their number of particles is steady; only then are
 * time and allocations taken.
 */
#include <benchmark/benchmark.h>

#include "../support/Allocations.h"
#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/ParticleSystem.h"
#include "engine/SceneObject.h"

using namespace Orvane;

namespace {
constexpr int SYSTEMS = 50, EACH = 100;
constexpr float FRAME = 0.01f;

struct Plain {
    Vector3 place, speed;
    float age, size;
};
}

// What has to be done in any case: moves them, and writes four corners for each.
static void StepPlainArrays(benchmark::State& state) {
    std::vector<Plain> all(SYSTEMS * EACH);
    std::vector<StreamVertex> corners(all.size() * 4);
    // An age below 1 times 128 gives an index from 0 to 127, so 129 entries suffice; an age of 0.5
    // takes entry 64.
    std::vector<Color32> tints(129);
    // The ages are spread from 0 to 0.99, so that about one particle in a hundred starts anew in
    // each step, instead of all at once.
    for (size_t i = 0; i < all.size(); ++i) all[i] = {{0, 0, 0}, {0, 1, 0}, float(i % EACH) / EACH, 1};
    Vector3 right(0.5f, 0, 0), up(0, 0.5f, 0);
    for (auto _ : state) {
        StreamVertex* corner = corners.data();
        for (Plain& one : all) {
            one.age += FRAME;
            // The new particle keeps the time beyond its end: an age of 1.004 becomes 0.004. This
            // also keeps the index into the tints in range.
            if (one.age >= 1) one = {{0, 0, 0}, {0, 1, 0}, one.age - 1, 1};
            one.place += one.speed * FRAME;
            Color32 color = tints[size_t(one.age * 128)];
            Vector3 x = right * one.size, y = up * one.size;
            *corner++ = {one.place - x - y, color, {0, 0}};
            *corner++ = {one.place - x + y, color, {0, 1}};
            *corner++ = {one.place + x + y, color, {1, 1}};
            *corner++ = {one.place + x - y, color, {1, 0}};
        }
        benchmark::DoNotOptimize(corners.data());
    }
}
BENCHMARK(StepPlainArrays)->Unit(benchmark::kMicrosecond);

static void StepParticleSystems(benchmark::State& state) {
    Graphics::Start(Output::Recording);
    SceneObject::Create("eye")->AddComponent<Camera>()->transform().set_position({0, 0, -10});
    auto material = Make<Material>(Shader::Find("Orvane/Sprite"));
    std::vector<ParticleSystem*> systems;
    for (int i = 0; i < SYSTEMS; ++i) {
        auto* system = systems.emplace_back(SceneObject::Create("effect")->AddComponent<ParticleSystem>());
        system->set_sharedMaterial(material);
        system->rateOverTime = EACH;
        system->startLifetime = system->startSpeed = 1;
        system->colorOverLifetime = {Color(), {1, 1, 1, 0}};
    }
    // 500 frames of 0.01 are five seconds, or five lifetimes. By then births and deaths balance at
    // about 100 particles for each system.
    Frame::Run(FRAME, 500);
    int64_t before = allocations;
    for (auto _ : state) Frame::Run(FRAME);
    // The sum over all iterations, not an average: anything above 0 means that some frame
    // allocated.
    state.counters["allocations"] = double(allocations - before);
    size_t count = 0;
    // Counted before Quit, while the systems can still be asked.
    for (auto* system : systems) count += system->particleCount();
    state.counters["particles"] = double(count);
    Frame::Quit();
}
BENCHMARK(StepParticleSystems)->Unit(benchmark::kMicrosecond);
