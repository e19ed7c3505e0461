#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <random>

#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Mask.h"
#include "engine/widgets/Outline.h"
#include "engine/widgets/RawImage.h"
#include "engine/widgets/RectMask2D.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Text.h"

using namespace Orvane;

namespace {
template <class T> T* Put(Transform& parent, Vector2 at, Vector2 size) {
    T* widget = SceneObject::Create("widget", &parent)->AddComponent<T>();
    widget->rectTransform().set_sizeDelta(size);
    widget->rectTransform().set_anchoredPosition(at);
    return widget;
}

struct Shot {
    Picture picture;
    Shot() {
        Frame::Run(0.02);
        picture = Graphics::Capture();
    }
    Color32 At(int x, int y) const {    // from the middle, y upwards
        size_t place = (size_t(picture.height / 2 - 1 - y) * size_t(picture.width) + size_t(picture.width / 2 + x)) * 4;
        return {picture.pixels[place], picture.pixels[place + 1], picture.pixels[place + 2]};
    }
    int Count(int x, int y, int width, int height, auto isIt) const {
        int count = 0;
        for (int j = y; j < y + height; ++j)
            for (int i = x; i < x + width; ++i) count += isIt(At(i, j));
        return count;
    }
};
const Color32 RED(255, 0, 0), GREEN(0, 255, 0), BLUE(0, 0, 255), BLACK(0, 0, 0);

class CanvasDrawing : public testing::Test {
protected:
    CanvasDrawing() {
        Graphics::Start(Output::Headless);
        Screen::SetResolution(400, 300);
        auto* camera = SceneObject::Create("camera")->AddComponent<Camera>();
        camera->backgroundColor = {0, 0, 0, 1};
        canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
        canvas->designSize = {400, 300};
        canvas->worldCamera = camera;
    }
    Canvas* canvas;
};
}

TEST_F(CanvasDrawing, DrawsWidgetsOverOneAnother) {
    Put<Image>(canvas->transform(), {0, 0}, {100, 100})->set_color(RED);
    auto* text = Put<Text>(canvas->transform(), {30, 0}, {10, 10});    // another texture between two alike
    text->set_text("x");
    auto* upper = Put<Image>(canvas->transform(), {30, 0}, {50, 50});
    upper->set_color(BLUE);
    auto* far = Put<Image>(canvas->transform(), {INFINITY, 0}, {50, 50});
    for (auto mode : {RenderMode::Overlay, RenderMode::Camera}) {
        canvas->renderMode = mode;
        Shot shot;
        EXPECT_EQ(shot.At(-49, -49), RED);
        EXPECT_EQ(shot.At(-51, 0), BLACK);
        EXPECT_EQ(shot.At(30, 0), BLUE);
        EXPECT_EQ(shot.At(54, 24), BLUE);
        EXPECT_EQ(shot.At(56, 0), BLACK);
    }
    upper->transform().SetSiblingIndex(0);
    far->rectTransform().set_anchoredPosition({-150, 0});
    Shot shot;
    EXPECT_EQ(shot.At(10, 10), RED);
    EXPECT_EQ(shot.At(52, 10), BLUE);
    EXPECT_EQ(shot.At(-150, 0), Color32());
}

TEST_F(CanvasDrawing, DrawsTextWithItsTags) {
    auto* text = Put<Text>(canvas->transform(), {0, 0}, {300, 60});
    text->set_fontSize(40);
    text->set_alignment(TextAnchor::MiddleCenter);
    text->set_text("<color=red>HH</color><color=#0000ff>HH</color>");
    Shot shot;
    auto isRed = [](Color32 c) { return c.r > 200 && c.b < 50; };
    auto isBlue = [](Color32 c) { return c.b > 200 && c.r < 50; };
    EXPECT_GT(shot.Count(-150, -30, 150, 60, isRed), 200);
    EXPECT_EQ(shot.Count(0, -30, 150, 60, isRed), 0);
    EXPECT_GT(shot.Count(0, -30, 150, 60, isBlue), 200);
    int thin = shot.Count(0, -30, 150, 60, isBlue);
    text->set_fontStyle(FontStyle::Bold);
    EXPECT_GT(Shot().Count(0, -30, 150, 60, isBlue), thin * 5 / 4);
}

