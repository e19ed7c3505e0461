// Placing sprites in the HUD's atlases and icons in dynamic ones, and updating HudMgr's meshes. "pages" are textures of
// 1,024 x 1,024.
#include <benchmark/benchmark.h>

#include <random>

#include "context/GlobalContext.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "hud/CAtlasMng.h"
#include "hud/HudMgr.h"
#include "hud/HudSetting.h"
#include "resources/DynamicAtlas.h"
#include "scene/SceneManager.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
// SIDE is the width and height of a page. All placing benchmarks use the same ICONS sizes, so
// their page counts can be compared.
constexpr int ICONS = 1000, SIDE = 1024;

// The generator has a fixed seed and the list is made once, so every benchmark places the same
// icons in the same order.
const std::vector<std::pair<int, int>>& Sizes() {
    static const auto sizes = [] {
        std::mt19937 random(1);
        std::vector<std::pair<int, int>> all;
        // The remainder is 0 to 72, so each side is 24 to 96 and any icon fits on an empty page.
        for (int i = 0; i < ICONS; ++i) all.emplace_back(24 + int(random() % 73), 24 + int(random() % 73));
        return all;
    }();
    return sizes;
}

// Divides by the icons and the library then divides by the iterations: 2,000 allocations in 2
// iterations are 1 per icon. "pages" is reported as given.
void Tell(benchmark::State& state, int64_t before, double pages) {
    state.SetItemsProcessed(state.iterations() * ICONS);
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before) / ICONS, benchmark::Counter::kAvgIterations);
    state.counters["pages"] = pages;
}

// Plain: icons from left to right, in rows as high as their highest icon.
void IconsInRows(benchmark::State& state) {
    int pages = 0;
    for (auto _ : state) {
        int x = 0, y = 0, height = 0;
        pages = 1;
        for (auto [w, h] : Sizes()) {
            // Starts a new row below the highest icon of the old one. At x = 1,000 an icon 30 wide
            // would end at 1,030, so it moves to x = 0.
            if (x + w > SIDE) x = 0, y += height, height = 0;
            // Must follow the test of the row, since only then is y final. A new page starts again
            // at its corner.
            if (y + h > SIDE) x = y = height = 0, ++pages;
            benchmark::DoNotOptimize(x);
            x += w;
            height = std::max(height, h);
        }
    }
    // Passing the present count as "before" makes the difference zero; this loop places icons by
    // arithmetic alone.
    Tell(state, allocations, pages);
}

// Tries the atlases from the oldest to the newest and adds one only when none has room. Each
// iteration starts with no atlas, so making and freeing them is part of the time.
void InsertArea(benchmark::State& state) {
    size_t pages = 0;
    const int64_t before = allocations;
    for (auto _ : state) {
        std::vector<std::shared_ptr<UITexAtlas>> atlases;
        for (auto [w, h] : Sizes()) {
            bool isPlaced = false;
            for (auto& atlas : atlases)
                if ((isPlaced = atlas->InsertArea(w, h).has_value())) break;
            if (isPlaced) continue;
            atlases.push_back(std::make_shared<UITexAtlas>());
            atlases.back()->SetSize(SIDE, SIDE);
            atlases.back()->Clear();
            // The result needn't be tested: at most 96 by 96 is asked of an empty atlas of 1,024.
            atlases.back()->InsertArea(w, h);
        }
        pages = atlases.size();
    }
    Tell(state, before, double(pages));
}

// Takes the first page that has a fitting free area, out of 8 that are made anew for each
// iteration.
void InsertIconArea(benchmark::State& state) {
    int32_t pages = 0;
    int64_t before = allocations;
    for (auto _ : state) {
        state.PauseTiming();    // makes the textures
        const int64_t old = allocations;
        Graveyard::Clear();
        std::vector<std::unique_ptr<DynamicAtlasPage>> all;
        while (all.size() < 8) all.push_back(std::make_unique<DynamicAtlasPage>(int32_t(all.size())));
        // Moves the starting point by what the paused part has allocated. If "before" is 100 and
        // the pages take 40, it becomes 140 and they drop out of the difference.
        before += allocations - old;
        state.ResumeTiming();
        for (auto [w, h] : Sizes())
            for (auto& page : all) {
                // A negative index means that this page has no fitting area, so the next one is
                // tried.
                const int32_t place = page->GetFreeAreaIndex(w, h);
                if (place < 0) continue;
                // A copy, so its corner can still be used whatever TakeArea does to the list.
                const IntegerRectangle area = page->freeAreasList()[size_t(place)];
                // Only w by h at the area's corner is taken, not the whole free area.
                page->TakeArea({area.x, area.y, w, h});
                // Indices start at 0, so the highest page used gives the number of pages.
                pages = std::max(pages, page->index() + 1);
                break;
            }
    }
    Tell(state, before, pages);
}

