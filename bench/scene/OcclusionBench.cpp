// Finding the walls that hide the hero, three among 1,000. Plain: only the two rays.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include <random>

#include "core/TweenManager.h"
#include "data/BaseCoreData.h"
#include "data/HeroData.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "scene/DataMgr.h"
#include "scene/SceneMgr.h"

using namespace Orvane;

namespace {
// Places the hero, the camera and 1,000 cubes with colliders, three of them in the line of sight,
// and measures the OnLoop of SceneMgr on this scene. TheWalls builds it at the first call and lets
// enough frames run for the fading to end, so that both benchmarks see a scene at rest. PlainRays
// casts only the rays between camera and hero.
constexpr int WALLS = 1000, BETWEEN = 3;
constexpr float AWAY = 12;    // distance from the hero at (0, 0, 0) to the camera

SceneMgr& TheWalls() {
    static SceneMgr& walls = []() -> SceneMgr& {
        GlobalContext::tweenManager = TweenManager::Instance();
        AddPropTypes();
        StartScene();
        auto core = Make<PlayerCoreData>();
        core->etype = EntityType::HERO;
        core->set_id(1);
        DataMgr& datas = *GlobalContext::sceneManager->mDataMgr;
        auto* hero = dynamic_cast<HeroData*>(datas.CreateEntityData(core));
        // CreateEntityData gives a plain pointer here, so shared ownership is taken from the
        // object itself. The id below has to be that of the core, 1.
        datas.mHeroData = std::static_pointer_cast<HeroData>(hero->shared_from_this());
        datas.mHeroID = 1;
        auto* eye = SceneObject::Create("eye");
        eye->tag = "MainCamera";
        eye->AddComponent<Camera>()->transform().set_position({0, 0, -AWAY});

        Asset<Material> stone = Make<Material>(Shader::Parse(
            "shader Bench/Wall\nfloat _Dither 1\nkeywords DITHER\npass\nvertex\nend\nfragment\nend\n", "wall"));
        // The fixed seed puts the walls in the same places in every run.
        std::mt19937 random(7);
        std::uniform_real_distribution<float> along(2, 200);
        for (int i = 0; i < WALLS; ++i) {
            SceneObject* wall = CreatePrimitive(Primitive::Cube);
            wall->GetOrAddComponent<BoxCollider>();
            wall->GetComponent<MeshRenderer>()->set_sharedMaterial(stone);
            // The three stand at z = -3, -6 and -9, between the camera at -12 and the hero at 0.
            // The others are at least 2 to the side and beyond the hero, off this line.
            if (i < BETWEEN) wall->transform.set_position({0, 0, float(-3 * (i + 1))});
            else wall->transform.set_position({along(random), 0, along(random)});
        }
        // 50 frames of 0.02 make one second.
        for (int i = 0; i < 50; ++i) Frame::Run(0.02);    // until they have faded
        // Stops the run unless the ray from the camera to the hero meets exactly the three walls.
        if (Physics::RaycastAll({{0, 0, -AWAY}, {0, 0, 1}}, AWAY).size() != BETWEEN)
            throw std::runtime_error("not all are in the way");
        return *GlobalContext::sceneManager->mSceneMgr;
    }();
    return walls;
}

void Occlusion(benchmark::State& state) {
    SceneMgr& walls = TheWalls();
    Measure(state, [&] { walls.OnLoop(); });
}
void PlainRays(benchmark::State& state) {
    TheWalls();
    // Kept outside the measured step, so that its memory can be used again in each iteration.
    std::vector<RaycastHit> hits;
    uint32_t layers = LayerMask({"Default", "ModelNormal"});
    Measure(state, [&] {
        Physics::RaycastAll({{0, 0, -AWAY}, {0, 0, 1}}, hits, AWAY, layers);
        // The second ray goes the opposite way, from the hero back to the camera.
        Physics::RaycastAll({{}, {0, 0, -1}}, hits, AWAY, layers);
        benchmark::DoNotOptimize(hits.data());
    });
}
}
BENCHMARK(Occlusion)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainRays)->Unit(benchmark::kMicrosecond);
