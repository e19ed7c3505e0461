/*
 * Times what cameras and their effects cost on the side of the CPU, with a graphics device that
 * records. EmptyShaders stands in for the bundles, and Stage sets up the device, the services and
 * 1000 cubes before the main camera. CameraAlone is the measure for the benchmarks with a screen
 * effect or a reflection. The others time single pieces of work: reflectors far away, blits, the
 * passes of VxPostEffect and lines. Stage takes its objects away at the end, so that the next
 * benchmark starts with its own camera.
 */
#include <benchmark/benchmark.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "effects/ReflectionEffect.h"
#include "effects/ScreenEffect.h"
#include "effects/VxPostEffect.h"
#include "effects/tools/SceneBezierDrawer.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
struct EmptyShaders : AssetBundleResLoader {
    // Answers each path with a shader of that name which has the keywords of the effects and three
    // empty passes, so no shader files are needed.
    Asset<Shader> LoaderShader(const std::string& path) override {
        std::string pass = "pass\nvertex\nend\nfragment\nend\n";
        return Make<Shader>("shader " + path + "\nkeywords RADIAL_BLUR WATER_WAVE BLOOM BOXSAMPLE\ntag Bloom On\n" +
                            pass + pass + pass);
    }
    using AssetBundleResLoader::LoadGameObjectAsync;
    // The name given to the object matters, as CameraUnderAScreenEffect looks for it with Find.
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string, Delegate<void(SceneObject*)> callback, int32_t) override {
        SceneObject* cover = SceneObject::Create("cover");    // the cover of ScreenEffect
        cover->AddComponent<Camera>()->cullingMask = LayerMask({"UI"});
        CreatePrimitive(Primitive::Quad)->transform.SetParent(&cover->transform);
        // Comes after the quad is attached, so that it can be put on the layer which the cover's
        // camera draws.
        cover->SetLayer(Layer("UI"), true);
        callback(cover);
        co_return cover;
    }
};

// 1000 cubes in front of the main camera.
struct Stage {
    // The members root and camera have initialisers, which run before this body. So both exist
    // before the device starts.
    Stage() {
        Graphics::Start(Output::Recording);
        // The loader is in place before the manager is asked for and before any effect can load
        // something.
        ResourceHelper::resLoader = std::make_unique<EmptyShaders>();
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        camera->object().tag = "MainCamera";
        camera->transform().set_position({0, 5, -20});
        for (int i = 0; i < 1000; ++i) {
            auto* cube = CreatePrimitive(Primitive::Cube);
            cube->transform.SetParent(&root->transform);
            // Ten columns two apart, from -9 to 9, ten rows and ten layers in depth. Cube 257 is
            // at (5, 5, 2).
            cube->transform.set_position({float(i % 10) * 2 - 9, float(i / 10 % 10), float(i / 100)});
            cube->set_layer(Layer("Entity"));
        }
        // Runs before anything is measured, with the whole scene in place.
        Frame::Run(0.02, 3);
    }
    ~Stage() {
        // The cubes are children of root and go with it.
        DestroyNow(root);
        DestroyNow(&camera->object());
    }
    SceneObject* root = SceneObject::Create("cubes");
    Camera* camera = SceneObject::Create("eye")->AddComponent<Camera>();
};

void Present() { Graphics::device().Present(); }
}

static void CameraAlone(benchmark::State& state) {
    Stage stage;
    Measure(state, [&] {
        stage.camera->Render();
        Present();
    });
}
BENCHMARK(CameraAlone)->Unit(benchmark::kMicrosecond);

static void CameraUnderAScreenEffect(benchmark::State& state) {
    Stage stage;
    // Leaves this camera only the cubes, while the cover's camera draws the layer UI.
    stage.camera->cullingMask = LayerMask({"Entity"});
    auto effect = Make<ScreenEffect>();
    effect->EnableRadialBlur(1, 2, false);
    SceneObject* found = SceneObject::Find("cover");
    // Without the cover and the texture to render to, the effect isn't working and the time would
    // be that of a bare camera, so the benchmark reports an error instead.
    if (!found || !stage.camera->targetTexture) return state.SkipWithError("there is no cover");
    auto* cover = found->GetComponent<Camera>();
    Measure(state, [&] {
        effect->Loop();
        // The camera renders into its target texture before the cover is drawn, so the order of
        // these two calls matters.
        stage.camera->Render();
        cover->Render();
        Present();
    });
    effect->Clear();
}
BENCHMARK(CameraUnderAScreenEffect)->Unit(benchmark::kMicrosecond);

