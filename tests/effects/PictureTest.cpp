#include <gmock/gmock.h>

#include "base/Clock.h"
#include "base/File.h"
#include "effects/CatlikeBloomEffect.h"
#include "effects/RadialBlurEffect.h"
#include "effects/RapidBlurEffect.h"
#include "effects/UIBloomEffect.h"
#include "effects/VxPostEffect.h"
#include "effects/tools/PostEffect.h"
#include "engine/bundles/Packer.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Graphics.h"
#include "engine/system/Device.h"
#include "resources/AssetBundleManager.h"
#include "scriptapi/ClientTypes.h"
#include "support/EffectStage.h"

using namespace Orvane;

namespace {
// The cover and the shaders of the sample.
struct SampleObjects : MadeObjects {
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)>, int32_t) override {
        co_return Bundle::Find<Template>("Assets/Res/" + path)->Instantiate();
    }
    Asset<Shader> LoaderShader(const std::string& path) override { return Bundle::Find<Shader>("Assets/" + path); }
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
        co_return Bundle::Find<Shader>("Assets/" + path);
    }
};

struct Drawing {
    Drawing() { Graphics::Start(Output::Headless); }
};

// The sample's valley in the evening, drawn in a small picture.
struct Valley : Drawing, EffectStage {
    Valley() {
        AddClientTypes();
        loader = nullptr;
        ResourceHelper::resLoader = std::make_unique<SampleObjects>();
        std::string output = JoinPath(testing::TempDir(), "pictures");
        Packer packer("sample", output);
        packer.WriteBundles();
        for (auto& packed : packer.packed()) EXPECT_TRUE(Bundle::LoadFile(JoinPath(output, packed.name)));
        Destroy(&main->object());
        GlobalContext::assetBundleManager = AssetBundleManager::Instance();
        Device::screenDensity = 160;
        Screen::SetResolution(480, 270);
        Clock::Set(0, 0);
        Scenes::Load("WorldDusk");
        Tick(0.02, 10);
        effects().OnAfter();
        main = Camera::main();
    }
    // The average of all colours on the screen, from 0 to 255. With the environment variable PICTURES=FOLDER the
    // picture is written there.
    double Mean(const char* name, double seconds = 0.02) {
        Tick(seconds, 3);
        return MeanOf(Graphics::Capture(), name);
    }
    static double MeanOf(const Picture& picture, const char* name) {
        if (const char* folder = getenv("PICTURES")) {
            auto png = EncodePng(picture);
            WriteFile(JoinPath(folder, std::string(name) + ".png"), std::string(png.begin(), png.end()));
        }
        double sum = 0;    // alpha is left out
        for (size_t i = 0; i < picture.pixels.size(); ++i) sum += i % 4 < 3 ? picture.pixels[i] : 0;
        return sum / double(picture.pixels.size()) * 4 / 3;
    }
};
}

// Each effect is recognised by the average colour of the picture.
TEST(ScreenEffect, ChangesThePictureOfTheScene) {
    Valley valley;
    LogWatch log;
    EffectMgr& effects = valley.effects();
    auto mean = [&](const char* name, double seconds = 0.02) { return valley.Mean(name, seconds); };
    double plain = mean("plain");
    effects.EnableHDR(1, 100);
    EXPECT_LT(mean("hdr"), plain * 0.9);
    effects.EnableBCS(1, 1, 1);
    EXPECT_NEAR(mean("same"), plain, 1);
    effects.EnableBCS(5, 0.5f, 0);
    EXPECT_GT(mean("white"), plain * 1.1);
    effects.EnableBCS(0, 1, 1);
    EXPECT_LT(mean("black"), 10);    // the widgets stay visible
    effects.EnableRadialBlur(0.5f, 3);
    EXPECT_NEAR(mean("blur"), plain, 5);
    effects.EnableBloom(0.8f);
    EXPECT_GT(mean("bloom"), plain * 1.1);
    effects.EnableWaterWave();
    EXPECT_NEAR(mean("wave", 0.15), plain, 5);
    effects.DisableImageEffect();
    EXPECT_NEAR(mean("off"), plain, 1);
    effects.PlaySceneMaskEffect(0.2f, 10, 1);
    EXPECT_LT(mean("mask_half", 0.035), plain);
    EXPECT_LT(mean("mask", 0.2), 10);
    EXPECT_EQ(log.text, "");
}

