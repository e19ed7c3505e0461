#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Json.h"
#include "engine/drawing/AnimationCurve.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/motion/Animation.h"
#include "engine/motion/ClipBaker.h"
#include "engine/motion/MotionPlayer.h"
#include "engine/objects/Frame.h"

using namespace Orvane;

namespace {
// A figure with one arm. Its motions turn the arm about x, which is what the tests look at.
struct MotionTest : testing::Test {
    SceneObject* figure = SceneObject::Create("figure");
    SceneObject* root = Add("Bip001", figure);
    SceneObject* arm = Add("arm", root);

    MotionTest() { root->transform.set_localPosition({0, 1, 0}); }
    static SceneObject* Add(const char* name, SceneObject* parent) {
        return SceneObject::Create(name, &parent->transform);
    }
    static Asset<AnimationClip> Clip(const char* name, const char* source) {
        auto clip = AnimationClip::Read(Json::Parse(source))();
        clip->name = name;
        return clip;
    }
    static Asset<AnimationClip> Still(const char* name, const char* pose) {
        return Clip(name, (R"({"length": 1, "wrap": "Loop", "poses": [[0, )" + std::string(pose) + "]]}").c_str());
    }
    // From 0 to 80 degrees within a second, then it ends.
    static Asset<AnimationClip> Swing() {
        return Clip("swing", R"({"length": 1, "poses": [[0, {"arm": [0, 0, 0]}], [1, {"arm": [80, 0, 0]}]]})");
    }
    static float Angle(SceneObject* object) { return object->transform.localEulerAngles().x; }
};
}

TEST_F(MotionTest, EndsAsItsWrapModeSays) {
    struct {
        WrapMode mode;
        float angle, normalizedTime;
        bool isPlaying;
    } cases[] = {{WrapMode::Default, 80, 0, false},
                 {WrapMode::Once, 80, 0, false},
                 {WrapMode::Loop, 12.5f, 1.25f, true},
                 {WrapMode::PingPong, 67.5f, 1.25f, true},
                 {WrapMode::ClampForever, 80, 1.25f, true}};
    auto* animation = figure->AddComponent<Animation>();
    animation->AddClip(Swing(), "swing");
    Ref<AnimationState> state = animation->Find("swing");
    for (auto& c : cases) {
        state->wrapMode = c.mode;
        animation->Stop();
        animation->Play("swing");
        state->speed = NAN;    // a script has divided by 0, for a frame
        Frame::Run(0.25);
        state->speed = 1;
        Frame::Run(0.25, 5);
        EXPECT_NEAR(Angle(arm), c.angle, 0.2f) << int(c.mode);
        EXPECT_FLOAT_EQ(state->normalizedTime(), c.normalizedTime) << int(c.mode);
        EXPECT_EQ(animation->IsPlaying("swing"), c.isPlaying) << int(c.mode);
    }
    animation->RemoveClip("swing");
    EXPECT_FALSE(state);
}

TEST_F(MotionTest, FadesFromWhatIsSeen) {
    auto* animation = figure->AddComponent<Animation>();
    animation->AddClip(Swing(), "swing");
    animation->AddClip(Still("low", R"({"arm": [0, 0, 0]})"), "low");
    animation->AddClip(Still("high", R"({"arm": [60, 0, 0]})"), "high");
    animation->CrossFade("low", 0.5f);    // there is nothing to fade from
    Frame::Run(0.25);
    EXPECT_FLOAT_EQ(animation->Find("low")->weight, 1);
    animation->CrossFade("high", 0.5f);
    Frame::Run(0.25);
    EXPECT_NEAR(Angle(arm), 30, 0.1f);
    Frame::Run(0.25);
    EXPECT_NEAR(Angle(arm), 60, 0.1f);
    EXPECT_FALSE(animation->IsPlaying("low"));
    animation->CrossFade("low", 0.5f);
    animation->CrossFade("high", 0.5f);    // before the other was ever seen
    Frame::Run(0.25, 2);
    EXPECT_FALSE(animation->IsPlaying("low"));

    animation->Play("swing");
    animation->PlayQueued("low");
    Frame::Run(0.25, 4);
    EXPECT_NEAR(Angle(arm), 80, 0.1f);
    Frame::Run(0.25);
    EXPECT_NEAR(Angle(arm), 0, 0.1f);

    animation->Play("swing");
    Frame::Run(0.25, 5);    // it has ended, and left the arm where it was
    animation->CrossFade("low", 0.5f);
    Frame::Run(0.25);
    EXPECT_NEAR(Angle(arm), 40, 0.1f);

    animation->Play("low");
    animation->CrossFade("swing", 2);    // ends before it has displaced the other one
    Frame::Run(0.25, 8);
    EXPECT_NEAR(Angle(arm), 40, 0.1f);
    EXPECT_FALSE(animation->IsPlaying());
}

