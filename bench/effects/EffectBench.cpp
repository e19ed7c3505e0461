/*
 * Times effects and the pieces of work they consist of: moving transforms, restarting particle
 * systems, updating a trail, copying render textures and running a bloom. Stage fills the global
 * services and installs a loader that builds its objects in code, so that AddEffect and the effect
 * list run without reading a bundle. Where allocations are reported, a first round runs before the
 * counter is read, and Report turns the difference into an average after the timed loop.
 * PlaceTransforms and CopyVertices do plain work of a similar kind, to compare the others with.
 */
#include <benchmark/benchmark.h>

#include <cstring>

#include "base/Json.h"
#include "components/BaseEffect.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "effects/BloomEffect.h"
#include "effects/SfxTrail.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/Frame.h"
#include "engine/system/Time.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "scene/CacheMgr.h"
#include "scene/SceneManager.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int EFFECTS = 500;
const std::string SPARK = "Effect/Skill/spark.prefab";

// The same content goes to the loaded effects, to PlaceTransforms and to PlayParticles, so that
// their times refer to equal objects.
void Furnish(SceneObject& object) {
    object.AddComponent<MeshRenderer>();
    for (int i = 0; i < 3; ++i) SceneObject::Create("part", &object.transform)->AddComponent<ParticleSystem>();
}

// Stands in for loading from bundles. The using line keeps the other overloads visible, which the
// override would otherwise hide.
struct Sparks : AssetBundleResLoader {
    using AssetBundleResLoader::LoadGameObjectAsync;
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        SceneObject* made = SceneObject::Create(path);
        Furnish(*made);
        // The object is furnished before the callback gets it, so the receiver already finds its
        // renderer and particle systems.
        callback(made);
        co_return made;
    }
};

// The effects of a scene with a main camera.
struct Stage {
    // The loader is replaced for each Stage, while a cache manager and a main camera that already
    // exist are kept. The early return therefore has to stay behind all other setup: what follows
    // it is skipped as soon as a main camera exists.
    Stage() {
        ResourceHelper::resLoader = std::make_unique<Sparks>();
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::sceneManager = SceneManager::Instance();
        auto& cache = GlobalContext::sceneManager->mCacheMgr;
        if (!cache) cache = Make<CacheMgr>(*GlobalContext::sceneManager);
        if (Camera::main()) return;
        auto* eye = SceneObject::Create("eye");
        eye->tag = "MainCamera";
        eye->AddComponent<Camera>();
    }
    // Empties the list at the end of the benchmark, while the members are still alive.
    ~Stage() { list.RemoveAll(); }
    // Turns JSON text into a row by writing it in the FlxValue form and parsing that again, so the
    // effects get a map that was read from encoded data.
    static FlxMap Row(const char* json) { return FlxValue::Parse(FlxValue::Write(Json::Parse(json))).AsMap(); }
    VxEffect list;
};

// Must be called after the timed loop, since it divides by the iterations done. With 1,000
// allocations in 500 iterations it gives 2, or 1 if `each` is 2.
void Report(benchmark::State& state, int64_t before, int each = 1) {
    state.counters["allocations"] = double(allocations - before) / double(state.iterations()) / each;
}
}

static void PlaceTransforms(benchmark::State& state) {
    std::vector<Transform*> all;
    auto* root = SceneObject::Create("root");
    for (int i = 0; i < EFFECTS; ++i) {
        all.push_back(&SceneObject::Create("plain", &root->transform)->transform);
        Furnish(all.back()->object());
    }
    float x = 0;
    for (auto _ : state) {
        // A new position in each iteration gives the setter a changed value; the rotation stays
        // the same.
        x += 0.01f;
        for (Transform* one : all) {
            one->set_position({x, 0, 0});
            one->set_rotation({});
        }
    }
    DestroyNow(root);
}
BENCHMARK(PlaceTransforms)->Unit(benchmark::kMicrosecond);

// All 500 effects share one root and one hand, so a single move of the hand concerns each of them.
// The row decides which work an effect has in a pass.
static void Loop(benchmark::State& state, const char* row) {
    Stage stage;
    Transform& hand = SceneObject::Create("hand")->transform;
    Transform& root = SceneObject::Create("root")->transform;
    for (int i = 0; i < EFFECTS; ++i) {
        BaseEffect* effect = stage.list.AddEffect(SPARK, Stage::Row(row), false, false, false);
        effect->SetInitialParent(&root);
        effect->SetPosTranform(&hand);
        effect->SetRotTranform(&hand);
        effect->SetLayout(11);
    }
    // The first pass comes before the counter is read, so what it allocates is not reported.
    stage.list.Loop();
    int64_t before = allocations;
    float x = 0;
    for (auto _ : state) {
        hand.set_position({x += 0.01f, 0, 0});
        stage.list.Loop();
    }
    Report(state, before);
}
BENCHMARK_CAPTURE(Loop, idle, R"({"effectId":1})")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Loop, billboardThatFollows, R"({"effectId":1,"isBillboard":true,"bindRoleType":3})")
    ->Unit(benchmark::kMicrosecond);

