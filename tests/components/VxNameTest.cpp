/*
 * Follows a name plate while its entity moves, is hidden and loses or regains its relation to the
 * plate. VxName projects the place in the world through the main camera and writes the result into
 * anchoredPosition.
 */
#include "components/VxName.h"

#include <cmath>

#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/RectTransform.h"

using namespace Orvane;

TEST(VxName, KeepsThePlateOverItsEntity) {
    Screen::SetResolution(1334, 750);
    WindowHelper::ResetScreen();
    auto* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->AddComponent<Camera>()->transform().set_position({0, 0, -10});
    GlobalContext::nameParent = SceneObject::Create("names");
    // The plate is found by its name, "7", which is the ID in digits, under nameParent.
    auto* plate = SceneObject::Create("7", &GlobalContext::nameParent->transform)->AddComponent<RectTransform>();
    auto name = Make<VxName>();
    name->SetID(7);
    name->UpdatePos({1, 0, 0});    // it has no plate yet
    name->ChangeRelation(true);
    name->UpdatePos({1, 0, 0});
    Vector2 place = plate->anchoredPosition();
    EXPECT_NE(place, Vector2());
    // A step this small must leave the plate exactly where it was.
    name->UpdatePos({1.00001f, 0, 0});
    EXPECT_EQ(plate->anchoredPosition(), place);
    name->UpdatePos({2, 0, 0});
    EXPECT_GT(plate->anchoredPosition().x, place.x + 1);

    name->SetVisible(false);
    name->UpdatePos({2, 0, 0});
    EXPECT_EQ(plate->anchoredPosition(), GlobalConstant::InVisibleV2Position);
    name->SetVisible(true);
    // The place is the same as before hiding, so a check for movement alone would leave the plate
    // out of sight.
    name->UpdatePos({2, 0, 0});
    EXPECT_GT(plate->anchoredPosition().x, place.x + 1) << "shown again at the same place";
    EXPECT_NE(plate->anchoredPosition(), GlobalConstant::InVisibleV2Position);
    name->ChangeRelation(false);
    EXPECT_TRUE(std::isinf(plate->anchoredPosition().x));
    name->ChangeRelation(true);
    name->UpdatePos({1, 0, 0});
    EXPECT_EQ(plate->anchoredPosition(), place);
    name->UnInit();
    EXPECT_EQ(plate->anchoredPosition(), GlobalConstant::InVisibleV2Position);
}
