/*
 * Measures the processor time of drawing: a crowd of animated figures, a second camera, many equal
 * objects, instanced draws and quads that change in each frame. Most benchmarks call Start, build
 * a scene and hand it to RunFrames, which warms up, counts allocations and ends with Frame::Quit.
 * BareOpenGL and CopyAsManyBytes do only the draw calls or copies of such scenes, as lower limits
 * to compare with.
 */
#include <benchmark/benchmark.h>

#include <cstring>

#include <epoxy/gl.h>

#include "engine/drawing/Graphics.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/OpenGLObjects.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/motion/Animation.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
// The driver accepts all calls and draws nothing, so that only our own work is measured.
void Start() {
    // Mesa reads both variables when it sets up its driver, so they must be set before
    // Graphics::Start. The second one keeps the driver's work on the calling thread, where it is
    // measured.
    setenv("GALLIUM_NOOP", "1", 1);
    setenv("GALLIUM_THREAD", "0", 1);
    Graphics::Start(Output::Headless);
}

// The camera stands 60 in front of the grid of Place, whose first row is at z 0.
Camera& Eye() {
    auto* camera = SceneObject::Create("eye")->AddComponent<Camera>();
    camera->transform().set_position({0, 20, -60});
    SceneObject::Create("sun")->AddComponent<Light>();
    return *camera;
}

// Runs frames with the current objects, counts their allocations, and destroys the objects.
template <class F> void RunFrames(benchmark::State& state, F&& change) {
    // A hundred frames in advance, each with its change, so that buffers have grown and programs
    // exist before anything is counted.
    for (int i = 0; i < 100; ++i) change(), Frame::Run(0.001);
    int64_t before = allocations;
    for (auto _ : state) {
        change();
        Frame::Run(0.001);
    }
    // A sum over all iterations, not the number for one frame.
    state.counters["allocations"] = double(allocations - before);
    Frame::Quit();
}

constexpr int BONES = 22, TRIANGLES = 986, QUADS = 5200;

Asset<Mesh> Body() {
    auto mesh = Make<Mesh>();
    std::vector<Vector3> vertices;
    std::vector<Mesh::BoneWeight> weights;
    std::vector<uint32_t> indices;
    // No corner is shared between triangles, so the indices simply count up to 2,957.
    for (int i = 0; i < TRIANGLES * 3; ++i) {
        vertices.push_back({float(i % 7) * 0.1f, float(i % 19) * 0.1f, float(i % 5) * 0.1f});
        // Each corner hangs on two bones with weights that add up to 1. Corner 25 gets bone 3 (25
        // % 22) and bone 8 (25 / 3).
        weights.push_back({{uint32_t(i % BONES), uint32_t(i / 3 % BONES)}, {0.7f, 0.3f}});
        indices.push_back(uint32_t(i));
    }
    mesh->set_vertices(vertices);
    mesh->set_boneWeights(weights);
    // One matrix for each bone index used in the weights. The identity means that the mesh needs
    // no conversion into the space of a bone.
    mesh->set_bindPoses(std::vector<Matrix4>(BONES, Matrix4(1)));
    mesh->set_indices(indices);
    // Comes after the vertices and indices, because normals are computed from the triangles.
    mesh->RecalculateNormals();
    return mesh;
}

// Each call makes a material of its own; callers that want to share one must keep it.
Asset<Material> Paint() { return Make<Material>(Shader::Find("Orvane/Lit")); }
// A grid with 20 places in a row, 4 apart. The integer division picks the row: 45 is column 5 of
// row 2, so x is -20 and z is 8.
Vector3 Place(int i) { return {float(i % 20) * 4 - 40, 0, float(i / 20) * 4}; }

