#include <gmock/gmock.h>

#include "effects/HeroPointLight.h"
#include "effects/SceneRoamingController.h"
#include "effects/SfxDelay.h"
#include "effects/SfxFaceCamera.h"
#include "effects/SfxTrail.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Shader.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/system/Time.h"

using namespace Orvane;

namespace {
Camera* AddMainCamera(const Vector3& position = {}) {
    auto* object = SceneObject::Create("camera");
    object->tag = "MainCamera";
    object->transform.set_position(position);
    return object->AddComponent<Camera>();
}

struct SfxTrailTest : testing::Test {
    SceneObject* sword = SceneObject::Create("sword");
    SfxTrail* trail = sword->AddComponent<SfxTrail>();
    SfxTrailTest() {
        Time::maxDelta = 1000;
        AddMainCamera();
        trail->baseGO = &SceneObject::Create("base", &sword->transform)->transform;
        trail->tipGO = &SceneObject::Create("tip", &sword->transform)->transform;
        trail->tipGO->set_localPosition({0, 1, 0});
    }
    void Swing(int steps) {    // a circle around the origin, 10 degrees a step
        for (int i = 0; i < steps; ++i, ++mSteps) {
            sword->transform.set_position(FromEuler(0, float(mSteps) * 10, 0) * Vector3(0, 0, 2));
            Frame::Run(0.02);
        }
    }
    int mSteps = 0;
};
}

TEST_F(SfxTrailTest, DrawsASmoothRibbon) {
    Swing(5);    // the first step only sets the position
    EXPECT_EQ(trail->points().size(), 4u);
    ASSERT_EQ(trail->smoothPoints().size(), 16u);
    EXPECT_EQ(trail->mesh()->vertexCount(), 32u);
    EXPECT_EQ(trail->mesh()->indices().size(), 90u);
    for (size_t i = 0; i < 4; ++i)
        EXPECT_NEAR(Distance(trail->smoothPoints()[i * 5].tipPosition, trail->points()[i].tipPosition), 0, 1e-4f) << i;
    for (auto& point : trail->smoothPoints()) EXPECT_NEAR(glm::length(point.basePosition), 2, 0.02f);

    trail->emit = false;
    Frame::Run(0.5);
    EXPECT_EQ(trail->mesh()->vertexCount(), 32u);
    Frame::Run(0.6);
    EXPECT_EQ(trail->mesh()->vertexCount(), 0u);
}

TEST_F(SfxTrailTest, RecordsFewSegmentsOnAStraightWay) {
    trail->subdivisions = 0;
    for (int i = 0; i < 20; ++i) {
        sword->transform.set_position({float(i) * 0.2f, 0, 0});
        Frame::Run(0.01);
    }
    EXPECT_EQ(trail->points().size(), 3u);
    EXPECT_NEAR(trail->points().back().basePosition.x, 3.8f, 1e-4f);    // the newest segment moves with the weapon
    EXPECT_TRUE(trail->smoothPoints().empty());
}

TEST_F(SfxTrailTest, IsNotDrawnBehindAHiddenModel) {
    auto* shape = sword->AddComponent<MeshRenderer>();
    shape->set_enabled(false);
    Swing(5);
    EXPECT_TRUE(trail->points().empty());
    shape->set_enabled(true);
    Swing(5);
    EXPECT_EQ(trail->points().size(), 5u);
}

TEST_F(SfxTrailTest, BeginsAnewWhenItIsEnabledAgainAndGoesWhenItHasFaded) {
    Swing(5);
    trail->set_enabled(false);
    Frame::Run(0.01);
    EXPECT_FALSE(SceneObject::Find("Trail"));
    trail->set_enabled(true);
    Swing(5);
    EXPECT_GT(trail->mesh()->vertexCount(), 0u);
    EXPECT_TRUE(SceneObject::Find("Trail"));

    trail->lifeTime = 0.1f;
    trail->emitTime = 0.03f;
    trail->autoDestruct = true;
    Swing(3);
    EXPECT_FALSE(trail->emit);
    Ref<SceneObject> object = sword;
    Frame::Run(0.2, 3);
    EXPECT_FALSE(object);
    EXPECT_FALSE(SceneObject::Find("Trail"));
}

TEST_F(SfxTrailTest, EmitsAsLongInEachUseOfItsObject) {
    trail->emitTime = 0.05f;
    for (int use = 0; use < 3; ++use) {
        Swing(5);
        EXPECT_FALSE(trail->emit);
        EXPECT_FALSE(trail->points().empty()) << use;
        if (use == 1) sword = Clone(*sword), trail = sword->GetComponent<SfxTrail>();    // so does a copy of it
        sword->SetActive(false);
        sword->SetActive(true);
    }
}

TEST(SfxFaceCamera, TurnsTheChosenSideToTheCamera) {
    Camera* camera = AddMainCamera({3, 1, -4});
    auto* face = SceneObject::Create("face")->AddComponent<SfxFaceCamera>();
    Vector3 sides[] = {RIGHT, UP, FORWARD, -RIGHT, -UP, -FORWARD};
    for (int i = 0; i < 6; ++i) {
        face->normalDir = SfxFaceCamera::NormalDir(i);
        Frame::Run(0.01);
        EXPECT_NEAR(Distance(face->transform().rotation() * sides[i], Normalized({3, 1, -4})), 0, 1e-3f) << i;
    }
    EXPECT_GT(face->transform().up().y, 0.9f);
    DestroyNow(&camera->object());
    Frame::Run(0.01);
    EXPECT_GT(face->transform().up().y, 0.9f);
}

TEST(SfxDelay, ShowsItsObjectLater) {
    auto* delay = SceneObject::Create("late")->AddComponent<SfxDelay>();
    delay->delayTime = 0.5f;
    Frame::Run(0.1);
    EXPECT_FALSE(delay->object().activeSelf());
    Frame::Run(0.1, 3);
    EXPECT_FALSE(delay->object().activeSelf());
    Frame::Run(0.1, 3);
    EXPECT_TRUE(delay->object().activeSelf());
}

TEST(HeroPointLight, ShinesWhileItsLightIsOn) {
    auto* object = SceneObject::Create("lamp");
    auto* light = object->AddComponent<Light>();
    light->range = 3;
    object->AddComponent<HeroPointLight>();
    Frame::Run(0.01);
    EXPECT_TRUE(Shader::IsKeywordEnabled("HERO_POINT_LIGHT"));
    EXPECT_EQ(Shader::globals.GetFloat("_HeroLightRangeSq"), 9);
    light->set_enabled(false);
    Frame::Run(0.01);
    EXPECT_FALSE(Shader::IsKeywordEnabled("HERO_POINT_LIGHT"));
    light->set_enabled(true);
    Frame::Run(0.01);
    Destroy(object);
    Frame::Run(0.01);
    EXPECT_FALSE(Shader::IsKeywordEnabled("HERO_POINT_LIGHT"));
}

TEST(SceneRoamingController, LooksFromBehindAndAbove) {
    Camera* camera = AddMainCamera();
    auto* roamer = SceneObject::Create("roamer")->AddComponent<SceneRoamingController>();
    Frame::Run(0.01);
    EXPECT_NEAR(Distance(camera->transform().position(), {0, 13, -15.36f}), 0, 0.01f);
    EXPECT_NEAR(camera->transform().eulerAngles().x, 38, 0.01f);
    EXPECT_EQ(camera->fieldOfView, 28);
    roamer->cameraParams.viewDistance = 500;
    Frame::Run(0.01);
    EXPECT_EQ(roamer->cameraParams.viewDistance, 100);
}
