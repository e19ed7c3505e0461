#include <gmock/gmock.h>

#include "base/Clock.h"
#include "base/File.h"
#include "effects/EffectStage.h"
#include "engine/Device.h"
#include "engine/Graphics.h"
#include "engine/Packer.h"
#include "engine/Template.h"
#include "flow/ClientTypes.h"

using namespace Orvane;

namespace {
// The cover and the shaders of the sample.
struct SampleObjects : MadeObjects {
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)>, int32_t) override {
        co_return Bundle::Find<Template>("Assets/Res/" + path)->Instantiate();
    }
    Asset<Shader> LoaderShader(const std::string& path) override { return Bundle::Find<Shader>("Assets/" + path); }
};
}

// The valley's evening light, through each effect of the sample: the mean colour of the picture tells what it did.
TEST(ScreenEffect, ChangesThePictureOfTheScene) {
    AddClientTypes();
    Graphics::Start(Output::Headless);
    EffectStage stage;
    stage.loader = nullptr;
    ResourceHelper::resLoader = std::make_unique<SampleObjects>();
    std::string output = JoinPath(testing::TempDir(), "pictures");
    Packer packer("sample", output);
    packer.WriteBundles();
    for (auto& packed : packer.packed()) ASSERT_TRUE(Bundle::LoadFile(JoinPath(output, packed.name)));
    Destroy(&stage.main->object());
    Device::screenDensity = 160;
    Screen::SetResolution(480, 270);
    Clock::Set(0, 0);
    Scenes::Load("WorldDusk");
    stage.Tick(0.02, 10);
    LogWatch log;
    EffectMgr& effects = stage.effects();

    auto mean = [&](const char* name, double seconds = 0.02) {
        stage.Tick(seconds, 3);
        Picture picture = Graphics::Capture();
        if (const char* folder = getenv("PICTURES")) {
            auto png = EncodePng(picture);
            WriteFile(JoinPath(folder, std::string(name) + ".png"), std::string(png.begin(), png.end()));
        }
        double sum = 0;    // alpha is left out
        for (size_t i = 0; i < picture.pixels.size(); ++i) sum += i % 4 < 3 ? picture.pixels[i] : 0;
        return sum / double(picture.pixels.size()) * 4 / 3;
    };
    double plain = mean("plain");
    effects.EnableHDR(1, 100);
    EXPECT_LT(mean("hdr"), plain * 0.9);
    effects.EnableBCS(1, 1, 1);
    EXPECT_NEAR(mean("same"), plain, 1);
    effects.EnableBCS(5, 0.5f, 0);
    EXPECT_GT(mean("white"), plain * 1.1);
    effects.EnableBCS(0, 1, 1);
    EXPECT_LT(mean("black"), 10);    // the interface stays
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
