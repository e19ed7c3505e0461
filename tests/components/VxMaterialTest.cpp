/*
 * Checks which shader and values VxMaterial puts on a model's renderer for each look, how timed
 * looks run out, and that the model gets its own materials back. The fixture builds a skinned
 * object with a known material and announces it with MODEL_CREATED_EVENT; after that the tests
 * apply effects, let frames pass and read what the renderer shows. The material in own is kept
 * apart from the one shown, so both can be compared.
 */
#include "components/VxMaterial.h"

#include "components/Figures.h"
#include "components/MaterialPreset.h"
#include "engine/drawing/Graphics.h"
#include "resources/ResLoaderMgr.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
// Bases are constructed in the order in which they are listed, and before the members, so
// MaterialTest has to name this one ahead of Figure<VxMaterial>.
struct Drawing {    // must be constructed before anything uses the graphics device
    Drawing() { Graphics::Start(Output::Headless); }
};

using Preset = MaterialPreset;

// A model with the material of figures, drawn by the sample's shaders.
struct MaterialTest : testing::Test, Drawing, Figure<VxMaterial> {
    LogWatch log;
    Ref<SkinnedMeshRenderer> skin;
    Asset<Material> own;
    int faded = 0;

    MaterialTest() {
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        // The expected values below rest on these numbers. A flash shows a rim intensity of 4, and
        // one of 1 second is still at 4 after 0.7 seconds but lower after 0.9, which fits a fade
        // in its last quarter.
        SetTable("config", R"({"behitRimPower": 2.5, "behitRimIntensity": 4, "behitFadeTimeFactor": 0.25})");
        LoadShaders({"Role", "Common", "PureTexture"});
        bus.AddEvent(ComEvent::FADED_EVENT, Delegate<void(int64_t)>([this](int64_t) { ++faded; }));
        NewModel();
    }
    // Also called after ReleaseObject to give the same VxMaterial a second object. It replaces
    // skin and own, so anything to be checked on the former ones must be checked before.
    void NewModel() {
        auto* object = SceneObject::Create("model");
        skin = AddSkin(*object, "fur", {object});
        skin->object().tag = "RenderObjectMesh";
        own = Make<Material>(Bundle::Find<Shader>("Assets/Shader/Orvane/Role/VxCharacter.shader"));
        own->SetFloat("_Cutoff", 0.5f);
        skin->set_sharedMaterial(own);
        bus.Post(ComEvent::MODEL_CREATED_EVENT, ValueList{Value(Ref<SceneObject>(object))});
    }
    void Apply(int effect, ValueList args = {}) { model->SetMaterialEffect(effect, args); }
    void Flash(float seconds) { Apply(Preset::HitFlash, {std::make_shared<Color>(1.0f, 0.0f, 0.0f, 1.0f), seconds}); }
    Material& Shown() { return *skin->sharedMaterial(); }
    // Cuts off the 7 characters of "Orvane/", so "Orvane/Role/VxCharacter" becomes
    // "Role/VxCharacter".
    std::string Look() { return Shown().shader()->name.substr(7); }
    void Run(double seconds) {
        // The limit of 0.001 absorbs the rounding errors of repeated subtraction; with 0 as the
        // limit a tiny rest could add a frame. Run(0.2) gives 4 frames.
        for (; seconds > 0.001; seconds -= 0.05) Frame::Run(0.05);
    }
};
}

TEST_F(MaterialTest, EachLookHasItsShaderAndValues) {
    auto red = std::make_shared<Color>(1.0f, 0.0f, 0.0f, 1.0f);
    // Each case names one property that shows whether the arguments or the config arrived: the
    // flash takes its 4 from the config, while PlayerUltimate's last argument, 8, ends up in
    // _FlowSpecSpeed2. The cases with _Cutoff expect the 0.5 that NewModel gave to the material,
    // so a look has to carry over the values of the material it stands in for.
    struct {
        int effect;
        ValueList args;
        const char *shader, *property;
        float value;
    } cases[] = {
        {Preset::DeathFade, {1.0f}, "Common/TextureForceTransparent", "_Transparency", 1},
        {Preset::HitFlash, {red, 1.0f}, "Role/VxCharacter", "_RimIntensity", 4},
        {Preset::Transparent, {true}, "Common/TextureForceTransparent", "_Transparency", 0.5f},
        {Preset::Transparent, {false}, "Common/TextureForceTransparent", "_Transparency", 1},
        {Preset::Default, {}, "Role/VxCharacter", "_RimIntensity", 0},
        {Preset::Xray, {red, 2.0f, 3.0f, true, false}, "Role/VxCharacter(TransparentXray)", "_XrayPower", 2},
        {Preset::Xray, {red, 2.0f, 3.0f, false, false}, "Role/VxPlayer(Xray)", "_XrayIntensity", 3},
        {Preset::UILight, {int64_t(1), 2.0f, 3.0f}, "Role/VxPlayer(UI)", "_StraightSpecPower", 2},
        {Preset::Texture, {}, "Common/Texture", "_Cutoff", 0.5f},
        {Preset::Player, {}, "Role/VxPlayer", "_Cutoff", 0.5f},
        {Preset::PlayerUltimate,
         {Value(), red, 2, red, 4, 5, red, 7, 8},
         "Role/VxPlayer(Ultimate)",
         "_FlowSpecSpeed2",
         8},
        {Preset::Character, {}, "Role/VxCharacter", "_Cutoff", 0.5f},
        {Preset::CharacterTransparent, {}, "Role/VxCharacter(Transparent)", "_Cutoff", 0.5f},
        {Preset::CharacterCubemap, {}, "Role/VxCharacter(Cubemap)", "_Cutoff", 0.5f},
        {Preset::CharacterCubemapXray, {red, 2.0f, 3.0f, false}, "Role/VxCharacter(CubemapXray)", "_XrayPower", 2},
    };
    for (auto& c : cases) {
        // Ends the look of the case before. Without it the death fade of the first case would keep
        // the flash of the second from showing.
        Apply(Preset::Default);
        Apply(c.effect, c.args);
        EXPECT_EQ(Look(), c.shader);
        EXPECT_FLOAT_EQ(Shown().GetFloat(c.property), c.value) << c.shader;
        for (const char* keyword : {"FOG", "NORMALTEX", "GPUSKIN"})
            EXPECT_TRUE(Shown().shader()->Compile(Shown().shader()->KeywordBit(keyword))) << c.shader;
    }
    for (const char* plain : {"Common/Color", "Common/Dummy", "PureTexture/PureTextureForceTransparent_gpu"})
        EXPECT_TRUE(Bundle::Find<Shader>(std::string("Assets/Shader/Orvane/") + plain + ".shader")->Compile()) << plain;
    // The looks must not have written into the model's own material, only into what the renderer
    // shows in its place.
    EXPECT_EQ(own->shader()->name, "Orvane/Role/VxCharacter");
    EXPECT_FLOAT_EQ(own->GetFloat("_RimIntensity"), 0);
    EXPECT_EQ(log.text, "");
}

