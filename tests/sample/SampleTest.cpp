#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/Packer.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/Physics.h"
#include "engine/system/Log.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Text.h"
#include "scriptapi/ClientTypes.h"
#include "support/LoadingScene.h"

using namespace Orvane;

// The first scene and the built-in message panel have the parts that the client looks for, and the panel can be
// clicked.
TEST(Sample, ShowsItsFirstSceneAndAMessage) {
    std::string log, output = JoinPath(testing::TempDir(), "sample");
    Log::Subscribe([&](std::string text, std::string, LogKind) { log += text + "\n"; });
    AddClientTypes();
    Packer packer("sample", output);
    packer.WriteBundles();
    ASSERT_TRUE(packer.CheckBundles()) << log;

    Clock::Set(0, 0);
    OpenLoadingScene();
    SceneObject* camera = SceneObject::Find("Canvas/LoadingUICamera");
    ASSERT_TRUE(camera && camera->GetComponent<Camera>()) << log;
    EXPECT_TRUE(camera->transform.Find("bg/tips/picture")->object().GetComponent<Image>()->sprite());
    EXPECT_TRUE(camera->transform.Find("bg/tips/text")->object().GetComponent<Text>());

    SceneObject* panel = Bundle::FindBuiltIn<Template>("Msg/msgPanel")
                             ->Instantiate(&camera->transform.Find("PopupLayer")->object().transform);
    EXPECT_TRUE(panel->transform.Find("msgText")->object().GetComponent<Text>());
    EXPECT_TRUE(panel->transform.Find("btnPanel/sureBtn/Text")->object().GetComponent<Text>());
    EXPECT_TRUE(panel->transform.Find("btnPanel/cancelBtn")->object().GetComponentInChildren<Text>());
    int clicks = 0;
    auto* sure = panel->transform.Find("btnPanel/sureBtn")->object().GetComponent<Button>();
    sure->AddClick([&] { ++clicks; });
    Frame::Run(0.01);
    Input::MoveMouse(
        Vector2(camera->GetComponent<Camera>()->WorldToScreenPoint(sure->transform().TransformPoint({0, -10, 0}))));
    Input::SetMouse(0, true);
    Frame::Run(0.01);
    Input::SetMouse(0, false);
    Frame::Run(0.01, 2);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(log, "");
}

// Walkers of the valley stay on its ground, and trunks and the castle's walls stop them.
TEST(Sample, HasAValleyToWalkIn) {
    std::string log, output = JoinPath(testing::TempDir(), "valley");
    Log::Subscribe([&](std::string text, std::string, LogKind) { log += text + "\n"; });
    AddClientTypes();
    Clock::Set(0, 0);
    Packer packer("sample", output);
    packer.WriteBundles();
    for (auto& packed : packer.packed()) ASSERT_TRUE(Bundle::LoadFile(JoinPath(output, packed.name)));
    Scenes::Load("WorldDusk");
    Frame::Run(0.01, 10);
    EXPECT_EQ(log, "");

    SceneObject* castle = SceneObject::Find("castle");
    SceneObject* fir = SceneObject::Find("fir");
    ASSERT_TRUE(castle && fir);
    for (auto* solid : {castle, fir}) {
        Vector3 middle = solid->transform.position();
        auto hit = Physics::Raycast({middle + UP * 50.0f, -UP}, 100, LayerMask({"Ground"}));
        ASSERT_TRUE(hit);
        auto beside = NavMesh::Sample(hit->point, 20);
        ASSERT_TRUE(beside);
        EXPECT_GT(glm::length(Vector2(beside->x - middle.x, beside->z - middle.z)), solid == castle ? 4 : 0.3f);
    }
    int walked = 0;
    for (int x = -40; x <= 40; x += 8)
        for (int z = -40; z <= 40; z += 8) {
            NavPath path;
            if (!NavMesh::FindPath({0, 0, 0}, Vector3(x, NavMesh::Sample({x, 5, z}, 10).value_or(UP).y, z), 1, path))
                continue;
            walked += path.status == NavPath::Complete;
            for (auto& corner : path.corners) {    // at the height where rays meet the ground
                auto hit = Physics::Raycast({corner + UP, -UP}, 3, LayerMask({"Ground"}));
                ASSERT_TRUE(hit);
                EXPECT_NEAR(hit->point.y, corner.y, 0.01f);
            }
        }
    EXPECT_GT(walked, 100);    // of 121
}