TEST_F(CanvasDrawing, ShowsItsTextsAlsoWithoutARectangleOfItsOwn) {
    auto* text = Put<Text>(canvas->transform(), {0, 0}, {300, 60});
    text->set_text("HHHH");
    Frame::Run(0.02);
    Destroy(RectTransform::Of(&canvas->transform()));
    Frame::Run(0.02);
    text->set_text("HH");
    EXPECT_GT(Shot().Count(-200, -150, 400, 300, [](Color32 c) { return c.r > 100; }), 0);
}

TEST_F(CanvasDrawing, StretchesOnlyTheMiddleOfASlicedSprite) {
    auto texture = Make<Texture2D>(9, 9);    // a red frame, three wide, around a green middle
    for (int y = 0; y < 9; ++y)
        for (int x = 0; x < 9; ++x) texture->SetPixel(x, y, x / 3 == 1 && y / 3 == 1 ? GREEN : RED);
    texture->filter = Filter::Point;
    texture->Apply();
    auto* image = Put<Image>(canvas->transform(), {0, 0}, {60, 60});
    image->set_sprite(Make<Sprite>(texture, Rect{0, 0, 9, 9}, Vector2(0.5f), 100.0f, Vector4(3)));
    image->set_type(ImageType::Sliced);
    Shot shot;
    EXPECT_EQ(shot.At(-29, 0), RED);
    EXPECT_EQ(shot.At(-26, 0), GREEN);
    EXPECT_EQ(shot.At(26, 26), GREEN);
    EXPECT_EQ(shot.At(28, 28), RED);

    struct {
        FillMethod method;
        float amount;
        bool isReversed;
        Vector2 inside, outside;
    } cases[] = {
        {FillMethod::Horizontal, .5f, false, {-10, 0}, {10, 0}}, {FillMethod::Horizontal, .5f, true, {10, 0}, {-10, 0}},
        {FillMethod::Vertical, .25f, false, {0, -20}, {0, 0}},   {FillMethod::Radial, .3f, false, {20, 5}, {-5, 20}},
        {FillMethod::Radial, .9f, false, {-20, 5}, {-2, 25}},    {FillMethod::Radial, .1f, true, {-2, 25}, {20, 5}}};
    image->set_type(ImageType::Filled);
    for (auto& c : cases) {
        image->set_fillMethod(c.method);
        image->set_fillAmount(c.amount);
        image->set_fillReversed(c.isReversed);
        Shot filled;
        EXPECT_NE(filled.At(int(c.inside.x), int(c.inside.y)), BLACK) << int(c.method) << " " << c.amount;
        EXPECT_EQ(filled.At(int(c.outside.x), int(c.outside.y)), BLACK) << int(c.method) << " " << c.amount;
    }
    image->SetNativeSize();
    EXPECT_EQ(image->rectTransform().size(), Vector2(9, 9));
}

TEST_F(CanvasDrawing, ShowsAWindowThatSlidesInFromBesideTheScreen) {
    canvas->renderMode = RenderMode::Camera;
    auto* window = Put<Image>(canvas->transform(), {1000, 0}, {100, 100});
    window->set_color(RED);
    EXPECT_EQ(Shot().At(0, 0), BLACK);
    window->rectTransform().set_anchoredPosition({0, 0});
    EXPECT_EQ(Shot().At(0, 0), RED);
}