TEST_F(MotionTest, FindsBonesByNameAsTheyComeAndGo) {
    auto* animation = figure->AddComponent<Animation>();
    auto* tail = Add("tail", root);
    tail->transform.set_localEulerAngles({10, 0, 0});
    animation->AddClip(Still("wag", R"({"root": [0, 0.5, 0], "tail": [50, 0, 0], "wing": [1, 1, 1]})"), "wag");
    animation->AddClip(Still("raise", R"({"arm": [60, 0, 0]})"), "raise");
    animation->Play("wag");
    Frame::Run(0.1);
    EXPECT_NEAR(Angle(tail), 50, 0.1f);
    EXPECT_FLOAT_EQ(root->transform.localPosition().y, 1.5f);

    auto* copy = Clone(*figure);    // knows where the root rests, though it was copied in motion
    copy->GetComponent<Animation>()->Play("wag");
    animation->Play("raise");
    DestroyNow(arm);
    arm = Add("arm", root);
    Frame::Run(0.1);
    EXPECT_FLOAT_EQ(copy->transform.Find("Bip001")->localPosition().y, 1.5f);
    EXPECT_NEAR(Angle(arm), 60, 0.1f);
    EXPECT_NEAR(Angle(tail), 10, 0.1f);    // bones that a motion lacks rest
    EXPECT_FLOAT_EQ(root->transform.localPosition().y, 1);

    auto* rider = Add("rider", root);    // has bones of the same names, and moves them itself
    auto* own = Add("tail", rider);
    rider->AddComponent<Animation>();
    DestroyNow(tail);
    animation->Play("wag");
    Frame::Run(0.1);
    EXPECT_EQ(Angle(own), 0);

    tail = Add("tail", root);
    Frame::Run(0.1);
    Destroy(tail);    // at the end of the frame, after it was moved once more
    Frame::Run(0.1);
    animation->Play("raise");
    Frame::Run(0.1);
    EXPECT_NEAR(Angle(arm), 60, 0.1f);
}

TEST_F(MotionTest, StepsBetweenUpdatesAndLateUpdates) {
    struct Watcher : Behaviour {
        Transform* arm;
        float before = -1, after = -1;
        void OnUpdate() override { before = arm->localEulerAngles().x; }
        void OnLateUpdate() override { after = arm->localEulerAngles().x; }
    };
    auto* watcher = SceneObject::Create("watcher")->AddComponent<Watcher>();
    watcher->arm = &arm->transform;
    auto* animation = figure->AddComponent<Animation>();
    animation->AddClip(Still("high", R"({"arm": [60, 0, 0]})"), "high");
    animation->Play("high");
    Frame::Run(0.1);
    EXPECT_EQ(watcher->before, 0);
    EXPECT_NEAR(watcher->after, 60, 0.1f);
}

TEST_F(MotionTest, RestsWhileNobodyLooks) {
    auto* camera = SceneObject::Create("eye")->AddComponent<Camera>();
    camera->transform().set_position({0, 0, -10});
    Add("body", figure)->AddComponent<MeshRenderer>()->set_mesh(Mesh::Cube());
    auto* animation = figure->AddComponent<Animation>();
    animation->AddClip(Swing(), "swing");
    animation->cullingType = CullingMode::BasedOnRenderers;
    camera->transform().set_localEulerAngles({0, 180, 0});
    figure->transform.set_localScale({0, 0, 0});    // it grows later
    animation->Play("swing");
    Frame::Run(0.25, 2);
    EXPECT_EQ(Angle(arm), 0);
    EXPECT_FLOAT_EQ(animation->Find("swing")->time, 0.5f);
    animation->Find("swing")->speed = 0;
    figure->transform.set_localScale({1, 1, 1});
    camera->transform().set_localEulerAngles({0, 0, 0});
    Frame::Run(0.25);
    EXPECT_NEAR(Angle(arm), 40, 0.2f);

    animation->Find("swing")->speed = 1;
    camera->transform().set_localEulerAngles({0, 180, 0});
    Frame::Run(0.25, 3);    // it ends unseen, and is found in its last pose
    EXPECT_FALSE(animation->IsPlaying());
    EXPECT_NEAR(Angle(arm), 80, 0.2f);
}

TEST_F(MotionTest, AnimatorsLendTheirBonesToMotionPlayers) {
    auto controller = Make<AnimatorController>();
    controller->clips = {Swing(), Still("high", R"({"arm": [60, 0, 0]})")};
    auto* animator = figure->AddComponent<Animator>();
    animator->set_controller(controller);
    Frame::Run(0.25, 2);
    EXPECT_NEAR(Angle(arm), 40, 0.2f);
    animator->Play("", 0, 0);
    EXPECT_EQ(animator->Find("swing")->time, 0);
    animator->Play("high");
    EXPECT_EQ(animator->CurrentClips(0), std::vector<Asset<AnimationClip>>{controller->clips[1]});
    EXPECT_TRUE(animator->CurrentClips(1).empty());

    auto* player = figure->AddComponent<MotionPlayer>();
    EXPECT_EQ(player->animator().get(), animator);
    EXPECT_EQ(player->Create({}), nullptr);
    player->Play(player->Create(Swing()));
    Frame::Run(0.25, 2);
    EXPECT_NEAR(Angle(arm), 40, 0.2f);
    for (float none : {NAN, INFINITY, 0.0f}) {
        animator->speed = none;
        Frame::Run(0.25, 2);
        EXPECT_NEAR(Angle(arm), 40, 0.2f) << none;
    }
    animator->speed = 1;
    Frame::Run(0.1);
    EXPECT_GT(Angle(arm), 41);
    auto* copy = Clone(*figure);    // plays its own motion, whatever the original does
    Frame::Run(0.25);
    EXPECT_NEAR(copy->transform.Find("Bip001/arm")->localEulerAngles().x, 12.5f, 0.2f);
    DestroyNow(player);
    animator->speed = 1;
    Frame::Run(0.1);
    EXPECT_NEAR(Angle(arm), 60, 0.2f);
}

