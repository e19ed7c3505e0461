// Time until a new entity is visible if a removed one's view and model can be used again.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "core/TweenManager.h"
#include "data/BaseCoreData.h"
#include "data/FightKinds.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/motion/Animator.h"
#include "entities/BaseEntity.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
constexpr int BONES = 19, MOTIONS = 12;

struct Guard : BaseEntity {
    void GenEntityConfig() override {
        // Written and parsed again, so that the config is a parsed value like one that was loaded,
        // not the map built here.
        mConfigData.config = FlxValue::Parse(FlxValue::Write(Value::Map({{"modelId", 1}}))).AsMap();
    }
};

// Loads files from memory.
struct Files : AssetBundleResLoader {
    // The override of LoadGameObjectAsync would hide the base class's overloads of that name; the
    // using line below keeps them callable.
    Asset<Template> figure, shadow, motions;
    using AssetBundleResLoader::LoadGameObjectAsync;

    Files() {
        auto add = [](const char* name) { return SceneObject::Create(name, &SceneObject::Shelf().transform); };
        SceneObject* model = add("guard");
        SceneObject* body = SceneObject::Create("figure", &model->transform);
        body->tag = "Player";
        body->AddComponent<Animator>();
        auto* skin = SceneObject::Create("body", &body->transform)->AddComponent<SkinnedMeshRenderer>();
        skin->sharedMesh = Make<Mesh>();
        skin->set_sharedMaterial(Make<Material>(Shader::Parse("shader Plain\npass\nvertex\nend\nfragment\nend\n", "")));
        const char* known[] = {"Bip001 Spine", "Bip001 Head", "Bip001 L Hand", "Bip001 R Hand", "Bip001 Hips"};
        Transform* parent = &body->transform;
        // The first five bones get the known names, the others "bone5" and so on. Every fourth
        // bone becomes the parent of those after it: 1 to 4 hang on bone 0, and 5 to 8 on bone 4.
        for (int i = 0; i < BONES; ++i) {
            std::string name = i < int(std::size(known)) ? known[i] : "bone" + std::to_string(i);
            skin->bones.push_back(&SceneObject::Create(name, parent)->transform);
            if (i % 4 == 0) parent = skin->bones.back().get();
        }
        figure = Make<Template>(*model);
        shadow = Make<Template>(*add("shadow"));
        auto controller = Make<AnimatorController>();
        // Twelve empty clips of length 1. The first is called "stand", the others "motion1" to
        // "motion11".
        for (int i = 0; i < MOTIONS; ++i) {
            controller->clips.push_back(Make<AnimationClip>());
            controller->clips.back()->name = i == 0 ? "stand" : "motion" + std::to_string(i);
            controller->clips.back()->length = 1;
        }
        SceneObject* file = add("motions");
        file->AddComponent<Animator>()->set_controller(controller);
        motions = Make<Template>(*file);
    }
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        // Only a path that ends in "shadow.prefab" gets the shadow; any other gets the figure.
        // Nothing is awaited here, so loading doesn't stretch over frames and the measured time
        // contains no waiting.
        SceneObject* object = (path.ends_with("shadow.prefab") ? shadow : figure)->Instantiate();
        callback(object);
        co_return object;
    }
    Task<Asset<Resource>> LoadResourceAsync(std::string, int32_t, Bundle::Kind) override { co_return motions; }
    bool Release(const std::string&) override { return true; }
};

Files& StartFiles() {
    // The lambda runs in the first call only, so both benchmarks share one scene and one loader.
    // Tables, loader and tween manager are in place before StartScene.
    static Files& files = []() -> Files& {
        AddPropTypes();
        AddTable("model", Value::Map({{"1", Value::Map({{"modelId", 1},
                                                        {"path", "Model"},
                                                        {"modelPrefabName", "guard.prefab"},
                                                        {"motionPrefabName", "motion.prefab"}})}}));
        auto loader = std::make_unique<Files>();
        // The reference stays valid after the move below, which hands over ownership but leaves
        // the object where it is.
        Files& made = *loader;
        ResourceHelper::resLoader = std::move(loader);
        GlobalContext::tweenManager = TweenManager::Instance();
        StartScene();
        return made;
    }();
    return files;
}

// Only `call` is measured; `prepare` prepares the next round.
template <class F, class G> void Measure(benchmark::State& state, F&& call, G&& prepare) {
    int64_t counted = 0;
    for (auto _ : state) {
        // The counter is read right around call, so allocations by prepare and by the frame aren't
        // included.
        int64_t before = allocations;
        call();
        counted += allocations - before;
        state.PauseTiming();
        prepare();
        // One frame outside the timing, so that work left over from prepare is finished before the
        // next round.
        Frame::Run(0.02);
        state.ResumeTiming();
    }
    // Divides the sum by the number of iterations.
    state.counters["allocations"] = benchmark::Counter(double(counted), benchmark::Counter::kAvgIterations);
}

void Arrival(benchmark::State& state) {
    StartFiles();
    DataMgr& datas = *GlobalContext::sceneManager->mDataMgr;
    auto core = Make<NpcCoreData>();
    core->etype = EntityType::NPC;
    core->set_id(1);
    datas.CreateEntityData(core)->isInView = true;
    // An own shared pointer keeps the data alive for every round, whatever happens to the entry in
    // the registry.
    std::shared_ptr<EntityData> data = *datas.mRegDatas.Find(1);
    datas.RegEntityData(1);
    data->set_isInHide(false);
    auto guard = Make<Guard>();
    guard->set_id(1);
    // InitData has to come before Init, which works with that data. The check stops the benchmark
    // if the entity didn't become active; otherwise a failed arrival would pass for a fast one.
    auto come = [&] {
        guard->InitData(data);
        guard->Init();
        if (!guard->isActive()) throw std::runtime_error("the entity isn't seen");
    };
    auto go = [&] { guard->Uninit(); };
    // An arrival and departure before the timing: the first has to make view and model, the
    // measured ones can use them again.
    come();
    go();
    Measure(state, come, go);
}
// The bare cost of cloning the same figure, to set against Arrival. The clone is destroyed outside
// the timing, so clones don't pile up from round to round.
void PlainClone(benchmark::State& state) {
    Files& files = StartFiles();
    SceneObject* made = nullptr;
    Measure(
        state, [&] { made = files.figure->Instantiate(); }, [&] { DestroyNow(made); });
}
}
BENCHMARK(Arrival)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainClone)->Unit(benchmark::kMicrosecond);