TEST_F(CanvasDrawing, OfTwoCanvasesTheOneOpenedLastLiesAbove) {
    auto* system = SceneObject::Create("events")->AddComponent<EventSystem>();
    auto* other = Clone(canvas->object())->GetComponent<Canvas>();
    Put<Image>(canvas->transform(), {0, 0}, {100, 100})->set_color(RED);
    Put<Image>(other->transform(), {0, 0}, {100, 100})->set_color(GREEN);
    Put<Image>(other->transform(), {180, 0}, {20, 20});    // its middle isn't that of the screen
    auto expect = [&](Canvas* upper, Color32 color) {
        EXPECT_EQ(Shot().At(0, 0), color) << int(upper->renderMode);
        EXPECT_EQ(system->RaycastAll({200, 150})[0].object->transform.parent(), &upper->transform());
    };
    for (auto mode : {RenderMode::Overlay, RenderMode::Camera})
        for (auto [opened, color] : {std::pair(canvas, RED), std::pair(other, GREEN)}) {
            canvas->renderMode = other->renderMode = mode;
            opened->object().SetActive(false);
            opened->object().SetActive(true);
            expect(opened, color);
        }
    canvas->planeDistance = 50;    // nearer
    expect(canvas, RED);
}

TEST_F(CanvasDrawing, ACanvasLiesBelowThoseWithinIt) {
    auto* system = SceneObject::Create("events")->AddComponent<EventSystem>();
    Put<Image>(canvas->transform(), {0, 0}, {100, 100})->set_color(RED);
    auto* within = SceneObject::Create("within", &canvas->transform())->AddComponent<Canvas>();
    within->set_overrideSorting(true);
    Put<Image>(within->transform(), {0, 0}, {100, 100})->set_color(GREEN);
    for (auto mode : {RenderMode::Overlay, RenderMode::Camera}) {
        canvas->renderMode = mode;
        canvas->set_enabled(false);
        canvas->set_enabled(true);
        EXPECT_EQ(Shot().At(0, 0), GREEN) << int(mode);
        EXPECT_EQ(system->RaycastAll({200, 150})[0].object->transform.parent(), &within->transform());
    }
}

TEST_F(CanvasDrawing, OneTextOrPictureOfAnObjectIsShown) {
    auto* picture = Put<Image>(canvas->transform(), {0, 0}, {100, 100});
    picture->set_color(RED);
    Frame::Run(0.02);
    testing::internal::CaptureStderr();
    Destroy(picture);    // at the end of the frame
    auto* next = picture->object().AddComponent<RawImage>();
    next->set_color(GREEN);
    EXPECT_EQ(Shot().At(0, 0), GREEN);
    EXPECT_EQ(Shot().At(0, 0), GREEN);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    testing::internal::CaptureStderr();
    auto* mistake = next->object().AddComponent<Text>();
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("only one is shown: widget"));
    EXPECT_NE(Shot().At(0, 0), GREEN);
    Destroy(mistake);
    Frame::Run(0.02);
    EXPECT_EQ(Shot().At(0, 0), GREEN);
}

