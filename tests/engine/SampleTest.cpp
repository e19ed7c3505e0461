#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "engine/Bundle.h"
#include "engine/Button.h"
#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Packer.h"
#include "engine/RectTransform.h"
#include "engine/Template.h"
#include "engine/Text.h"
#include "flow/ClientTypes.h"
#include "support/LoadingScene.h"

using namespace Orvane;

// The first scene and the built-in message panel have the parts that the client looks for, and the panel can be clicked.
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
    EXPECT_TRUE(camera->transform.Find("bg")->object().GetComponent<Image>()->sprite());
    EXPECT_TRUE(camera->transform.Find("bg/tips")->object().GetComponent<Text>());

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
