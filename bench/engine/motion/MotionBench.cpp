/*
 * Measures what animating skinned figures costs, from bare arithmetic up to whole engine frames.
 * The first two benchmarks blend two motions for the same number of figures and bones, once in
 * flat arrays and once through Animation components, so their times can be set against each other.
 * The last two deal with many monsters: one only copies bone matrices, the other reads poses that
 * were baked before the loop. The engine versions build their scene first, read the shared
 * allocation counter before and after the timed loop, and end with Frame::Quit.
 */
#include <benchmark/benchmark.h>

#include "engine/motion/Animation.h"
#include "engine/motion/ClipBaker.h"
#include "engine/objects/Frame.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr size_t FIGURES = 30, BONES = 30, MONSTERS = 100;
constexpr float DELTA = 1 / 60.0f;

std::string NameOf(size_t bone) { return bone == 0 ? "Bip001" : "bone" + std::to_string(bone); }
// Bones 1 to 4 hang on the one before, bone 5 on bone 0 and bone 10 on bone 5. Bone 0 gives -5, so
// callers treat it apart. Any other parent has a lower index than its child, which lets a single
// forward pass build the skeleton.
int ParentOf(size_t bone) { return int(bone) - (bone % 5 == 0 ? 5 : 1); }    // chains of five

// Every bone swings, each in another way.
Asset<AnimationClip> Clip(const char* name, float angle) {
    Value poses = Value::List();
    // Nine poses 0.1 s apart fill the length of 0.8. Because of i % 8 the last pose equals the
    // first, so the loop closes without a jump.
    for (int i = 0; i <= 8; ++i) {
        Value pose = Value::Map();
        for (size_t bone = 0; bone < BONES; ++bone) {
            // 0.785 is about a quarter of pi, so eight poses make one full swing; the bone's index
            // shifts the phase.
            float turn = angle * std::sin(float(i % 8) * 0.785f + float(bone));
            pose.Set(NameOf(bone), Value::List({turn, turn * 0.5f, 0}));
        }
        poses.Add(Value::List({float(i) * 0.1f, pose}));
    }
    auto clip = AnimationClip::Read(Value::Map({{"length", 0.8f}, {"wrap", "Loop"}, {"poses", poses}}))();
    clip->name = name;
    return clip;
}

struct Figure {
    // A Figure holds bare pointers and deletes nothing itself, so its objects stay in the scene
    // when it goes out of scope.
    SceneObject* object = SceneObject::Create("figure");
    std::vector<Transform*> bones;
    Figure() {
        for (size_t i = 0; i < BONES; ++i) {
            // The parent is already in the list, since its index is lower than i.
            Transform* parent = i == 0 ? &object->transform : bones[size_t(std::max(ParentOf(i), 0))];
            bones.push_back(&SceneObject::Create(NameOf(i), parent)->transform);
            bones[i]->set_localPosition({0.1f, 0.2f, 0});
        }
    }
};
}

// Plain: two blended motions and the matrices for the skin, on arrays without anything else.
static void MixPlainArrays(benchmark::State& state) {
    struct Track {
        std::vector<Quaternion> turns;    // one pose after the other
    } clips[2];
    constexpr size_t POSES = 25;
    for (size_t i = 0; i < POSES * BONES; ++i)
        for (int c = 0; c < 2; ++c)
            clips[c].turns.push_back(FromEuler(float(i * 7 % 50 + size_t(c)), float(i % 20), 0));
    std::vector<Matrix4> places(BONES), bindPoses(BONES, Matrix4(1)), skins(FIGURES * BONES);
    float time = 0;
    for (auto _ : state) {
        // fmod keeps time below 0.8, so pose + 1 below stays within the 25 poses. A time of 0.41
        // gives 0.41 / 0.8 * 24 = 12.3, which is pose 12 with a part of 0.3.
        time = std::fmod(time + DELTA, 0.8f);
        for (size_t figure = 0; figure < FIGURES; ++figure) {
            float at = time / 0.8f * float(POSES - 1);
            auto pose = size_t(at);
            float part = at - float(pose);
            for (size_t bone = 0; bone < BONES; ++bone) {
                Quaternion turn(0, 0, 0, 0);
                for (auto& clip : clips) {
                    Quaternion own =
                        clip.turns[pose * BONES + bone] * (1 - part) + clip.turns[(pose + 1) * BONES + bone] * part;
                    // A quaternion and its negative are the same rotation. If the two point away
                    // from each other, one is flipped, or they would cancel out instead of
                    // blending. The sum is shorter than 1, hence the normalize below.
                    turn += own * (glm::dot(turn, own) < 0 ? -0.5f : 0.5f);
                }
                Matrix4 local = Trs({0.1f, 0.2f, 0}, glm::normalize(turn), {1, 1, 1});
                // Needs the parent's matrix from this same pass, so the bones must be visited in
                // rising order.
                places[bone] = bone == 0 ? local : places[size_t(std::max(ParentOf(bone), 0))] * local;
                skins[figure * BONES + bone] = places[bone] * bindPoses[bone];
            }
        }
        benchmark::DoNotOptimize(skins.data());
    }
}
BENCHMARK(MixPlainArrays)->Unit(benchmark::kMicrosecond);