// Every bone swings, each in another way.
Asset<AnimationClip> Motion() {
    Value poses = Value::List();
    // Nine poses from 0 to 0.8 seconds. The remainder by 8 makes the last pose equal to the first,
    // so the loop closes without a jump. Bone 2 has the angles 9, 15, 0 in pose 3.
    for (int i = 0; i <= 8; ++i) {
        Value pose = Value::Map();
        // The names must be those AddFigure gives to the bones, or the motion finds nothing to
        // turn.
        for (int bone = 0; bone < BONES; ++bone)
            pose.Set("bone" + std::to_string(bone), Value::List({float((i % 8) * (bone + 1)), float(i % 8) * 5, 0}));
        poses.Add(Value::List({float(i) * 0.1f, pose}));
    }
    return AnimationClip::Read(Value::Map({{"length", 0.8f}, {"wrap", "Loop"}, {"poses", poses}}))();
}

// The figures, objects and name plates of a crowded place; `times`: how many times as many. The figures walk, and
// motions turn their bones.
struct Crowd {
    // Plain pointers to transforms that belong to the scene. Whoever destroys the objects must
    // clear the list before the next Change.
    std::vector<Transform*> figures, bullets;
    Asset<AnimationClip> motion = Motion();
    // The four arrays run in parallel, with four entries for each quad, and stay the source for
    // every upload in Change.
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs, offsets;
    std::vector<Color32> colors;
    std::shared_ptr<Mesh> signs = Make<Mesh>();
    int frame = 0;

    explicit Crowd(int times) {
        Camera& eye = Eye();
        std::vector<Asset<Mesh>> bodies, things;
        std::vector<Asset<Material>> skins;
        // Ten pairs of mesh and material: figure i takes pair i % 10, so 130 figures form ten
        // groups of 13 that have both in common.
        for (int i = 0; i < 10; ++i) bodies.push_back(Body()), skins.push_back(Paint());
        for (int i = 0; i < 20; ++i) {
            Mesh::Part cube[] = {{Mesh::Cube()}};
            auto thing = Make<Mesh>();
            // Combining a single cube gives a separate mesh of the same shape. The objects thus
            // use 20 different meshes instead of one shared cube.
            thing->Combine(cube);
            things.push_back(thing);
        }
        for (int i = 0; i < 130 * times; ++i) AddFigure(i, bodies[size_t(i % 10)], skins[size_t(i % 10)]);
        // Makes index 0 valid for the objects below.
        Graphics::lightmaps.resize(1);
        for (int i = 0; i < 300 * times; ++i) {
            SceneObject* thing = CreatePrimitive(Primitive::Cube);
            auto* renderer = thing->GetComponent<MeshRenderer>();
            renderer->set_mesh(things[size_t(i % 20)]);
            renderer->lightmapIndex = 0;
            // The offset differs from object to object, 0.01 for number 10, so objects with the
            // same mesh still have data of their own.
            renderer->lightmapScaleOffset = {0.1f, 0.1f, float(i) * 0.001f, 0};
            thing->transform.set_position(Place(i));
        }
        for (int i = 0; i < 50 * times; ++i) bullets.push_back(&CreatePrimitive(Primitive::Sphere)->transform);

        size_t corners = size_t(QUADS * times) * 4;
        vertices.resize(corners);
        uvs.resize(corners);
        offsets.resize(corners);
        colors.resize(corners);
        std::vector<uint32_t> indices;
        // Two triangles for each quad, with the corners 0, 1, 2 and 0, 2, 3. The second quad
        // starts at 4 and gives 4, 5, 6, 4, 6, 7.
        for (uint32_t i = 0; i < corners; i += 4)
            for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i + corner);
        signs->MarkDynamic();
        signs->set_vertices(vertices);
        signs->set_indices(indices);
        auto buffer = std::make_shared<CommandBuffer>();
        // Recorded only once: the buffer refers to the mesh itself, whose contents Change
        // replaces.
        buffer->DrawMesh(signs, Matrix4(1), Make<Material>(Shader::Find("Orvane/UI")));
        eye.AddCommandBuffer(CameraEvent::BeforeTransparent, buffer);
    }

    void AddFigure(int i, const Asset<Mesh>& body, const Asset<Material>& skin) {
        SceneObject* figure = SceneObject::Create("figure");
        figure->transform.set_position(Place(i));
        auto* renderer = figure->AddComponent<SkinnedMeshRenderer>();
        renderer->sharedMesh = body;
        renderer->set_sharedMaterial(skin);
        Transform* parent = &figure->transform;
        for (int bone = 0; bone < BONES; ++bone) {    // chains of five bones
            // Bones 0, 5, 10, 15 and 20 hang directly on the figure, the others on the bone before
            // them. The last chain has only two bones.
            if (bone % 5 == 0) parent = &figure->transform;
            parent = &SceneObject::Create("bone" + std::to_string(bone), parent)->transform;
            parent->set_localPosition({0, 0.2f, 0});
            // The order matters: the weights in Body refer to bones by their index in this list.
            renderer->bones.push_back(parent);
        }
        auto* animation = figure->AddComponent<Animation>();
        animation->AddClip(motion, "motion");
        animation->Play("motion");
        figures.push_back(&figure->transform);
    }

    // Figures walk up to 2.45 forward and start over after 50 frames, while bullets jump from one
    // grid place to the next. The sign arrays keep their values but are set again, so the cost of
    // replacing all corners arises each time.
    void Change() {
        ++frame;
        for (size_t i = 0; i < figures.size(); ++i)
            figures[i]->set_localPosition(Place(int(i)) + FORWARD * (float(frame % 50) * 0.05f));
        for (size_t i = 0; i < bullets.size(); ++i) bullets[i]->set_localPosition(Place(int(i) + frame % 50));
        signs->set_vertices(vertices);
        signs->set_uv(uvs);
        signs->set_uv(offsets, 1);
        signs->set_colors32(colors);
    }
};
}

