/*
 * Times a batch of 1023 instances that are skinned on the GPU: updating them, and recording their
 * draw calls. Crowd builds the figure, its clip and a shader in memory, binds them to the batch,
 * waits for the animation's texture and then adds the objects. UpdateCrowd measures the batch's
 * Update with and without an exposed bone, while RecordCrowd updates once and measures only
 * Render. CopyMatrices copies one matrix for each instance, as a floor to compare with.
 */
#include <benchmark/benchmark.h>

#include "components/SkinManager.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/drawing/CommandBuffer.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/motion/Animator.h"
#include "engine/objects/Frame.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr size_t MONSTERS = 1023;

// Instances of a model with one bone, which moves up and down.
struct Crowd {
    // Holds the templates that the animation refers to for as long as the crowd exists.
    std::vector<Asset<Template>> files;
    SkinComponentEx batch;

    explicit Crowd(bool hasJoints) {
        // The limit is static, so it keeps this value after the crowd is gone.
        SkinManager::LimitMax = int32_t(MONSTERS);
        auto mesh = Make<Mesh>();
        mesh->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
        mesh->set_bindPoses(std::vector<Matrix4>(1, Matrix4(1)));
        auto* figure = SceneObject::Create("figure", &SceneObject::Shelf().transform);
        auto* bone = SceneObject::Create("Bip001", &figure->transform);
        auto* renderer = figure->AddComponent<SkinnedMeshRenderer>();
        renderer->sharedMesh = mesh;
        renderer->bones = {&bone->transform};
        Value poses = Value::List();
        // The root is at height 0 at the start, 1 in the middle and 0 at the end, so the loop
        // closes without a jump.
        for (float time : {0.0f, 0.5f, 1.0f})
            poses.Add(Value::List({time, Value::Map({{"root", Value::List({0, time == 0.5f ? 1 : 0, 0})}})}));
        // Read gives back something to call, and the second pair of brackets makes the clip from
        // it.
        auto clip = AnimationClip::Read(Value::Map({{"length", 1}, {"wrap", "Loop"}, {"poses", poses}}))();
        // PlayAnimation below asks for the clip by this name, so both must stay the same.
        clip->name = "run";
        auto controller = Make<AnimatorController>();
        controller->clips.push_back(clip);
        auto* motions = SceneObject::Create("motions", &SceneObject::Shelf().transform);
        motions->AddComponent<Animator>()->set_controller(controller);

        auto animation = Make<GPUSkinningAnimation>();
        files = {Make<Template>(*figure), Make<Template>(*motions)};
        animation->figure = files[0];
        animation->motions = files[1];
        // Must be the name of the bone created above. Without it no bone is exposed when
        // ConstructJoints is called.
        if (hasJoints) animation->exposedBones = {"Bip001"};
        auto shader = Shader::Parse("shader Crowd\ninstanced color _RimColor\npass\nvertex\nend\nfragment\nend\n", "");
        batch.Init(ShaderType::Default, 11, 1);
        batch.Bind({animation, mesh, Make<Material>(shader)});
        while (!animation->texture()) Frame::Run(1 / 60.0);
        // The objects come last: ConstructJoints and PlayAnimation work with the animation, whose
        // texture may take some frames after Bind.
        for (size_t i = 0; i < MONSTERS; ++i) {
            auto object = Make<SkinObject>();
            object->transform = &SceneObject::Create("monster")->transform;
            object->transform->set_position({float(i), 0, 0});
            batch.Add(object);
            object->ConstructJoints(*animation);
            batch.PlayAnimation(*object, "run", 0);
            // Spreads the instances over the clip, which is 1 long: the first starts at 0, the
            // last at 1022 / 1023, just before the end. So they don't all share one pose.
            object->time = float(i) / float(MONSTERS);
        }
    }
};
}

static void CopyMatrices(benchmark::State& state) {
    std::vector<Matrix4> from(MONSTERS), to(MONSTERS);
    for (auto _ : state) {
        std::copy(from.begin(), from.end(), to.begin());
        benchmark::DoNotOptimize(to.data());
    }
    state.SetItemsProcessed(state.iterations() * int64_t(MONSTERS));
}
BENCHMARK(CopyMatrices);

static void UpdateCrowd(benchmark::State& state) {
    // The argument is 0 or 1 and becomes hasJoints.
    Crowd crowd(state.range(0));
    // One update ahead of the count, so that what is allocated only the first time stays out of
    // it.
    crowd.batch.Update();
    int64_t before = allocations;
    for (auto _ : state) crowd.batch.Update();
    state.counters["allocations"] = double(allocations - before);
    state.SetItemsProcessed(state.iterations() * int64_t(MONSTERS));
    Frame::Quit();
}
BENCHMARK(UpdateCrowd)->ArgName("joints")->Arg(0)->Arg(1);

// Recording the draw calls for a camera.
static void RecordCrowd(benchmark::State& state) {
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    SkinManager::Instance();    // sets the ids of the shaders' properties
    Crowd crowd(false);
    auto* eye = SceneObject::Create("eye")->AddComponent<Camera>();
    CommandBuffer buffer;
    auto record = [&] {
        // Without clearing, the buffer would collect the commands of all iterations and grow
        // throughout the run.
        buffer.Clear();
        crowd.batch.Render(buffer, *eye);
    };
    crowd.batch.Update();
    // Lets the buffer and the batch make their first allocations before counting starts.
    record();
    int64_t before = allocations;
    for (auto _ : state) record();
    state.counters["allocations"] = double(allocations - before);
    state.SetItemsProcessed(state.iterations() * int64_t(MONSTERS));
    Frame::Quit();
}
BENCHMARK(RecordCrowd);