static void PlayParticles(benchmark::State& state) {
    auto* object = SceneObject::Create("plain");
    Furnish(*object);
    // The systems are collected once, outside the timed loop, so the search through the children
    // is not measured.
    auto systems = object->GetComponentsInChildren<ParticleSystem>();
    for (auto _ : state)
        for (auto* system : systems) {
            // Going back to time 0 lets each iteration start from the same point.
            system->time = 0;
            system->Play(false);
            system->Stop(false, true);
        }
}
BENCHMARK(PlayParticles)->Unit(benchmark::kMicrosecond);

static void EffectFromCache(benchmark::State& state) {
    Stage stage;
    FlxMap row = Stage::Row(R"({"effectId":1})");
    // One effect is added and removed in advance, so that the timed loop starts with whatever that
    // round left in the cache.
    stage.list.AddEffect(SPARK, row, false, false, false);
    stage.list.RemoveAll();
    int64_t before = allocations;
    for (auto _ : state) {
        stage.list.AddEffect(SPARK, row, false, false, false);
        stage.list.RemoveAll();
    }
    Report(state, before);
}
BENCHMARK(EffectFromCache)->Unit(benchmark::kMicrosecond);

static void CopyVertices(benchmark::State& state) {
    // Two vertices for each point, each with a position, a color and a texture coordinate: 16
    // points give 32 vertices. The second buffer is a copy of the first, which gives it the same
    // size.
    std::vector<char> from(size_t(state.range(0)) * 2 * (sizeof(Vector3) + sizeof(Color) + sizeof(Vector2))), to(from);
    for (auto _ : state) {
        memcpy(to.data(), from.data(), from.size());
        // Without this the compiler could drop the copy, as nobody reads the target.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopyVertices)->Arg(16)->Arg(160)->Unit(benchmark::kMicrosecond);

static void Trail(benchmark::State& state) {
    Stage stage;
    auto* sword = SceneObject::Create("sword");
    auto* trail = sword->AddComponent<SfxTrail>();
    // So long a lifetime that no run of the benchmark reaches it.
    trail->lifeTime = 1e9f;
    trail->maxAngle = -1;    // each step is recorded
    trail->baseGO = &sword->transform;
    trail->tipGO = &SceneObject::Create("tip", &sword->transform)->transform;
    trail->tipGO->set_localPosition({0, 1, 0});
    // Steps until the trail has at least the wanted number of smoothed points, rather than a fixed
    // number of steps. The height alternates between 0 and 1, so the path is a zigzag and not a
    // straight line.
    for (int i = 0; int64_t(trail->smoothPoints().size()) < state.range(0); ++i) {
        sword->transform.set_position({float(i), float(i % 2), 0});
        trail->OnUpdate();
    }
    // From here on the sword stays where the last step put it.
    int64_t before = allocations;
    for (auto _ : state) trail->OnUpdate();
    Report(state, before);
    DestroyNow(sword);
}
BENCHMARK(Trail)->Arg(16)->Arg(161)->Unit(benchmark::kMicrosecond);

static void Blits(benchmark::State& state) {
    Graphics::Start(Output::Recording);
    auto source = Make<RenderTexture>(1920, 1080, 24), target = Make<RenderTexture>(1920, 1080, 24);
    for (auto _ : state) {
        // One iteration is five copies and one Present, so the reported time is not that of a
        // single copy.
        for (int i = 0; i < 5; ++i) Graphics::Blit(source, target);
        Graphics::device().Present();
    }
}
BENCHMARK(Blits)->Unit(benchmark::kMicrosecond);

static void Bloom(benchmark::State& state) {
    auto source = Make<RenderTexture>(1920, 1080, 24), target = Make<RenderTexture>(1920, 1080, 24);
    auto* bloom = SceneObject::Create("bloom")->AddComponent<BloomEffect>();
    std::string pass = "pass\nvertex\nend\nfragment\nend\n";
    // The shader text is one header followed by three equal, empty passes.
    bloom->CurShader = Make<Shader>("shader bloom\n" + pass + pass + pass);
    // Three rounds in advance keep what is created at first use out of the allocation count.
    for (int i = 0; i < 3; ++i) {
        bloom->OnRenderImage(source, target);
        Graphics::device().Present();
    }
    int64_t before = allocations;
    for (auto _ : state) {
        bloom->OnRenderImage(source, target);
        Graphics::device().Present();
    }
    Report(state, before);
}
BENCHMARK(Bloom)->Unit(benchmark::kMicrosecond);
