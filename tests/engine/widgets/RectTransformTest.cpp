/*
 * Checks how a rectangle follows from its anchors, pivot, size and position, and how canvases fit
 * their widgets to the screen. Places are kept in two forms, anchoredPosition and the transform's
 * localPosition; setting one must update the other, and a change of the parent's size must reach
 * the children. The canvas tests run a frame before they read, while the others read at once.
 */
#include <gtest/gtest.h>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/RectTransform.h"

using namespace Orvane;

namespace {
RectTransform* MakeRect(const char* name, Transform* parent) {
    return SceneObject::Create(name, parent)->AddComponent<RectTransform>();
}
}

TEST(RectTransform, FollowsItsAnchors) {
    auto* parent = MakeRect("parent", nullptr);
    parent->set_sizeDelta({400, 200});
    struct {
        Vector2 min, max, pivot, size, position;
        // The size is the parent's size times the distance of the anchors, plus the given size:
        // 400 * 1 - 20 = 380. The place counts from the parent's middle: the lower left corner at
        // -200, -100 plus 10, 5 is -190, -95.
        Vector2 wantedSize, wantedPlace;
    } cases[] = {
        {{.5f, .5f}, {.5f, .5f}, {.5f, .5f}, {50, 20}, {10, 5}, {50, 20}, {10, 5}},    // from the middle
        {{0, 0}, {0, 0}, {0, 0}, {50, 20}, {10, 5}, {50, 20}, {-190, -95}},            // from the lower left corner
        {{0, 0}, {1, 1}, {.5f, .5f}, {-20, -10}, {0, 0}, {380, 190}, {0, 0}},          // stretched, with a margin
        {{0, 1}, {1, 1}, {0, 1}, {0, 30}, {0, 0}, {400, 30}, {-200, 100}},             // along the upper edge
    };
    // One child goes through all the cases, so each sets all five values and leaves nothing over
    // from the last.
    auto* child = MakeRect("child", &parent->transform());
    for (auto& c : cases) {
        child->set_anchorMin(c.min);
        child->set_anchorMax(c.max);
        child->set_pivot(c.pivot);
        child->set_sizeDelta(c.size);
        child->set_anchoredPosition(c.position);
        EXPECT_EQ(child->size(), c.wantedSize);
        EXPECT_EQ(Vector2(child->transform().localPosition()), c.wantedPlace);
    }
    // The child is not touched. Its width follows the anchors from 400 to 600, its height of 30
    // does not, and its pivot stays in the corner, now at -300, 150.
    parent->set_sizeDelta({600, 300});    // the last case holds on to the upper edge
    EXPECT_EQ(child->size(), Vector2(600, 30));
    EXPECT_EQ(Vector2(child->transform().localPosition()), Vector2(-300, 150));
}

TEST(RectTransform, TakesItsPlaceFromTheTransformToo) {
    auto* parent = MakeRect("parent", nullptr);
    parent->set_sizeDelta({400, 200});
    auto* child = MakeRect("child", nullptr);
    child->set_anchorMin({0, 0});
    child->set_anchorMax({0, 0});
    child->transform().SetParent(&parent->transform(), false);
    // The parent's middle is 200, 100 away from the lower left corner, where the anchors are.
    child->transform().set_localPosition({});
    EXPECT_EQ(child->anchoredPosition(), Vector2(200, 100));

    // The next place must be worked out afresh: moving by a difference would give infinity minus
    // infinity, which is not a number.
    child->set_anchoredPosition({INFINITY, INFINITY});
    child->set_anchoredPosition({7, 8});    // back from nowhere
    EXPECT_EQ(Vector2(child->transform().localPosition()), Vector2(-193, -92));
}

TEST(Canvas, PlacesItsWidgetsWhenItsParentIsAnother) {
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    RectTransform* panels[] = {MakeRect("narrow", &canvas->transform()), MakeRect("wide", &canvas->transform())};
    panels[0]->set_sizeDelta({100, 100});
    panels[1]->set_sizeDelta({300, 100});
    auto* window = MakeRect("window", &panels[0]->transform());
    window->object().AddComponent<Canvas>()->set_overrideSorting(true);    // gathers its widgets itself
    window->Stretch();
    auto* corner = MakeRect("corner", &window->transform());
    corner->set_anchorMin({1, 1});
    corner->set_anchorMax({1, 1});
    Frame::Run(0.02);
    EXPECT_FLOAT_EQ(corner->transform().localPosition().x, 50);
    // Nothing is set on the corner itself. The window stretches over its new parent, so its half
    // width grows from 50 to 150 and its widget has to move along, though another canvas gathers
    // it.
    window->transform().SetParent(&panels[1]->transform(), false);
    Frame::Run(0.02);
    EXPECT_FLOAT_EQ(corner->transform().localPosition().x, 150);
}

TEST(Canvas, CoversEveryScreenInDesignUnits) {
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    auto* rect = canvas->object().GetComponent<RectTransform>();
    // The scale is the smaller of width / 1334 and height / 750, and the other side gains units:
    // 2668 by 2000 gives 2 rather than 2.67, hence 1334 by 1000.
    struct {
        int width, height;
        Vector2 size;
        float scale;
    } cases[] = {{1334, 750, {1334, 750}, 1},
                 {1500, 750, {1500, 750}, 1},
                 {2668, 2000, {1334, 1000}, 2},
                 {667, 375, {1334, 750}, .5f}};
    for (auto& c : cases) {
        Screen::SetResolution(c.width, c.height);
        Frame::Run(0.02);
        EXPECT_EQ(rect->size(), c.size);
        EXPECT_EQ(canvas->scaleFactor(), c.scale);
        Vector3 corners[4];
        rect->GetWorldCorners(corners);
        // World units are pixels: corner 0 is the lower left of the screen and corner 2 the upper
        // right.
        EXPECT_EQ(corners[0], Vector3(0, 0, 0));
        EXPECT_EQ(Vector2(corners[2]), Vector2(c.width, c.height));
    }
}