TEST(PostEffect, ChangesThePictureOfItsCamera) {
    Valley valley;
    LogWatch log;
    double plain = valley.Mean("camera_plain");
    SceneObject& camera = valley.main->object();
    auto with = [&]<class T>(const char* name, T* effect) {
        double mean = valley.Mean(name);
        DestroyNow(effect);
        return mean;
    };
    EXPECT_NEAR(with("camera_radial", camera.AddComponent<RadialBlurEffect>()), plain, 5);
    EXPECT_NEAR(with("camera_rapid", camera.AddComponent<RapidBlurEffect>()), plain, 5);
    auto* rapid = camera.AddComponent<RapidBlurEffect>();
    rapid->Brightness = 0.8f;
    EXPECT_NEAR(with("camera_dark", rapid), plain * 0.512, 5);
    auto colors = Bundle::Find<Shader>("Assets/Shader/Orvane/ImageEffect/EditorBCS.shader");
    auto blur = Bundle::Find<Shader>("Assets/Shader/Orvane/ImageEffect/EditorRadialBlur.shader");
    auto* preview = camera.AddComponent<Editor::PostEffect>();
    EXPECT_NEAR(valley.Mean("camera_preview_off"), plain, 1);
    preview->enableRadialBlur = preview->enableBCS = true;
    preview->brightness = 0.5f;
    EXPECT_NEAR(with("camera_preview", preview), plain / 2, 5);

    // A ball that glows.
    auto* ball = CreatePrimitive(Primitive::Sphere);
    ball->transform.set_position(camera.transform.position() + camera.transform.forward() * 4.0f);
    ball->GetComponent<MeshRenderer>()->set_sharedMaterial(
        Make<Material>(Bundle::Find<Shader>("Assets/Shader/Orvane/Role/VxPlayerUI.shader")));
    ball->set_layer(Layer("Bloom"));
    plain = valley.Mean("glow_plain");
    auto* ui = camera.AddComponent<UIBloomEffect>();
    ui->luminanceThreshold = 0.3f;
    EXPECT_GT(with("glow_masked", ui), plain + 0.5);

    auto* mega = camera.AddComponent<VxPostEffect>();
    EXPECT_NEAR(valley.Mean("mega_off"), plain, 1);
    mega->EnableBloom(true);
    double bloom = valley.Mean("mega_bloom");
    EXPECT_GT(bloom, plain + 1);
    mega->bloomParams.upSample = mega->bloomParams.boxSample = true;
    mega->bloomParams.iterations = 8;
    EXPECT_GT(valley.Mean("mega_bloom_smooth"), bloom);
    mega->bloomParams.iterations = 0;
    EXPECT_NEAR(valley.Mean("mega_bloom_none"), plain, 1);
    valley.main->set_enabled(false);    // a copy shows what itself sees
    auto* copy = Clone(camera);
    copy->transform.set_rotation(LookRotation(UP));
    double sky = valley.Mean("mega_copy");
    DestroyNow(copy->GetComponent<VxPostEffect>());
    EXPECT_NEAR(valley.Mean("mega_copy_plain"), sky, 1);
    DestroyNow(copy);
    valley.main->set_enabled(true);
    mega->EnableBloom(false);
    mega->waterWaveParams.enable = mega->radialBlurParams.enable = true;
    EXPECT_NEAR(valley.Mean("mega_wave", 0.15), plain, 5);
    Screen::SetResolution(270, 270);
    EXPECT_NEAR(valley.Mean("mega_resized"), plain, 20);
    EXPECT_EQ(mega->cameraRT()->width(), 270);
    Screen::SetResolution(480, 270);
    DestroyNow(mega);
    EXPECT_NEAR(valley.Mean("mega_gone"), plain, 1);

    // If the camera has a texture of its own, that one is changed, and nothing is drawn to the screen.
    valley.main->targetTexture = Make<RenderTexture>(480, 270, 24);
    mega = camera.AddComponent<VxPostEffect>();
    mega->EnableBloom(true);
    valley.Tick();
    EXPECT_NEAR(Valley::MeanOf(valley.main->targetTexture->Read(), "mega_texture"), bloom, 2);
    auto given = Make<RenderTexture>(480, 270, 24);
    mega->SetCameraRT(given);
    valley.Tick();
    EXPECT_NEAR(Valley::MeanOf(given->Read(), "mega_given"), bloom, 2);
    DestroyNow(mega);

    auto* catlike = camera.AddComponent<CatlikeBloomEffect>();
    double glowing = valley.Mean("catlike");
    EXPECT_GT(glowing, plain + 1);
    catlike->ChangeValue5 = catlike->ChangeValue6 = true;
    EXPECT_GT(valley.Mean("catlike_smooth"), plain + 1);
    valley.main->targetTexture = Make<RenderTexture>(240, 135, 24);
    EXPECT_GT(valley.Mean("catlike_resized"), plain + 1);
    valley.main->targetTexture = {};
    valley.Mean("catlike_without");
    EXPECT_EQ(log.text, "");
}
