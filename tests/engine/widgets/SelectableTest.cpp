/*
 * Puts widgets through long random series of script calls and checks rules that must hold after
 * any of them. The first test compares a much used panel with a fresh one that was told the same
 * settings, the last watches a group of toggles, and a short one between them follows a slider's
 * value through changing limits. Both random tests use a fixed seed, so a step named in a failure
 * comes up again in the next run.
 */
#include "engine/widgets/Selectable.h"

#include <gtest/gtest.h>

#include <map>
#include <random>
#include <sstream>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Scrollbar.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"

using namespace Orvane;

namespace {
// One widget of each kind, with the parts that a script may give them.
struct Panel {
    Ref<SceneObject> root;

    explicit Panel(SceneObject* copy) : root(copy) {}
    // The root is switched on or off before the widgets are added, so they may be set up while
    // inactive and wake later.
    Panel(Transform& canvas, bool isActive) : root(SceneObject::Create("panel", &canvas)) {
        root->SetActive(isActive);
        root->AddComponent<CanvasGroup>();
        // The first four are bare images that serve as parts of the widgets; the other five get a
        // widget below. Look needs a Graphic on each child, and the Image provides it.
        for (const char* name : {"mark", "fill", "grip", "hint", "toggle", "slider", "bar", "field", "button"})
            SceneObject::Create(name, &root->transform)->AddComponent<Image>();
        SceneObject::Create("text", &root->transform)->AddComponent<Text>();
        At("toggle").AddComponent<Toggle>();
        At("slider").AddComponent<Slider>();
        At("bar").AddComponent<Scrollbar>();
        At("field").AddComponent<InputField>();
        At("button").AddComponent<Button>();
    }
    // The result of Find is used unchecked, so the name must be one the constructor created.
    SceneObject& At(const char* name) const { return root->transform.Find(name)->object(); }
    // Passing true finds widgets in an inactive panel too. Each kind asked for occurs once in a
    // panel, so the first hit is the right one.
    template <class T> T& Get() const { return *root->GetComponentInChildren<T>(true); }
    RectTransform* RectOf(const char* name) const { return At(name).GetOrAddComponent<RectTransform>(); }

    // Writes what can be seen of the panel as text, so that two panels compare as strings and a
    // failure prints both. The anchors show where sliders and scrollbars have put their parts. The
    // stream writes six significant digits, which hides tiny rounding differences.
    std::string Look() const {
        std::ostringstream look;
        for (Transform* child : root->transform.children()) {
            auto& rect = *RectTransform::Of(child);
            auto& graphic = *child->object().GetComponent<Graphic>();
            const Color& color = graphic.canvasRenderer().color();
            look << child->object().name << graphic.enabled() << " " << color.r << " " << color.g << " " << color.a
                 << " " << rect.anchorMin().x << " " << rect.anchorMin().y << " " << rect.anchorMax().x << " "
                 << rect.anchorMax().y << "\n";
        }
        return look.str() + Get<Text>().text();
    }
};

// The index of a setting is its key in told, and n runs from 0 to 3. The slider's values of 1 and
// 2 lie within any limits set here, a minimum of 0 or 1 and a maximum of 2 to 5, so these limits
// do not clamp them.
const std::function<void(const Panel&, unsigned)> SETTINGS[] = {
    [](auto& panel, unsigned) {
        // The type of panel is deduced, so the compiler needs the word template to read the < as
        // the start of an argument list.
        panel.template Get<Toggle>().set_graphic(panel.At("mark").template GetComponent<Image>());
    },
    [](auto& panel, unsigned n) { panel.template Get<Toggle>().set_isOn(n % 2); },
    [](auto& panel, unsigned) { panel.template Get<Slider>().set_fillRect(panel.RectOf("fill")); },
    [](auto& panel, unsigned n) { panel.template Get<Slider>().set_direction(SliderDirection(n)); },
    [](auto& panel, unsigned n) { panel.template Get<Slider>().set_minValue(float(n % 2)); },
    [](auto& panel, unsigned n) { panel.template Get<Slider>().set_maxValue(float(n + 2)); },
    [](auto& panel, unsigned n) { panel.template Get<Slider>().set_value(float(n % 2 + 1)); },
    [](auto& panel, unsigned) { panel.template Get<Scrollbar>().set_handleRect(panel.RectOf("grip")); },
    [](auto& panel, unsigned n) { panel.template Get<Scrollbar>().set_direction(SliderDirection(n)); },
    [](auto& panel, unsigned n) { panel.template Get<Scrollbar>().set_value(float(n) / 4); },
    [](auto& panel, unsigned) { panel.template Get<InputField>().set_textComponent(&panel.template Get<Text>()); },
    [](auto& panel, unsigned) {
        panel.template Get<InputField>().set_placeholder(panel.At("hint").template GetComponent<Image>());
    },
    [](auto& panel, unsigned n) { panel.template Get<InputField>().set_content(InputContent(n)); },
    [](auto& panel, unsigned n) { panel.template Get<InputField>().set_text(std::string(n, '7')); },
    [](auto& panel, unsigned n) { panel.template Get<Button>().set_interactable(n % 2); },
    [](auto& panel, unsigned n) {
        panel.template Get<Button>().set_normalColor({1, float(n), 1, 1});
    },
    [](auto& panel, unsigned n) {
        // Red is 0 here and 1 in the normal colour, so the two differ even with the same green.
        panel.template Get<Button>().set_disabledColor({0, float(n), 1, 1});
    },
    [](auto& panel, unsigned n) { panel.template Get<CanvasGroup>().set_interactable(n % 2); },
    [](auto& panel, unsigned n) { panel.template Get<CanvasGroup>().set_ignoreParentGroups(n % 2); },
    [](auto& panel, unsigned n) { panel.template Get<CanvasGroup>().set_enabled(n % 2); },
};
}

