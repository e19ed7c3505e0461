/*
 * Times how long an avatar takes to put its mesh together again after its parts change, and sets a
 * plain copy of the same amount of data beside it. Avatar overrides the loading of PlayerModel, so
 * ChangeModelByPath works on a model made in memory and no file is read. RebuildAvatar loads this
 * model once, then reverts the parts and calls Loop in each iteration. CopyItsVertices gives the
 * floor to compare with.
 */
#include <benchmark/benchmark.h>

#include <cstring>

#include "components/Part.h"
#include "components/PlayerModel.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/objects/SceneObject.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int BONES = 19, VERTICES = 740;    // of each part
constexpr const char* PIECES[] = {Part::BODY, Part::HEAD, Part::L_WEAPON, Part::R_WEAPON};

// A player's model that needs no loading: four parts on one skeleton.
class Avatar : public PlayerModel {
public:
    using PlayerModel::LoadGoInstance;
    // Nothing is awaited here, so the coroutine runs to its end in one go: the callback gets the
    // object first, and then the task returns the same one.
    Task<Ref<SceneObject>> LoadGoInstance(std::string path, int32_t, Delegate<void(SceneObject*)> callback) override {
        auto* object = SceneObject::Create(path);
        auto* figure = SceneObject::Create("figure", &object->transform);
        figure->tag = "Player";
        std::vector<Ref<Transform>> bones;
        for (int i = 0; i < BONES; ++i)
            bones.push_back(&SceneObject::Create("bone" + std::to_string(i), &figure->transform)->transform);
        for (const char* piece : PIECES) {
            auto* skin = SceneObject::Create(piece, &figure->transform)->AddComponent<SkinnedMeshRenderer>();
            skin->bones = bones;
            skin->sharedMesh = Make<Mesh>();
            skin->sharedMesh->set_vertices(std::vector<Vector3>(VERTICES));
            skin->sharedMesh->set_normals(std::vector<Vector3>(VERTICES));
            skin->sharedMesh->set_colors32(std::vector<Color32>(VERTICES));
            skin->sharedMesh->set_boneWeights(std::vector<Mesh::BoneWeight>(VERTICES));
            // One matrix for each entry of skin->bones. The vertex arrays above must agree in
            // length with each other in the same way.
            skin->sharedMesh->set_bindPoses(std::vector<Matrix4>(BONES));
            skin->sharedMesh->set_indices(std::vector<uint32_t>(VERTICES));
        }
        callback(object);
        co_return object;
    }
    // The model was created by hand above, so it is destroyed directly too.
    void DestroyObj(const std::string&, SceneObject* go) override { DestroyNow(go); }
};
}

// Building the mesh of all parts after some of them have changed in one frame.
static void RebuildAvatar(benchmark::State& state) {
    auto avatar = Make<Avatar>();
    avatar->Create();
    avatar->ChangeModelByPath("hero", true);
    // Read after the model is there, so that the counter shows only what the rebuilding allocates.
    int64_t before = allocations;
    for (auto _ : state) {
        for (const char* piece : PIECES) avatar->RevertPart(piece);
        avatar->Loop();
    }
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    avatar->Destroy();
}
BENCHMARK(RebuildAvatar)->Unit(benchmark::kMicrosecond);

static void CopyItsVertices(benchmark::State& state) {
    // One vertex counts with two Vector3 (position and normal), a colour, its bone weights and one
    // index, as the meshes above have as many indices as vertices. Four parts of 740 make 2960
    // vertices.
    constexpr size_t SIZE = (sizeof(Vector3) * 2 + sizeof(Color32) + sizeof(Mesh::BoneWeight) + sizeof(uint32_t)) *
                            VERTICES * std::size(PIECES);
    std::vector<char> from(SIZE), to(SIZE);
    for (auto _ : state) {
        memcpy(to.data(), from.data(), SIZE);
        // Nobody reads the copy, so without these two calls the compiler could drop it.
        benchmark::DoNotOptimize(to.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopyItsVertices)->Unit(benchmark::kMicrosecond);
