// The HUD in each frame: 100 titles of 40 quads and 100 numbers, all moving; emotes; and reading the markup of texts.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include <cstring>

#include "base/Clock.h"
#include "data/BaseCoreData.h"
#include "data/DamageData.h"
#include "data/EntityData.h"
#include "data/VectorData.h"
#include "engine/drawing/Camera.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTextParse.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudAnimAttibute.h"
#include "hud/HudSetting.h"
#include "hud/UIFont.h"
#include "hud/UISpriteGifManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
// CopyVertices reckons with QUADS; the real number for a title is what UpdateLogic reports as
// "quads".
constexpr int COUNT = 100, QUADS = 40;

// Makes every sprite that is asked for.
struct AnySprite : AssetBundleResLoader {
    Asset<Texture2D> sheet = Make<Texture2D>(64, 64);
    using AssetBundleResLoader::LoadSubSpriteAsync;
    // The strings are taken by value, so the coroutine owns them even if it outlives the call. The
    // sprite comes back through the task; the delegate isn't called.
    Task<Asset<Sprite>> LoadSubSpriteAsync(std::string, std::string name, Delegate<void(Asset<Sprite>)>) override {
        auto sprite = Make<Sprite>(sheet, Rect{0, 0, 20, 30});
        sprite->name = name;
        co_return sprite;
    }
};

Camera* AddCamera(const char* tag) {
    auto* object = SceneObject::Create("camera");
    object->tag = tag;
    object->transform.set_position({0, 0, -10});
    return object->AddComponent<Camera>();
}

// Sets up the scene once for all benchmarks here. The order matters: the loader is in place before
// the scene starts, shaders, font and styles before the first title, and an entity's data before
// the title with its id.
struct Stage {
    Stage() {
        ResourceHelper::resLoader = std::make_unique<AnySprite>();
        StartScene();
        AddCamera("MainCamera");
        Camera* ui = AddCamera("");
        ui->orthographic = true;
        GlobalContext::mUiCamera = ui;
        auto& setting = *HudSetting::Instance();
        for (const char* name : {"Orvane/Unlit/HUDSprite", "Orvane/Unlit/HUDFont"})
            shaders.push_back(Make<Shader>(std::string("shader ") + name +
                                           "\ntexture _MainTex white\npass\nvertex\nend\nfragment\nend\n"));
        for (auto& shader : shaders) setting.RegShader(shader);
        font = SceneObject::Create("font")->AddComponent<UIFont>();
        font->set_dynamicFont(Font::Default());
        setting.HudFonts = {font};
        setting.TitleSets.resize(1);
        setting.TitleSets[0].Style = HudTitleAttribute::Outline;
        HudAnimAttibute style;
        style.AlphaCurve = style.ScaleCurve = 1;
        // Rises by 100,000 over a span of 2, so even a frame of 0.0005 moves a number visibly:
        // about 25 on a straight line.
        style.MoveCurve = {{0, 0}, {2, 1e5f}};
        // Two equal styles, since the settings below use index 1.
        setting.NumberAttibute.resize(2, style);
        HUDNumberRender::Instance()->InitNumberSetting(1, nullptr);
        HUDNumberRender::Instance()->RegSpriteSetting(1, "", "hit", 1, "", 0);

        for (int64_t id = 1; id <= COUNT; ++id) {
            auto core = Make<MonsterCoreData>();
            core->etype = EntityType::MONSTER;
            core->set_id(id);
            // Plain pointers to data that the scene's DataMgr has created; the stage doesn't own
            // them.
            entities.push_back(GlobalContext::sceneManager->mDataMgr->CreateEntityData(core)->GetPosData());
            titles.push_back(HUDTitleRender::Instance()->RegisterTitle(id, 2, false, nullptr));
            titles.back()->PushTitleCore("Duskboar", 0, font, 18, nullptr, nullptr, 0, 0, 0);
        }
    }
    // Clears first, so there are always 100 numbers and not 100 more with each call.
    void AddNumbers() {
        HUDNumberRender::Instance()->Clear();
        for (int i = 0; i < COUNT; ++i)
            HUDNumberRender::Instance()->AddHudNumber({i, 0, 0}, DamageType::HURT, 1234, false, false, true);
    }
    void Move() {    // moves the titles; isn't measured
        Frame::Run(0.0005);
        // Runs from 0.01 to 9.99 and returns to 0 at every 1,000th frame, so each title has a new
        // place in each frame.
        float place = float(++frame % 1000) * 0.01f;
        for (PosData* entity : entities) entity->SetPos({place, 0, place});
        // 2,000 frames of 0.0005 s are one second, half the span of MoveCurve, so the numbers are
        // replaced while they still move.
        if (frame % 2000 == 0) AddNumbers();
    }
    int64_t frame = 0;
    UIFont* font;
    std::vector<Asset<Shader>> shaders;
    std::vector<PosData*> entities;
    std::vector<HUDTitleInfo*> titles;
};
Stage& TheStage() {
    // Never deleted, so the titles and pointers stay valid until the program ends.
    static Stage& stage = *new Stage;
    return stage;
}