// Includes copying the pixels.
void SetTexture(benchmark::State& state) {
    std::vector<Asset<Texture2D>> icons;
    std::vector<std::string> names;
    for (auto [w, h] : Sizes()) {
        icons.push_back(Make<Texture2D>(w, h));
        // The size is read after the push, so the names run from "icon1" to "icon1000" and no two
        // icons share one.
        names.push_back("icon" + std::to_string(icons.size()));
    }
    // Writing log lines would be measured too. The switch isn't turned back, so it also holds for
    // the benchmarks that run later.
    Log::isOnConsole = false;
    size_t pages = 0;
    const int64_t before = allocations;
    for (auto _ : state) {
        Graveyard::Clear();
        // A new atlas in each iteration, so all icons are placed and copied again instead of being
        // found by name.
        DynamicAtlas atlas;
        for (size_t i = 0; i < icons.size(); ++i) atlas.SetTexture(icons[i], names[i]);
        pages = atlas.pages().size();
    }
    Tell(state, before, double(pages));
}

// Adding a sprite to 5,000 others. Plain: only finding a place.
void AddSprite(benchmark::State& state) {
    const bool isPlain = state.range(0);
    Graphics::Start(Output::Recording);
    GlobalContext::hudSetting = HudSetting::Instance();
    for (std::string name : {"HUDBlit", "HUDBlitRect"})
        HudSetting::Instance()->RegShader(Make<Shader>("shader Orvane/Unlit/" + name +
                                                       "\ntexture _MainTex white\npass\nvertex\nend\nfragment\nend\n"));
    CAtlasMng& atlases = *CAtlasMng::Instance();
    Asset<Texture> icon = Make<Texture2D>(24, 24);
    // The manager is a single instance that keeps its sprites between runs, so the loop starts
    // from those already there: after the run with 100 it adds 4,900 more. The raised m_nRef marks
    // each as in use.
    for (int i = atlases.GetAllSpriteNumb(); i < state.range(1); ++i)
        ++atlases.AddSprite({}, std::to_string(i), icon)->m_nRef;
    // The number of atlases serves as an id here, which picks the last atlas.
    auto page = atlases.GetAtlasByID(atlases.GetAllAtlasNumb());
    const int64_t before = allocations;
    for (auto _ : state) {
        if (isPlain) {
            // The area is given back at once, so each iteration searches the same free space.
            // value() throws if there is no room.
            page->MergeArea(page->InsertArea(24, 24).value());
        } else {
            UISpriteInfo* sprite = atlases.AddSprite({}, "one more", icon);
            // Area and sprite are both taken back, so "one more" is new again in the next
            // iteration. The area goes first, because it is read from the sprite.
            atlases.GetAtlasByID(sprite->m_nAtlasID)->MergeArea(sprite->useArea);
            atlases.GetAtlasByID(sprite->m_nAtlasID)->RemoveSprite(std::vector{sprite});
        }
    }
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}

// 200 meshes that follow points of the world. Plain: converting the same points to the screen and setting as many
// transforms.
void OnLoop(benchmark::State& state) {
    constexpr size_t MESHES = 200;
    const bool isPlain = state.range(0);
    SceneObject* eye = SceneObject::Create("eye");
    // The tag is set before the HudMgr is made, so a main camera can be found from the start.
    eye->tag = "MainCamera";
    Camera* main = eye->AddComponent<Camera>();
    auto hud = Make<HudMgr>(*SceneManager::Instance());
    hud->OnAfter();
    std::vector<VxHudMesh*> meshes;
    for (size_t i = 0; i < MESHES; ++i) {
        meshes.push_back(hud->CreateSpriteMesh("bar", int64_t(i), 0));
        meshes.back()->SetAnchorPos({float(i), 1, 20});
    }
    float x = 0;
    const int64_t before = allocations;
    for (auto _ : state) {
        // The camera moves a little in each frame, so the points get new places on the screen and
        // last frame's result can't be kept.
        eye->transform.set_position({x += 0.01f, 0, 0});
        if (!isPlain) hud->OnLoop();
        else
            for (size_t i = 0; i < MESHES; ++i)
                meshes[i]->object()->transform.set_position(main->WorldToViewportPoint({float(i), 1, 20}));
    }
    state.SetItemsProcessed(state.iterations() * int64_t(MESHES));
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    // This function runs again for the other argument, so the meshes are cleared and the tagged
    // camera is destroyed; a second "MainCamera" would otherwise stay in the scene.
    hud->OnUninit();
    DestroyNow(eye);
}
}

BENCHMARK(IconsInRows);
BENCHMARK(InsertArea);
BENCHMARK(InsertIconArea);
BENCHMARK(SetTexture)->Unit(benchmark::kMillisecond);
// The numbers of known sprites must rise from run to run, since sprites are only ever added up to
// the number and never removed below it.
BENCHMARK(AddSprite)->ArgNames({"plain", "known"})->Args({0, 100})->Args({0, 5000})->Args({1, 5000});
BENCHMARK(OnLoop)->ArgName("plain")->Arg(0)->Arg(1);
