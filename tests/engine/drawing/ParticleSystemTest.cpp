#include <gtest/gtest.h>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/RecordingDevice.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"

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
        {"infinitely fast", [](auto& s) { s.simulationSpeed = INFINITY; }, 0, 0},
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

TEST(ParticleSystem, GoesOnOrBeginsAnewWhateverHappensToIt) {
    struct {
        const char* what;
        std::function<void(ParticleSystem&)> change;    // after a second in which it has played
        size_t count;                                   // of particles, a quarter of a second later
    } cases[] = {
        {"cleared and played", [](auto& s) { s.Stop(true, true), s.Play(); }, 104},
        {"hidden", [](auto& s) { s.set_enabled(false), s.set_enabled(true); }, 4},
        {"stopped while hidden", [](auto& s) { s.set_enabled(false), s.Stop(), s.set_enabled(true); }, 0},
        {"played while hidden", [](auto& s) { s.Stop(), s.set_enabled(false), s.Play(), s.set_enabled(true); }, 4},
        {"switched off with its object", [](auto& s) { s.object().SetActive(false), s.object().SetActive(true); }, 0},
        {"nowhere for a frame",
         [](auto& s) {
             s.transform().set_position(Vector3(NAN));
             Frame::Run(FRAME);
             s.transform().set_position({});
         },
         119},
    };
    for (auto& c : cases) {
        ParticleSystem& system = Add();
        system.playOnAwake = false;
        system.Stop(true, true);
        system.rateOverDistance = 1;
        system.bursts = {{0, 100, 100}};
        system.Play();
        Frame::Run(FRAME, 16);
        c.change(system);
        Frame::Run(FRAME, 4);
        EXPECT_NEAR(system.particleCount(), c.count, 2) << c.what;
        auto* copy = Clone(system.object())->GetComponent<ParticleSystem>();
        EXPECT_FALSE(copy->isPlaying());
        copy->Play();
        Frame::Run(FRAME, 4);
        EXPECT_NEAR(copy->particleCount(), 104, 2) << c.what;
    }
}

TEST(ParticleSystem, ReachesTheSystemsBelowIt) {
    SceneObject* root = SceneObject::Create("root");
    ParticleSystem &parent = Add(root), &child = Add(SceneObject::Create("child", &root->transform));
    parent.Stop(false);
    EXPECT_TRUE(child.isEmitting());
    parent.Stop();
    EXPECT_FALSE(child.isEmitting());
}

TEST(ParticleSystem, SystemsOfOneMaterialAreDrawnAtOnce) {
    Graphics::Start(Output::Recording);
    SceneObject::Create("eye")->AddComponent<Camera>()->transform().set_position({0, 0, -10});
    auto material = Make<Material>(Shader::Find("Orvane/Sprite"));
    auto flat = Make<Mesh>();
    flat->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 0, 1}, {1, 0, 0}});
    flat->set_indices(std::vector<uint32_t>{0, 1, 2});
    for (auto [look, rotation] : {std::pair(ParticleSystem::Billboard, 0),
                                  {ParticleSystem::Billboard, -90},
                                  {ParticleSystem::Upright, 0},
                                  {ParticleSystem::Streak, 0},
                                  {ParticleSystem::Solid, 0}}) {
        ParticleSystem& system = Add();
        system.set_sharedMaterial(material);
        system.look = look;
        system.startRotation = float(rotation);
        system.mesh = flat;
        system.rateOverTime = 0;
        system.startSpeed = 0.001f;
        system.startSize = 2;
        system.stretch = 3;
        system.shape.kind = ParticleSystem::Origin::Point;
        system.bursts = {{0, 1, 1}};
    }
    Frame::Run(FRAME);
    auto draws = dynamic_cast<RecordingDevice&>(Graphics::device()).Draws();
    ASSERT_EQ(draws.size(), 1);
    std::vector<Vector3> sizes;
    for (size_t i = 0; i + 3 < draws[0].quads.size(); i += 4) {
        Bounds bounds{draws[0].quads[i].position, {}};
        for (size_t k = 1; k < 4; ++k) bounds.Encapsulate(draws[0].quads[i + k].position);
        sizes.push_back(bounds.size());
    }
    ASSERT_EQ(sizes.size(), 5);
    std::ranges::sort(sizes, {}, [](const Vector3& size) { return std::pair(size.y, size.z); });
    Vector3 expected[] = {{2, 0, 2}, {6, 2, 0}, {2, 6, 0}, {2, 6, 0}, {2, 6, 0}};    // the streak flies upwards
    for (size_t i = 0; i < 5; ++i) EXPECT_LT(Distance(sizes[i], expected[i]), 0.01f) << i;
}