void UpdateLogic(benchmark::State& state) {
    Stage& stage = TheStage();
    stage.AddNumbers();
    int64_t counted = 0;
    // Does one frame and returns only the time of the two UpdateLogic calls. Move() comes before
    // both the clock and the count are read, so neither includes it.
    auto step = [&] {
        stage.Move();
        int64_t before = allocations;
        double begin = Clock::Stopwatch();
        HUDTitleRender::Instance()->UpdateLogic();
        HUDNumberRender::Instance()->UpdateLogic();
        double took = Clock::Stopwatch() - begin;
        counted += allocations - before;
        return took;
    };
    for (int i = 0; i < 5; ++i) step();
    // The five steps before let buffers grow; what they allocated is dropped here.
    counted = 0;
    for (auto _ : state) state.SetIterationTime(step());
    // Shows whether the title really has the QUADS that CopyVertices assumes.
    state.counters["quads"] = double(stage.titles[0]->m_aSprite.size);
    state.counters["allocations"] = double(counted);
}
void CopyVertices(benchmark::State& state) {    // copies as many bytes
    struct Vertex {
        Vector3 position;
        Vector2 uv, offset;
        Color32 color;
    };
    // Four vertices for each quad, with 5 quads added to each title's 40 for the numbers: 100 * 45
    // * 4 = 18,000.
    std::vector<Vertex> from(COUNT * (QUADS + 5) * 4), to(from.size());
    for (auto _ : state) {
        memcpy(static_cast<void*>(to.data()), from.data(), from.size() * sizeof(Vertex));
        benchmark::ClobberMemory();
    }
}

// The inverted rate gives seconds per emote, as each iteration handles COUNT of them.
void PerEmote(benchmark::State& state) {
    state.counters["per emote"] = benchmark::Counter(double(state.iterations()) * COUNT,
                                                     benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
void StepEmotes(benchmark::State& state) {
    Stage& stage = TheStage();
    // Three steps that show two sprites in turn; CountUp goes through three values to match.
    UISpriteGifConfig config{{{"emotes.png", 1, 0, 0, {{"smile_0", ""}, {"smile_1", ""}, {"smile_0", ""}}}}};
    UISpriteGifManager::Instance()->SetSpriteCfgConfig(&config);
    HUDTitleInfo& title = *stage.titles[0];
    // Removes the name, so the title holds only emotes. The title is shared: after this,
    // UpdateLogic would no longer find its usual text in it.
    title.ClearAll();
    std::string text;
    for (int i = 0; i < COUNT; ++i) text += "[6#1]";
    title.PushTitleCore(text, 0, stage.font, 18, nullptr, nullptr, 0, 0, 0);
    // Steps through all three pictures before the count, so loading them for the first time isn't
    // included.
    for (int i = 0; i < 5; ++i) title.UpdateGif(0);
    int64_t before = allocations;
    for (auto _ : state) title.UpdateGif(0);
    state.counters["allocations"] = double(allocations - before);
    PerEmote(state);
}
void CountUp(benchmark::State& state) {
    std::vector<int32_t> steps(COUNT);
    for (auto _ : state) {
        // Goes 0, 1, 2 and back to 0: the least work that a step of an emote needs.
        for (auto& step : steps) step = (step + 1) % 3;
        benchmark::DoNotOptimize(steps.data());
        benchmark::ClobberMemory();
    }
    PerEmote(state);
}

// Twenty sentences with a coloured name and one bracketed tag each, so the parser meets both
// markup and plain letters. The string is made once and never deleted.
const std::string& Text() {
    static const std::string& text = *new std::string([] {
        std::string text;
        for (int i = 0; i < 20; ++i) text += "[ff8040]Duskboar[-] struck [4#12;20;24] the old oak and ran away, ";
        return text;
    }());
    return text;
}
void ParseText(benchmark::State& state) {
    auto& parse = *HUDTextParse::Instance();
    // The first parse lets the parser's buffers grow before allocations are counted.
    parse.ParseText(Text());
    int64_t before = allocations;
    for (auto _ : state) parse.ParseText(Text());
    state.counters["allocations"] = double(allocations - before);
    state.SetBytesProcessed(state.iterations() * int64_t(Text().size()));
}
// Widens each byte to a 32-bit character with no look at the markup. It reports the same number of
// bytes as ParseText, so the two speeds can be compared.
void CopyCharacters(benchmark::State& state) {
    std::vector<char32_t> characters(Text().size());
    for (auto _ : state) {
        for (size_t i = 0; i < characters.size(); ++i) characters[i] = char32_t(Text()[i]);
        benchmark::ClobberMemory();
    }
    state.SetBytesProcessed(state.iterations() * int64_t(Text().size()));
}
}
// Without UseManualTime the times given to SetIterationTime would be ignored and Move() would be
// measured as well.
BENCHMARK(UpdateLogic)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(CopyVertices)->Unit(benchmark::kMillisecond);
// Registered after UpdateLogic, which needs the first title as the stage made it.
BENCHMARK(StepEmotes);
BENCHMARK(CountUp);
BENCHMARK(ParseText);
BENCHMARK(CopyCharacters);