TEST_F(MotionTest, ReboundFiguresForgetTheirPose) {
    auto* animator = figure->AddComponent<Animator>();
    auto* player = figure->AddComponent<MotionPlayer>();
    player->Play(player->Create(Still("high", R"({"arm": [60, 0, 0]})")));
    Frame::Run(0.25);
    player->Stop();
    animator->Rebind();    // as for the next monster after one that has fallen
    player->Play(player->Create(Still("low", R"({"arm": [0, 0, 0]})")), 0.5f);
    Frame::Run(0.25);
    EXPECT_NEAR(Angle(arm), 0, 0.1f);
}

TEST_F(MotionTest, BakesWhatPlayersShow) {
    Clock::Set(0, 0);
    arm->transform.set_localPosition({0.5f, 0, 0});
    auto mesh = Make<Mesh>();
    mesh->set_bindPoses(std::vector<Matrix4>{Trs({0, -1, 0}, {}, Vector3(1)), Trs({-0.5f, -1, 0}, {}, Vector3(1))});
    std::vector<Ref<Transform>> bones = {&root->transform, &arm->transform};
    auto lift = Clip("lift", R"({"length": 20, "wrap": "Loop",
        "poses": [[0, {"root": [0, 0, 0], "arm": [0, 0, 0]}], [10, {"root": [0, 1, 0], "arm": [50, 20, 0]}],
                  [20, {"root": [0, 0, 0], "arm": [0, 0, 0]}]]})");
    figure->transform.set_position({7, 7, 7});    // poses are seen from the model
    Task<BakedClips> task = ClipBaker::Bake(mesh, bones, {Swing(), {}, lift}, &figure->transform);
    Frame::Run(0.01, 2);
    ASSERT_TRUE(task.IsDone());
    BakedClips baked = task.await_resume();

    ASSERT_EQ(baked.clips.size(), 2u);
    EXPECT_EQ(baked.clips[0].frames, 30);
    EXPECT_EQ(baked.clips[1].frames, 600);
    EXPECT_EQ(baked.clips[1].firstPixel, 30 * 2 * 3);
    lift->Sample(*figure, 5);
    Matrix4 seen = figure->transform.worldToLocal() * arm->transform.localToWorld() * mesh->bindPoses()[1];
    int pixel = baked.clips[1].firstPixel + (150 * 2 + 1) * 3;
    for (int row = 0; row < 3; ++row) {
        Vector4 painted =
            baked.texture->GetVector((pixel + row) % baked.texture->width(), (pixel + row) / baked.texture->width());
        for (int column = 0; column < 4; ++column) {
            EXPECT_NEAR(painted[column], seen[column][row], 1e-4f);
            EXPECT_EQ(painted[column], baked.Pose(1, 150, 1)[column][row]);
        }
    }
}

TEST(AnimationCurve, RunsSmoothlyThroughItsKeys) {
    struct {
        const char* source;
        float time, value;
    } cases[] = {
        {"3", 7, 3},
        {"[]", 1, 0},
        {"[[1, 2], [3, 4]]", 0, 2},    // the ends hold
        {"[[1, 2], [3, 4]]", 9, 4},
        {"[[1, 2], [3, 4]]", 1.5f, 2.5f},    // straight between two
        {"[[0, 0], [1, 1], [2, 0]]", 1, 1},
        {"[[0, 0], [1, 1], [2, 0]]", 0.5f, 0.625f},          // level at the top
        {"[[0, 0], [1, 1], [1, 5], [2, 5]]", 0.5f, 0.5f},    // a jump
        {"[[0, 0], [1, 1], [1, 5], [2, 5]]", 1, 5},
    };
    for (auto& c : cases) {
        AnimationCurve curve;
        EXPECT_TRUE(curve.ReadFrom(Json::Parse(c.source))) << c.source;
        EXPECT_FLOAT_EQ(curve.Evaluate(c.time), c.value) << c.source << " at " << c.time;
    }
    AnimationCurve curve = 1;
    for (auto* damaged : {"{}", "[1, 2]", "[[0, 0, 0]]", "[[1, 0], [0, 0]]", R"([["a", 0]])"})
        EXPECT_FALSE(curve.ReadFrom(Json::Parse(damaged))) << damaged;
    EXPECT_EQ(curve.Evaluate(0), 1);
}