static void CrowdedPlace(benchmark::State& state) {
    Start();
    Crowd crowd(int(state.range(0)));
    RunFrames(state, [&] { crowd.Change(); });
}
BENCHMARK(CrowdedPlace)->Arg(1)->Arg(2)->Arg(4)->Unit(benchmark::kMicrosecond);

// A second camera, as for a mirror. Argument 0: drawn with those of the frame; 1, plain: by itself before them.
static void CrowdWithMirror(benchmark::State& state) {
    Start();
    Crowd crowd(1);
    auto* mirror = SceneObject::Create("mirror")->AddComponent<Camera>();
    // Disabled, so that the frame doesn't draw this camera by itself and it is drawn only by the
    // explicit Render.
    mirror->set_enabled(false);
    mirror->transform().set_position({0, 20, -60});
    mirror->targetTexture = Make<RenderTexture>(800, 450, 16);
    RunFrames(state, [&] {
        // The crowd changes first, so that the mirror shows the state of the same frame.
        crowd.Change();
        if (state.range(0)) mirror->Render();
        else Graphics::DrawFirst([&] { mirror->Render(); });
    });
}
BENCHMARK(CrowdWithMirror)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// As many draw calls and bytes as the crowded place has. The driver that draws nothing doesn't copy the bytes, so that
// is done here.
static void BareOpenGL(benchmark::State& state) {
    Start();
    Eye();
    constexpr size_t DRAWS = 33;
    std::vector<Asset<Mesh>> meshes;
    for (size_t i = 0; i < DRAWS; ++i) {
        meshes.push_back(Body());
        auto* thing = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
        thing->set_mesh(meshes.back());
        thing->set_sharedMaterial(Paint());
    }
    Frame::Run(0.001);    // creates the program and the arrays
    auto times = size_t(state.range(0));
    // Matrices for 130 figures, 23 each; 480 instances, which are 130 figures, 300 objects and 50
    // bullets; and 20,800 corners of 32 bytes.
    std::vector<uint8_t> from(times *
                              (130 * (BONES + 1) * sizeof(BoneMatrix) + 480 * sizeof(Instance) + QUADS * 4 * 32));
    std::vector<uint8_t> to(from.size());
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), from.size());
        benchmark::DoNotOptimize(to.data());
        benchmark::ClobberMemory();
        for (auto& mesh : meshes) {
            // The cast relies on the OpenGL device that Start chose, and on the frame above having
            // created the array.
            glBindVertexArray(static_cast<gl::MeshObject&>(*mesh->gpu).array);
            glDrawElementsInstanced(GL_TRIANGLES, TRIANGLES * 3, GL_UNSIGNED_INT, nullptr, 10);
        }
        glFlush();
    }
    // The loop bound arrays without telling the engine. Resetting its record makes it bind again
    // instead of trusting a stale entry.
    gl::bound.mesh = 0;
    Frame::Quit();
}
BENCHMARK(BareOpenGL)->Arg(1)->Arg(4)->Unit(benchmark::kMicrosecond);

