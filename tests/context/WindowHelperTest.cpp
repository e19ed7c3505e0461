/*
 * Checks the screen arithmetic of WindowHelper, its hints and errors, and the reading of colours.
 * The design of 1334 by 750 is widened in one direction until it has the shape of the screen;
 * sizes and places are then measured in these design units.
 */
#include "context/WindowHelper.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/VxColor.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"

using namespace Orvane;

TEST(WindowHelper, WidensTheDesignToTheScreen) {
    // At 1024 by 768 the width decides: 768 * 1334 / 1024 is 1000.5, and half of the 250.5 above
    // 750 is the border of 125.25. At 2000 by 1000 the height decides, which gives a width of 1500
    // and borders of 83.
    struct {
        int width, height;
        float borderWidth, borderHeight;
        int viewportWidth, viewportHeight;
    } cases[] = {{1334, 750, 0, 0, 1334, 750},
                 {1024, 768, 0, 125.25f, 1334, 1000},
                 {2000, 1000, 83, 0, 1500, 750},
                 {750, 1334, 0, 811.3f, 1334, 2372}};
    for (auto& c : cases) {
        Screen::SetResolution(c.width, c.height);
        EXPECT_TRUE(WindowHelper::ResetScreen());
        // Nothing has changed since the call before, and the result says so.
        EXPECT_FALSE(WindowHelper::ResetScreen());
        EXPECT_NEAR(WindowHelper::BorderWidth, c.borderWidth, 0.1f) << c.width;
        EXPECT_NEAR(WindowHelper::BorderHeight, c.borderHeight, 0.1f) << c.width;
        EXPECT_EQ(WindowHelper::ViewportWidth, c.viewportWidth) << c.width;
        EXPECT_EQ(WindowHelper::ViewportHeight, c.viewportHeight) << c.width;
    }

    Screen::SetResolution(2000, 1000);
    WindowHelper::InitScreen();
    // The viewport is 1500 by 750 here. A source of 3000 by 1000 is wider in shape, so it fills
    // the height and becomes 2250 wide.
    struct {
        float width, height;
        Vector2 size;
    } sources[] = {{3000, 1000, {2250, 750}}, {1000, 1000, {1500, 1417}}};
    for (auto& s : sources) {
        Vector2 size;
        WindowHelper::GetAspectFullScreenSize(s.width, s.height, size.x, size.y);
        EXPECT_LT(glm::distance(size, s.size), 0.1f) << size.x << " " << size.y;
    }
}

TEST(WindowHelper, FindsPlacesOfTheWorldOnTheScreen) {
    EXPECT_EQ(WindowHelper::WorldToUIPos({1, 2, 3}), Vector2());
    EXPECT_FALSE(WindowHelper::IsInScreen({0, 0, 10}));

    Screen::SetResolution(2000, 1000);
    WindowHelper::ResetScreen();
    auto* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->AddComponent<Camera>()->fieldOfView = 90;    // half of the height is as far as the way
    // At a depth of 10 the view reaches 10 units up, which are 375 on the screen, so a height of 5
    // gives 187.5. The place behind the camera also yields the centre, which is why IsInScreen
    // must be asked as well.
    struct {
        Vector3 place;
        Vector2 onScreen;
        bool isInScreen;
    } cases[] = {{{0, 0, 10}, {0, 0}, true},
                 {{10, 5, 10}, {375, 187.5f}, true},
                 {{0, 0, -10}, {0, 0}, false},
                 {{40, 0, 10}, {1500, 0}, false}};
    for (auto& c : cases) {
        EXPECT_LT(glm::distance(WindowHelper::WorldToUIPos(c.place), c.onScreen), 0.1f) << c.place.x;
        EXPECT_EQ(WindowHelper::IsInScreen(c.place), c.isInScreen) << c.place.x;
    }
}

TEST(WindowHelper, TellsHintsAndErrors) {
    struct Ear : Living {
        std::string heard;
        void OnHint(ValueList args) { heard += args.at(0).text(); }
        void OnError(int64_t id) { heard += std::to_string(id); }
    } ear;
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::eventDispatcher->Register(VxEventType::OnShowMsg, Bind<&Ear::OnHint>(&ear));
    GlobalContext::eventDispatcher->Register(VxEventType::OnErrorCode, Bind<&Ear::OnError>(&ear));
    WindowHelper::ShowHint("hint ");
    WindowHelper::ShowError(38);
    EXPECT_EQ(ear.heard, "hint 38");
}

TEST(VxColor, ReadsHexadecimalNumbers) {
    // Red is in the highest byte and alpha in the lowest: 0x80 is 128, so alpha becomes 128 / 255.
    EXPECT_EQ(ColorHelper::HexColor(0xFF000080), (Color{1, 0, 0, 128 / 255.0f}));
    EXPECT_EQ(ColorHelper::HexColor(0x41E169FF), (Color{65 / 255.0f, 225 / 255.0f, 105 / 255.0f, 1}));
}