TEST_F(CanvasDrawing, MasksCutWhatLiesBelowThem) {
    auto* system = SceneObject::Create("events")->AddComponent<EventSystem>();
    for (int kind = 0; kind < 4; ++kind)
        for (auto mode : {RenderMode::Overlay, RenderMode::Camera}) {
            SCOPED_TRACE(std::to_string(kind) + std::to_string(int(mode)));
            bool isShape = kind % 2, isAlone = kind / 2;
            canvas->renderMode = mode;
            auto mask = [&](Image* image) {
                isShape ? void(image->object().AddComponent<Mask>()) : void(image->object().AddComponent<RectMask2D>());
            };
            auto* view = Put<Image>(canvas->transform(), {-50, 0}, {100, 100});
            view->set_color(GREEN);
            mask(view);
            if (isAlone) view->object().AddComponent<Canvas>()->set_overrideSorting(true);
            auto* inner = Put<Image>(view->transform(), {50, 0}, {100, 100});    // its right half sticks out
            inner->set_color(RED);
            auto* corner = Put<Image>(view->transform(), {50, 25}, {50, 50});
            mask(corner);
            auto* blue = Put<Image>(corner->transform(), {0, 0}, {300, 300});
            blue->set_color(BLUE);
            auto* last = Put<Image>(view->transform(), {50, -40}, {20, 20});
            last->set_color(BLUE);
            auto* free = Put<Image>(canvas->transform(), {20, 0}, {10, 10});
            free->set_color(BLUE);

            Shot shot;
            EXPECT_EQ(shot.At(-80, 0), GREEN);
            EXPECT_EQ(shot.At(-40, -10), RED);
            EXPECT_EQ(shot.At(2, -10), BLACK);
            EXPECT_EQ(shot.At(-10, 25), BLUE);    // within both masks
            EXPECT_EQ(shot.At(-30, 25), RED);     // outside of the inner one
            EXPECT_EQ(shot.At(10, 25), BLACK);
            EXPECT_EQ(shot.At(-5, -40), BLUE);
            EXPECT_EQ(shot.At(5, -40), BLACK);
            EXPECT_EQ(shot.At(20, 0), BLUE);

            auto at = [&](float x, float y) {
                auto hits = system->RaycastAll({200 + x, 150 + y});
                return hits.empty() ? nullptr : hits[0].object.get();
            };
            EXPECT_EQ(at(-40, -10), &inner->object());
            EXPECT_EQ(at(10, -10), nullptr);
            EXPECT_EQ(at(-10, 25), &blue->object());
            EXPECT_EQ(at(-30, 25), &inner->object());
            if (isShape) {
                view->object().GetComponent<Mask>()->set_showMaskGraphic(false);
                EXPECT_EQ(Shot().At(-80, 0), BLACK);
                EXPECT_EQ(Shot().At(-40, -10), RED);
            }
            DestroyNow(&view->object());
            DestroyNow(&free->object());
        }
}

TEST_F(CanvasDrawing, OutlinesLieBelowTheirGraphic) {
    auto* image = Put<Image>(canvas->transform(), {0, 0}, {40, 40});
    image->set_color(RED);
    auto* outline = image->object().AddComponent<Outline>();
    outline->set_effectColor(BLUE);
    outline->set_effectDistance({5, -3});
    Shot shot;
    EXPECT_EQ(shot.At(-19, -19), RED);
    EXPECT_EQ(shot.At(22, 21), BLUE);
    EXPECT_EQ(shot.At(-23, -22), BLUE);
    EXPECT_EQ(shot.At(22, 24), BLACK);
    outline->set_enabled(false);
    EXPECT_EQ(Shot().At(22, 21), BLACK);
}

TEST_F(CanvasDrawing, AChangedWidgetLooksAsIfAllWereBuiltAnew) {
    canvas->renderMode = RenderMode::Camera;
    auto* lower = Put<Image>(canvas->transform(), {-20, 0}, {60, 60});
    auto* text = Put<Text>(canvas->transform(), {0, 0}, {100, 40});    // another texture between the two
    auto* upper = Put<Image>(canvas->transform(), {40, 0}, {30, 60});
    upper->set_color(BLUE);
    text->set_text("between");
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"colour", [&] { lower->set_color(RED); }},
        {"smaller",
         [&] {
             lower->rectTransform().set_sizeDelta({20, 20});
         }},
        {"above the text",
         [&] {
             upper->rectTransform().set_anchoredPosition({10, 0});
         }},
        {"further below the text",
         [&] {
             lower->rectTransform().set_anchoredPosition({-5, 10});
         }},
        {"other letters", [&] { text->set_text("BETWEEN"); }},
        {"fewer letters", [&] { text->set_text("be"); }},
        {"another texture", [&] { lower->set_sprite(Make<Sprite>(Texture2D::Black())); }},
        {"faded", [&] { upper->canvasRenderer().set_alpha(0.5f); }},
        {"a screen whose middle lies within a pixel", [] { Screen::SetResolution(401, 300); }}};
    Shot before;
    for (auto& [what, change] : changes) {
        change();
        Shot changed;
        EXPECT_NE(changed.picture.pixels, before.picture.pixels) << what;
        Put<Image>(canvas->transform(), {INFINITY, 0}, {1, 1});    // one more widget: all are built
        EXPECT_EQ(changed.picture.pixels, Shot().picture.pixels) << what;
        before = changed;
    }
}

