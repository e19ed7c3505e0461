/*
 * Builds the scene that HUD tests share: cameras, shaders, a font and a loader that makes up
 * sprites instead of reading files. HudStage installs the loader and fills the shared settings in
 * its constructor. Tests then add titles or emotes with its helpers, let time pass with Tick, and
 * count what is visible with Shown or Draws.
 */
#pragma once
#include "data/DamageData.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Waits.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTalk.h"
#include "hud/HUDTalkRender.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudAnimAttibute.h"
#include "hud/HudSetting.h"
#include "hud/UIFont.h"
#include "hud/UISpriteGifManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "support/World.h"

namespace Orvane {

// Sheets of 64x32 whose sprites bear their sizes in their names: "a_20x10" stands at 4, 6 from the upper left. Digits
// and signs ("hit0", "hit+") are 9 high and 20 to 29 wide, "+" 10 and "-" 11.
struct Sheets : AssetBundleResLoader {
    int frames = 0;    // frames that each load takes; for names with "slow" 6
    // One texture for each path, so that sprites of the same sheet share it as they would in a
    // real one.
    OrderedMap<std::string, Asset<Texture2D>> textures;
    using AssetBundleResLoader::LoadSubSpriteAsync;

    // Path and name are taken by value because the coroutine still needs them after it was
    // suspended. The callback is ignored; the result comes only through the task.
    Task<Asset<Sprite>> LoadSubSpriteAsync(std::string path, std::string name, Delegate<void(Asset<Sprite>)>) override {
        for (int i = name.starts_with("slow") ? 6 : frames; i > 0; --i) co_await NextFrame();
        // For "a_20x10" at is 1 and by is 4; stof reads "20x10" up to the x and gives 20, then
        // "10" gives 10. A name with an underscore must therefore bear a size. Without one, "hit7"
        // is 27 wide, and a name that ends in neither digit nor sign gives a null sprite.
        size_t at = name.rfind('_'), by = name.rfind('x');
        float width = 0, height = 9;
        if (at != name.npos) width = std::stof(name.substr(at + 1)), height = std::stof(name.substr(by + 1));
        else if (isdigit(name.back())) width = float(20 + name.back() - '0');
        else if (name.back() == '+' || name.back() == '-') width = name.back() == '+' ? 10 : 11;
        else co_return Asset<Sprite>();
        auto& texture = textures[path];
        if (!texture) texture = Make<Texture2D>(64, 32);
        texture->name = "sheet";
        // Rects count from the bottom of the texture: a height of 10 gives y = 16, so the upper
        // edge is at 26, which is 6 below the top of 32.
        auto sprite =
            Make<Sprite>(texture, Rect{4, 32 - 6 - height, width, height}, Vector2(), 100, Vector4(8, 6, 8, 6));
        sprite->name = name;
        co_return sprite;
    }
};

// A main camera at (0, 0, -10) that looks forward, a UI camera in which a unit is 75 pixels, one font, and one style of
// each kind.
struct HudStage : World {
    HudStage() {
        auto loader = std::make_unique<Sheets>();
        // The loader is owned by ResourceHelper from the next line on. This pointer lets tests
        // change frames, and is valid only as long as that loader stays in place.
        sheets = loader.get();
        ResourceHelper::resLoader = std::move(loader);
        main = AddCamera("MainCamera", {0, 0, -10});
        // It has no tag, so it can't be taken for the main camera, and it stands 1000 units away
        // from the scene.
        ui = AddCamera("", {0, 1000, 0});
        ui->orthographic = true;
        ui->near = 0, ui->far = 100;
        GlobalContext::mUiCamera = ui;

        for (const char* name : {"Orvane/Unlit/HUDSprite", "Orvane/Unlit/HUDFont"})
            shaders.push_back(Make<Shader>(std::string("shader ") + name +
                                           "\ntexture _MainTex white\npass\nvertex\nend\n"
                                           "fragment\nend\n"));
        for (auto& shader : shaders) setting.RegShader(shader);
        font = SceneObject::Create("font")->AddComponent<UIFont>();
        font->set_dynamicFont(Font::Default());
        setting.HudFonts = {font};
        setting.TitleSets.resize(int(HUDTitleType::Tilte_Number));
        setting.TalkTitle.resize(1);
    }
    static Camera* AddCamera(const char* tag, const Vector3& position) {
        auto* object = SceneObject::Create("camera");
        object->tag = tag;
        object->transform.set_position(position);
        return object->AddComponent<Camera>();
    }
    // The frame comes first, so that loads waiting for it can go on before titles and numbers are
    // updated. Talks aren't updated here.
    void Tick(double seconds = 0.02) {
        Frame::Run(seconds);
        titles.UpdateLogic();
        numbers.UpdateLogic();
    }
    static int32_t Sprite(const std::string& name, const std::string& path = "hud.png") {
        // The result is fetched without waiting, so the load must finish within the call: frames
        // has to be 0 and the name must not start with "slow".
        auto load = ResourceHelper::resLoader->LoadSubSpriteAsync(path, name, {});
        return CAtlasMng::Instance()->AddSpriteByPath(load.await_resume(), path);
    }
    void AddEmote(int32_t id, std::vector<std::string> sprites) {
        UISpriteGifConfig config{{{"emotes.png", id, 0, 0, {}}}};
        // Each name becomes one frame of the animation with this id. The list is completed before
        // it is handed over, since config lives only until the end of this method.
        for (auto& name : sprites) config.gifList[0].frame.push_back({name, ""});
        UISpriteGifManager::Instance()->SetSpriteCfgConfig(&config);
    }
    HUDTitleInfo* AddTitle(int64_t id, const std::string& text, const Vector3& position = {}) {
        // An entity is made only if the id has none yet; for one that exists, position has no
        // effect. Empty text gives a title without any text.
        if (!datas().GetEntityData(id)) AddMonster(id, position);
        HUDTitleInfo* title = titles.RegisterTitle(id, 0, false, nullptr);
        if (!text.empty()) Write(title, text);
        return title;
    }
    void Write(HUDTitleInfo* title, const std::string& text) {
        title->PushTitleCore(text, 0, font, 20, nullptr, nullptr, 0, 0, 0);
    }
    // The number of quads of a title in visible meshes.
    static int Shown(const HUDTitleBase& title) {
        int shown = 0;
        for (int32_t i = 0; i < title.m_aSprite.size; ++i) {
            const HUDMesh* mesh = title.m_aSprite[i]->hudMesh;
            // Counts 1 for a quad whose mesh is visible and 0 for one that is hidden or has no
            // mesh yet.
            shown += mesh && mesh->IsVisible();
        }
        return shown;
    }
    size_t Draws() const { return titles.GetCmdBuffer() ? titles.GetCmdBuffer()->size() : 0; }

    Sheets* sheets;
    Camera *main, *ui;
    UIFont* font;
    std::vector<Asset<Shader>> shaders;
    // These references are bound before the constructor's body runs, which is why it can already
    // use setting.
    HudSetting& setting = *HudSetting::Instance();
    HUDTitleRender& titles = *HUDTitleRender::Instance();
    HUDTalkRender& talks = *HUDTalkRender::Instance();
    HUDNumberRender& numbers = *HUDNumberRender::Instance();
};

}
