#include <gtest/gtest.h>

#include "engine/Frame.h"
#include "engine/ParticleSystem.h"
#include "engine/SceneObject.h"

using namespace Orvane;

namespace {
constexpr float FRAME = 0.0625f;    // adds up without rounding

ParticleSystem& Add(SceneObject* object = SceneObject::Create("effect")) {
    auto* system = object->AddComponent<ParticleSystem>();
    system->startLifetime = 100;
    system->startSpeed = 0;
    system->rateOverTime = 16;
    return *system;
}
}

TEST(ParticleSystem, EmitsAtItsRatesAndInBursts) {
    struct {
        const char* what;
        std::function<void(ParticleSystem&)> change;
        size_t after1, after3;    // seconds
    } cases[] = {
        {"rate", [](auto&) {}, 16, 48},
        {"fewer", [](auto& s) { s.rateOverTimeMultiplier = 0.5f; }, 8, 24},
        {"rising",
         [](auto& s) {
             s.duration = 1, s.rateOverTime = {{0, 0}, {1, 32}};
         },
         15, 45},
        {"at most", [](auto& s) { s.maxParticles = 20; }, 16, 20},
        {"once", [](auto& s) { s.isLooping = false, s.duration = 2; }, 16, 32},
        {"short-lived", [](auto& s) { s.startLifetime = 0.5f; }, 8, 8},
        {"twice as fast", [](auto& s) { s.simulationSpeed = 2; }, 32, 96},
        {"burst",
         [](auto& s) {
             s.rateOverTime = 0, s.duration = 2, s.bursts = {{0, 5, 5}};
         },
         5, 10},
        {"bursts",
         [](auto& s) {
             s.rateOverTime = 0, s.bursts = {{0.5f, 2, 2, 3, 0.75f}};
         },
         2, 6},
        {"burst at the end of all",
         [](auto& s) {
             s.rateOverTime = 0, s.duration = 0, s.isLooping = false, s.bursts = {{0, 7, 7}};
         },
         7, 7},
    };
    std::vector<ParticleSystem*> systems;
    for (auto& c : cases) c.change(*systems.emplace_back(&Add()));
    Frame::Run(FRAME, 16);
    for (size_t i = 0; i < systems.size(); ++i)
        EXPECT_NEAR(systems[i]->particleCount(), cases[i].after1, 2) << cases[i].what;
    Frame::Run(FRAME, 32);
    for (size_t i = 0; i < systems.size(); ++i)
        EXPECT_NEAR(systems[i]->particleCount(), cases[i].after3, 2) << cases[i].what;
}

TEST(ParticleSystem, StopLetsParticlesLiveAndPlayGoesOn) {
    ParticleSystem& system = Add();
    system.startLifetime = 1;
    Frame::Run(FRAME, 16);
    system.Stop();
    float time = system.time;
    Frame::Run(FRAME, 8);
    EXPECT_NEAR(system.particleCount(), 8, 1);
    EXPECT_TRUE(system.isPlaying());
    Frame::Run(FRAME, 16);
    EXPECT_FALSE(system.isPlaying());
    system.Play();
    EXPECT_EQ(system.time, time);
    Frame::Run(FRAME, 4);
    EXPECT_GT(system.particleCount(), 0);
    system.Pause();
    size_t count = system.particleCount();
    Frame::Run(FRAME, 4);
    EXPECT_EQ(system.particleCount(), count);
    system.Stop(true, true);
    EXPECT_EQ(system.particleCount(), 0);
}

TEST(ParticleSystem, ReachesTheSystemsBelowIt) {
    SceneObject* root = SceneObject::Create("root");
    ParticleSystem &parent = Add(root), &child = Add(SceneObject::Create("child", &root->transform));
    parent.Stop(false);
    EXPECT_TRUE(child.isEmitting());
    parent.Stop();
    EXPECT_FALSE(child.isEmitting());
}