TEST_F(CanvasDrawing, ManyChangesLookAsIfAllWereBuiltAnew) {
    Screen::SetResolution(80, 60);
    canvas->renderMode = RenderMode::Camera;
    canvas->designSize = {80, 60};
    std::mt19937 random(1);
    auto pick = [&](unsigned count) { return random() % count; };
    auto sprite = Make<Sprite>(Texture2D::Black());
    auto toggle = [](SceneObject& at, auto* component) {
        component = at.GetOrAddComponent<std::remove_pointer_t<decltype(component)>>();
        component->set_enabled(!component->enabled());
    };
    std::vector<Ref<SceneObject>> widgets;
    for (int step = 0; step < 400; ++step) {
        std::erase_if(widgets, [](auto& widget) { return !widget; });
        if (widgets.size() < 8) {
            Transform& parent =
                widgets.empty() || pick(2) ? canvas->transform() : widgets[pick(widgets.size())]->transform;
            auto* image = Put<Image>(parent, {pick(60) - 30.0f, pick(40) - 20.0f}, {30, 20});
            image->set_color(Color32(pick(256), pick(256), pick(256)));
            widgets.push_back(&image->object());
        }
        SceneObject& at = *widgets[pick(widgets.size())];
        auto& rect = *at.GetComponent<RectTransform>();
        auto* graphic = at.GetComponent<Graphic>();
        auto* text = at.GetComponent<Text>();
        unsigned change = pick(16);
        switch (change) {
            case 0: graphic->set_color(Color32(pick(256), pick(256), pick(256))); break;
            case 1: rect.set_sizeDelta({10 + pick(30), 10 + pick(20)}); break;
            case 2: rect.set_anchoredPosition({pick(60) - 30.0f, pick(40) - 20.0f}); break;
            case 3: at.transform.SetSiblingIndex(pick(4)); break;
            case 4: at.SetActive(!at.activeSelf()); break;
            case 5: widgets.push_back(Clone(at, at.transform.parent())); break;
            case 6: Destroy(&at); break;
            case 7:
                Destroy(graphic);
                if (text) at.AddComponent<Image>()->set_color(Color32(pick(256), 255, 0));
                else at.AddComponent<Text>()->set_text("new");
                break;
            case 8:
                if (text) text->set_text(std::string(pick(4), char('A' + pick(26))));
                break;
            case 9:
                if (text) text->set_fontSize(int(8 + pick(60)));
                break;
            case 10: toggle(at, at.GetComponent<Outline>()); break;
            case 11: toggle(at, at.GetComponent<RectMask2D>()); break;
            case 12: toggle(at, at.GetComponent<Mask>()); break;
            case 13: at.GetOrAddComponent<CanvasGroup>()->alpha = float(pick(3)) / 2; break;
            case 14: Screen::SetResolution(79 + int(pick(3)), 60); break;
            default:
                if (auto* image = at.GetComponent<Image>()) image->set_sprite(pick(2) ? sprite : nullptr);
        }
        if (pick(2)) continue;
        Shot changed;
        for (Graphic* each : canvas->object().GetComponentsInChildren<Graphic>()) each->SetVerticesDirty();
        auto* more = Put<Image>(canvas->transform(), {INFINITY, 0}, {1, 1});    // one more widget: all are built
        ASSERT_EQ(changed.picture.pixels, Shot().picture.pixels) << step << " " << change;
        DestroyNow(&more->object());
    }
}