static void MixMotionsOfFigures(benchmark::State& state) {
    std::vector<Figure> figures(FIGURES);
    auto run = Clip("run", 40), strike = Clip("strike", 70);
    for (auto& figure : figures) {
        auto* animation = figure.object->AddComponent<Animation>();
        animation->AddClip(run, "run");
        animation->AddClip(strike, "strike");
        animation->Play("run");
        // With such a long fade the blend hardly moves on during the run, so both motions stay in
        // the mix. The weight is set afterwards, to half as in the plain version.
        animation->CrossFade("strike", 1e6f);
        animation->Find("strike")->weight = 0.5f;
    }
    std::vector<Matrix4> bindPoses(BONES, Matrix4(1)), skins(FIGURES * BONES);
    auto step = [&] {
        Frame::Run(DELTA);
        // The index holds figure and bone: 65 is bone 5 of figure 2.
        for (size_t i = 0; i < skins.size(); ++i)
            skins[i] = figures[i / BONES].bones[i % BONES]->localToWorld() * bindPoses[i % BONES];
        benchmark::DoNotOptimize(skins.data());
    };
    // Buffers that grow in the first frames should not be counted, so the counter is read only
    // after these.
    for (int i = 0; i < 100; ++i) step();
    int64_t before = allocations;
    for (auto _ : state) step();
    // The sum over the whole run, not an average per frame.
    state.counters["allocations"] = double(allocations - before);
    Frame::Quit();
}
BENCHMARK(MixMotionsOfFigures)->Unit(benchmark::kMicrosecond);

// 3,000 matrices: what 100 monsters would need if every bone's matrix were handed on.
static void CopyMatricesOfMonsters(benchmark::State& state) {
    std::vector<Matrix4> from(MONSTERS * BONES), to(MONSTERS * BONES);
    for (auto _ : state) {
        std::copy(from.begin(), from.end(), to.begin());
        benchmark::DoNotOptimize(to.data());
    }
}
BENCHMARK(CopyMatricesOfMonsters)->Unit(benchmark::kMicrosecond);

// Instances that are drawn in one call. Each has its own place and frame, and one object that follows a bone.
static void PlaceBakedMonsters(benchmark::State& state) {
    auto mesh = Make<Mesh>();
    mesh->set_bindPoses(std::vector<Matrix4>(BONES, Matrix4(1)));
    Figure figure;
    std::vector<Ref<Transform>> bones(figure.bones.begin(), figure.bones.end());
    // Baking goes on over several frames, so frames are run until the task is done; only then may
    // the result be taken out of it.
    auto task = ClipBaker::Bake(mesh, bones, {Clip("run", 40)}, &figure.object->transform);
    while (!task.IsDone()) Frame::Run(0.01);
    BakedClips baked = task.await_resume();

    std::vector<Transform*> monsters, joints;
    for (size_t i = 0; i < MONSTERS; ++i) {
        monsters.push_back(&SceneObject::Create("monster")->transform);
        joints.push_back(&SceneObject::Create("joint", monsters.back())->transform);
    }
    std::vector<Matrix4> places(MONSTERS);
    std::vector<Vector4> frames(MONSTERS);
    float time = 0;
    int64_t before = allocations;
    for (auto _ : state) {
        time = std::fmod(time + DELTA, 0.8f);
        for (size_t i = 0; i < MONSTERS; ++i) {
            // time stays below 0.8, so frame stays below the clip's number of frames. With 16
            // frames, 0.4 would give frame 8.
            int frame = int(time / 0.8f * float(baked.clips[0].frames));
            frames[i] = {frame, baked.clips[0].firstPixel, 0, 0};
            // Column 3 of the matrix is its translation. It is set as a local position, so the
            // joint goes along with its monster.
            joints[i]->set_localPosition(Vector3(baked.Pose(0, frame, 7)[3]));
            places[i] = monsters[i]->localToWorld();
        }
        benchmark::DoNotOptimize(places.data());
    }
    state.counters["allocations"] = double(allocations - before);
    Frame::Quit();
}
BENCHMARK(PlaceBakedMonsters)->Unit(benchmark::kMicrosecond);