TEST(Selectable, AUsedWidgetLooksLikeANewOneThatWasToldTheSame) {
    Transform& canvas = SceneObject::Create("canvas")->AddComponent<Canvas>()->transform();
    auto* around = canvas.object().AddComponent<CanvasGroup>();
    // A second home for the panel, below a group that is not interactable.
    Transform& disabled = SceneObject::Create("disabled", &canvas)->transform;
    disabled.object().AddComponent<CanvasGroup>()->set_interactable(false);
    Transform* parent = &canvas;
    std::mt19937 random(1);
    auto pick = [&](size_t count) { return unsigned(random() % count); };
    Panel used(canvas, true);
    std::map<size_t, unsigned> told;
    for (int step = 0; step < 1500; ++step) {
        // The five numbers past the settings are the other steps: one for the outer group, one for
        // cloning, one for moving, and two for SetActive, which thus comes up twice as often.
        size_t setting = pick(std::size(SETTINGS) + 5);
        // Remembers just the latest value of a setting, which is all that a fresh panel will be
        // told.
        if (setting < std::size(SETTINGS)) SETTINGS[setting](used, told[setting] = pick(4));
        else if (setting == std::size(SETTINGS)) around->set_interactable(pick(2));
        else if (setting == std::size(SETTINGS) + 1) {
            // The copy replaces the original, which is gone at once. References between widgets
            // and their parts must therefore lead to the copy's own parts.
            SceneObject* copy = Clone(*used.root, parent);
            DestroyNow(used.root);
            used.root = copy;
        } else if (setting == std::size(SETTINGS) + 2) {
            parent = pick(2) ? &canvas : &disabled;
            used.root->transform.SetParent(parent);
            Frame::Run(0.02);
        } else used.root->SetActive(pick(2));
        // An inactive panel is not compared, but what it is told meanwhile counts at the next step
        // that finds it active.
        if (!used.root->activeSelf()) continue;

        Panel fresh(*parent, pick(2));
        // The map goes by index, not by the order in which the used panel heard the settings. The
        // look may therefore depend on the latest values, but not on their order or on earlier
        // ones.
        for (auto& [index, value] : told) SETTINGS[index](fresh, value);
        fresh.root->SetActive(true);
        ASSERT_EQ(used.Look(), fresh.Look()) << "step " << step << ", setting " << setting;
        DestroyNow(fresh.root);
    }
}

TEST(Selectable, ASliderKeepsItsValueWithinItsLimits) {
    auto* slider = SceneObject::Create("slider")->AddComponent<Slider>();
    std::vector<float> told;
    slider->onValueChanged.Add([&](float value) { told.push_back(value); });
    slider->set_maxValue(100);
    slider->set_value(80.5f);
    slider->set_maxValue(60.25f);
    slider->set_wholeNumbers(true);
    slider->set_minValue(70);
    // The new maximum cuts 80.5 to 60.25 and whole numbers make it 60. The minimum of 70 then lies
    // above the maximum and wins. Raising the maximum to 100 at the start changes no value and is
    // not reported.
    EXPECT_EQ(told, (std::vector<float>{80.5f, 60.25f, 60, 70}));
}

TEST(Selectable, OfAGroupOfTogglesOneIsOnWhateverScriptsDo) {
    // The group and its toggles may lie anywhere.
    Transform* canvases[] = {&SceneObject::Create("canvas")->AddComponent<Canvas>()->transform(),
                             &SceneObject::Create("other")->AddComponent<Canvas>()->transform()};
    auto* group = SceneObject::Create("group")->AddComponent<ToggleGroup>();
    std::mt19937 random(1);
    auto pick = [&](size_t count) { return unsigned(random() % count); };
    // Gathers the toggles of both canvases, hidden ones included. It is called again after the
    // step, which may have added or removed some.
    auto all = [&] {
        auto toggles = canvases[0]->object().GetComponentsInChildren<Toggle>(true);
        auto others = canvases[1]->object().GetComponentsInChildren<Toggle>(true);
        toggles.insert(toggles.end(), others.begin(), others.end());
        return toggles;
    };
    Ref<Toggle> chosen;
    for (int step = 0; step < 2000; ++step) {
        auto toggles = all();
        // Tops up by one toggle per step while there are fewer than four. It may already be on
        // when it joins, before it has a place in a canvas, and must not displace the chosen one.
        if (toggles.size() < 4) {
            toggles.push_back(SceneObject::Create("toggle")->AddComponent<Toggle>());
            toggles.back()->set_isOn(pick(2));
            toggles.back()->set_group(group);
            toggles.back()->transform().SetParent(canvases[pick(2)]);
        }
        Ref<Toggle> toggle = toggles[pick(toggles.size())];
        switch (pick(5)) {
            case 0: toggle->object().SetActive(!toggle->object().activeSelf()); break;
            // A toggle that is on may be copied, and the copy must not stay on beside it.
            case 1: Clone(toggle->object(), canvases[pick(2)]); break;
            case 2: Destroy(&toggle->object()); break;
            case 3: Frame::Run(0.02); break;
            default:
                chosen = toggle;    // it may be hidden
                toggle->set_isOn(true);
        }
        // Whatever happened since, the toggle chosen last is still on, even if hidden. An empty
        // Ref has nothing to check.
        ASSERT_TRUE(!chosen || chosen->isOn()) << step;
        int on = 0;
        for (Toggle* each : all()) on += each->isOn();
        // None may be on as well, for instance before the first choice.
        ASSERT_LE(on, 1) << step;
    }
}