// 2,000 equal objects. Argument 0: in view, 1: behind the camera.
static void StillThings(benchmark::State& state) {
    Start();
    Camera& eye = Eye();
    for (int i = 0; i < 2000; ++i) CreatePrimitive(Primitive::Cube)->transform.set_position(Place(i));
    // Replaces the position from Eye, as 2,000 objects fill 100 rows and reach a depth of 396.
    eye.transform().set_position({0, 50, -200});
    eye.transform().set_eulerAngles({0, state.range(0) ? 180.0f : 0.0f, 0});
    RunFrames(state, [] {});
}
BENCHMARK(StillThings)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

static void OneInstancedDraw(benchmark::State& state) {
    Start();
    Camera& eye = Eye();
    std::vector<Matrix4> places(CommandBuffer::MAX_INSTANCES, Matrix4(1));
    auto buffer = std::make_shared<CommandBuffer>();
    // Two draws with the largest number of instances each, and with separate materials, since
    // Paint makes a new one for each.
    for (int i = 0; i < 2; ++i) buffer->DrawMeshInstanced(Mesh::Cube(), 0, Paint(), -1, places);
    eye.AddCommandBuffer(CameraEvent::BeforeOpaque, buffer);
    RunFrames(state, [] {});
}
BENCHMARK(OneInstancedDraw)->Unit(benchmark::kMicrosecond);

// Name plates above heads: all corners change in each frame.
static void NewQuads(benchmark::State& state) {
    Start();
    Crowd crowd(1);
    // Ends only because DestroyNow takes effect at once; otherwise Find would return the same
    // figure forever.
    for (SceneObject* figure = SceneObject::Find("figure"); figure; figure = SceneObject::Find("figure"))
        DestroyNow(figure);
    // Change would otherwise write through pointers to destroyed figures.
    crowd.figures.clear();
    Material material(Shader::Find("Orvane/UI"));
    // The mesh is drawn directly rather than by a frame, so animations and the other objects don't
    // enter the result. Ten rounds come before the count.
    for (int i = 0; i < 10; ++i) crowd.Change(), Graphics::DrawMesh(*crowd.signs, Matrix4(1), material);
    int64_t before = allocations;
    for (auto _ : state) {
        crowd.Change();
        Graphics::DrawMesh(*crowd.signs, Matrix4(1), material);
    }
    state.counters["allocations"] = double(allocations - before);
    Frame::Quit();
}
BENCHMARK(NewQuads)->Unit(benchmark::kMicrosecond);

static void CopyAsManyBytes(benchmark::State& state) {
    // 5,200 quads with four corners of 32 bytes are 665,600 bytes, a lower limit for NewQuads.
    std::vector<uint8_t> from(QUADS * 4 * 32), to(from.size());
    for (auto _ : state) {
        std::memcpy(to.data(), from.data(), from.size());
        benchmark::DoNotOptimize(to.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(CopyAsManyBytes)->Unit(benchmark::kMicrosecond);