static void Reflection(benchmark::State& state) {    // a whole frame, with the main camera
    Stage stage;
    auto* lake = CreatePrimitive(Primitive::Plane);
    // Tagged before the effect is initialised, as in FarReflectors.
    lake->tag = "Reflector";
    auto reflection = Make<ReflectionEffect>();
    reflection->Init();
    Measure(state, [&] {
        reflection->OnLateLoop();
        Frame::Run(0.001);
    });
    // Checked after the run: if the effect is off by then, the time isn't that of a reflection and
    // must not be reported as one.
    if (!reflection->isEnabled()) state.SkipWithError("it is off");
    reflection->Uninit();
    DestroyNow(lake);
}
BENCHMARK(Reflection)->Unit(benchmark::kMicrosecond);

static void FarReflectors(benchmark::State& state) {    // time for each of 100 reflectors
    Stage stage;
    auto* lakes = SceneObject::Create("lakes");
    for (int i = 0; i < 100; ++i) {
        auto* lake = CreatePrimitive(Primitive::Plane);
        lake->tag = "Reflector";
        lake->transform.SetParent(&lakes->transform);
        // A row along z, 1000 to the side of the camera and the cubes, with 20 between neighbours.
        lake->transform.set_position({1000, 0, float(i) * 20});
    }
    auto reflection = Make<ReflectionEffect>();
    reflection->Init();
    Measure(state, [&] { reflection->OnLateLoop(); });
    // Each pass handles 100 reflectors, so the rate is for a single one.
    state.SetItemsProcessed(state.iterations() * 100);
    reflection->Uninit();
    DestroyNow(lakes);
}
BENCHMARK(FarReflectors);

static void SixBlits(benchmark::State& state) {
    // No Stage is needed here, so the device has to be started directly.
    Graphics::Start(Output::Recording);
    auto source = Make<RenderTexture>(1920, 1080, 24), target = Make<RenderTexture>(1920, 1080, 24);
    Measure(state, [&] {
        for (int i = 0; i < 6; ++i) Graphics::Blit(source, target);
        Present();
    });
}
BENCHMARK(SixBlits)->Unit(benchmark::kMicrosecond);

static void AllEffectsOfACamera(benchmark::State& state) {    // five draw passes, and an empty prepass
    Stage stage;
    // Hides the cubes, so that the time is that of the effects and not of the scene.
    stage.root->SetActive(false);
    auto* effect = stage.camera->object().AddComponent<VxPostEffect>();
    effect->bloomParams.enable = effect->waterWaveParams.enable = effect->radialBlurParams.enable = true;
    effect->bloomParams.upSample = true;
    effect->bloomParams.iterations = 3;
    Measure(state, [&] {
        // The camera itself doesn't render here. The two hooks are called by hand, in the order
        // they have around a rendering.
        effect->OnPreRender();
        effect->OnPostRender();
        Present();
    });
}
BENCHMARK(AllEffectsOfACamera)->Unit(benchmark::kMicrosecond);

static void ReadyLines(benchmark::State& state) {
    Stage stage;
    // The points are there from the start, so this times drawing alone, to be compared with
    // BezierLines.
    std::vector<Vector3> ends(2000);
    auto material = Make<Material>(Shader::Find("Orvane/Common/Color"));
    Measure(state, [&] {
        Graphics::DrawLines(ends, *material);
        Present();
    });
}
BENCHMARK(ReadyLines)->Unit(benchmark::kMicrosecond);

static void BezierLines(benchmark::State& state) {
    Stage stage;
    auto* drawer = SceneObject::Create("curve")->AddComponent<SceneBezierDrawer>();
    // The points climb through the heights 0, 1, 2 and 3 and drop back to 0, so the curve has
    // bends. They are set before OnStart.
    for (int i = 0; i < 30; ++i) drawer->points.push_back({float(i), float(i % 4), 0});
    drawer->OnStart();
    Measure(state, [&] {
        drawer->OnRenderObject(*stage.camera);
        Present();
    });
    // Stage destroys only its own objects, so the curve is removed here.
    DestroyNow(&drawer->object());
}
BENCHMARK(BezierLines)->Unit(benchmark::kMicrosecond);