TEST_F(MaterialTest, FlashesForItsTimeAndNeverOverANewerLook) {
    Flash(1);
    Run(0.7);
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 4);
    Run(0.2);
    EXPECT_LT(Shown().GetFloat("_RimIntensity"), 4);
    Flash(1);    // a new one begins from the start
    // This is 1.4 seconds after the first flash began. Its end at 1 second must not have dimmed
    // the second one, which is only halfway through.
    Run(0.5);
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 4);
    Run(0.8);
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 0);

    Flash(1);
    Run(0.2);
    GlobalContext::tweenManager->DoChangeBefore();    // the scene changes
    // The flash is broken off after 0.2 of its 1 second, so it never reaches its fade. The rim
    // must still go back to 0 and not stay at 4.
    model->Step();
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 0);

    own->set_shader(Bundle::Find<Shader>("Assets/Shader/Orvane/Role/VxPlayer.shader"));    // has a rim light of its own
    own->SetFloat("_RimIntensity", 3);
    model->UpdateRendererMats();
    Flash(1);
    Run(0.9);
    // At this time a flash on the former material was already fading towards 0. Here it must not
    // sink below the 3 that the material has itself.
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 3);
    // Brings the flash to 1.2 seconds, so it is over before the material changes under it.
    Run(0.3);
    own->set_shader(Bundle::Find<Shader>("Assets/Shader/Orvane/Role/VxCharacter.shader"));
    own->SetFloat("_RimIntensity", 0);
    model->UpdateRendererMats();

    Flash(1);
    model->SetShaderTypeFilters({int32_t(ShaderType::Xray)});
    Apply(Preset::Texture);    // another look ends it, too
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 0);

    Flash(1);
    Apply(Preset::DeathFade, {2.0f});
    Flash(0.1f);    // no flash after the death fade has begun
    Run(1.9);
    EXPECT_EQ(Look(), "Common/TextureForceTransparent");
    // An even fade from 1 to 0 in 2 seconds leaves 0.05 after 1.9. The event is due only at the
    // end, so faded is still 0 here.
    EXPECT_LT(Shown().GetFloat("_Transparency"), 0.1f);
    EXPECT_EQ(faded, 0);
    Run(0.4);
    EXPECT_EQ(faded, 1);

    Apply(Preset::DeathFade, {1.0f});
    model->Destroy();    // the next owner doesn't get this FADED_EVENT
    Begin();
    // Twice the length of the fade that was broken off, so a late event would have been counted.
    Run(2);
    EXPECT_EQ(faded, 1);
}

TEST_F(MaterialTest, GivesTheModelItsOwnMaterialsBack) {
    auto* mount = AddSkin(skin->object(), "saddle", {});
    Apply(Preset::Transparent, {true});
    mount->object().tag = "RenderObjectMesh";
    // Read before LOAD_RIDE_COMPLETE, as the mount shows another material from then on.
    // ReleaseObject has to bring back this one.
    Asset<Material> leather = mount->sharedMaterial();
    Flash(5);
    bus.Post(ComEvent::LOAD_RIDE_COMPLETE, int64_t(1));    // in the middle of a flash
    EXPECT_NE(mount->sharedMaterial(), leather);
    EXPECT_FLOAT_EQ(Shown().GetFloat("_RimIntensity"), 0);
    Apply(Preset::Xray, {Value(), 2.0f, 3.0f, false, true});
    Apply(Preset::Default);
    EXPECT_EQ(Look(), "Role/VxPlayer(Xray)");    // it has become the default
    model->SetShaderTypeFilters({int32_t(ShaderType::VxCharacter)});
    Apply(Preset::Texture);
    EXPECT_EQ(Look(), "Role/VxPlayer(Xray)");    // only for materials of another ShaderType

    // Must undo everything at once: the look, the new default and the filter. The model that
    // follows takes a Transparent look again, which a leftover could prevent.
    model->ReleaseObject();
    EXPECT_EQ(skin->sharedMaterial(), own);
    EXPECT_EQ(mount->sharedMaterial(), leather);
    NewModel();
    Apply(Preset::Transparent, {true});
    EXPECT_EQ(Look(), "Common/TextureForceTransparent");
}
