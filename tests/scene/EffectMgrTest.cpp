/*
 * Plays effects, fades, blurs and masks through the scene manager and checks the objects, textures
 * and shader values that result. Image effects draw the main camera into a texture, which a cover
 * object shows with the shader of the current effect, so the tests compare targetTexture and the
 * cover's material. The cover loads asynchronously, and Tick() lets time and loading go on.
 * cover() reads mCover, so IsCovered() or CoverShader() must have found the object first.
 */
#include "scene/EffectMgr.h"

#include <gmock/gmock.h>

#include "components/BaseEffect.h"
#include "engine/system/Device.h"
#include "support/EffectStage.h"

using namespace Orvane;

namespace {
struct EffectMgrTest : testing::Test, EffectStage {
    LogWatch log;
    SceneManager& scene = *GlobalContext::sceneManager;
    Material& cover() { return *mCover->GetComponentInChildren<Renderer>()->sharedMaterial(); }
    bool IsCovered() {
        mCover = SceneObject::Find("image_effect_camera.prefab");
        return mCover != nullptr;
    }
    std::string CoverShader() { return IsCovered() ? cover().shader()->name : ""; }
    SceneObject* mCover = nullptr;

    EffectMgrTest() {
        // At this density the texture is as large as the screen, and the cover can go when its
        // effect ends.
        Device::screenDensity = 160;
        Screen::SetResolution(1000, 500);
        Tick();
    }
};
constexpr const char* PLAIN = "Shader/Orvane/ImageEffect/ScreenTexture.shader";
constexpr const char* BCS = "Shader/Orvane/ImageEffect/ScreenTextureBCS.shader";
constexpr const char* BLUR = "Shader/Orvane/ImageEffect/ScreenTextureRadialBlur.shader";
}

TEST_F(EffectMgrTest, PlaysEffectsAtAPlace) {
    // Places are relative to this parent: x = 1 becomes 11 in the world.
    GlobalContext::effectParent->transform.set_position({10, 0, 0});
    EXPECT_EQ(scene.PlaySceneEffect(8, {}, 0, false, false, {}), 0);
    EXPECT_EQ(scene.PlaySceneEffect(9, {}, 0, false, false, {}), 0);
    BaseEffect* effect = scene.PlaySceneEffect2(1, {1, 2, 3}, 7, false);
    ASSERT_TRUE(effect);
    EXPECT_EQ(effect->position(), Vector3(11, 2, 3));
    EXPECT_NEAR(effect->transform()->eulerAngles().y, 90, 1e-3f);
    int64_t turned = scene.PlaySceneEffect(1, {}, 8, false, false, FromEuler(0, 45, 0));
    EXPECT_EQ(turned, effect->id() + 1);
    // Removes by effect and by the number it was played with, here 7. The one played with 8 stays
    // until its own id is given.
    scene.RemoveSceneEffect(1, 7);
    EXPECT_TRUE(effect->IsDestory());
    scene.RemoveSceneEffect(turned);
    Tick();
    EXPECT_EQ(scene.GetGOCacheCount(), 2);

    GlobalContext::effectParent = {};    // as at the login
    EXPECT_NE(scene.PlaySceneEffect(1, {1, 2, 3}, 0, false, false, {}), 0);
}

TEST_F(EffectMgrTest, MarksTouchesOnTheGround) {
    SetTable("config", R"({"clickGroundEffect":1})");
    auto touch = [&](const Vector3& point) {
        scene.SendEvent(MgrEvent::OnTouchGround, ValueList{std::make_shared<Vector3>(point)});
        return GlobalContext::effectParent->transform.GetChild(0);
    };
    Transform* mark = touch({1, 0, 0});
    ASSERT_TRUE(mark);
    // The second touch moves the mark of the first instead of adding another.
    EXPECT_EQ(touch({2, 0, 0}), mark);
    EXPECT_EQ(mark->position(), Vector3(2, 0, 0));
    scene.SendEvent(MgrEvent::OnTouchStop, ValueList{});
    EXPECT_FALSE(mark->object().GetComponent<MeshRenderer>()->enabled());
}

// Effects of entities are destroyed with the root's children; the scene's own effects return to the cache.
TEST_F(EffectMgrTest, LeavesNothingBehindWhenTheSceneChanges) {
    scene.PlaySceneEffect(1, {}, 0, false, false, {});
    Ref<SceneObject> own = SceneObject::Find("EffectContainer/spark.prefab");
    Ref<SceneObject> others = SceneObject::Create("of the hero", &GlobalContext::effectParent->transform);
    GlobalContext::poolParent = SceneObject::Create("Pools");
    // Starts what could outlast the scene: a slower time, the cover with its texture, and the mask
    // on the camera. The checks after DoChangeBefore look at each of them.
    effects().EnableBulletTime(1, 0.25f);
    effects().EnableWhiteScreen(0);
    effects().PlaySceneMaskEffect(1, 1, 1);
    Tick();
    EXPECT_EQ(main->targetTexture, scene.GetSceneRenderTexture());
    TweenManager::Instance()->DoChangeBefore();
    scene.DoChangeBefore();
    Tick();
    EXPECT_FALSE(others);
    EXPECT_EQ(scene.GetGOCacheCount(), 1);
    EXPECT_EQ(Time::scale, 1);
    EXPECT_FALSE(main->targetTexture);
    EXPECT_FALSE(IsCovered());
    EXPECT_EQ(main->transform().childCount(), 0u);

    scene.ReconnectClearData();    // scripts and tweens aren't stopped
    // Until ReconnectInitData is called, requests may still arrive: playing an effect returns 0,
    // and the white screen must do no harm in the frames that follow.
    effects().EnableWhiteScreen(1);
    EXPECT_EQ(scene.PlaySceneEffect(1, {}, 0, false, false, {}), 0);
    Tick(1, 3);
    scene.ReconnectInitData();
    EXPECT_NE(scene.PlaySceneEffect(1, {}, 0, false, false, {}), 0);
}

TEST_F(EffectMgrTest, BlursForATime) {
    scene.SendEvent(MgrEvent::OnRadialBlur, ValueList{1.0f, 0.5f, 4.0f});
    auto strength = [&] { return cover().GetFloat("_SampleStrength"); };
    Tick(0.05);
    ASSERT_EQ(CoverShader(), BLUR);
    EXPECT_GT(strength(), 0);
    EXPECT_LT(strength(), 4);
    // After 0.35 seconds in all the strength has reached its full 4; at 0.05 it was still between
    // 0 and 4.
    Tick(0.05, 6);
    EXPECT_EQ(strength(), 4);
    float faded = 4;
    // Follows the fade in steps of 0.01, for a second at most. The condition refreshes mCover
    // before strength() uses it, and the minimum below 1 tells a fade from a sudden end.
    for (int i = 0; i < 100 && IsCovered(); ++i, Tick(0.01)) faded = std::min(faded, strength());
    EXPECT_LT(faded, 1);
    EXPECT_FALSE(IsCovered());    // the texture is as large as the screen
    EXPECT_FALSE(main->targetTexture);
}

TEST_F(EffectMgrTest, TheLatestRequestCountsOnceTheCoverHasLoaded) {
    loader->frames = 3;
    effects().EnableRadialBlur(1, 2);
    // Both requests come before the cover has arrived: they share one load, and the cover gets the
    // shader of the later one.
    effects().EnableBCS(0.5f, 1, 1);
    EXPECT_EQ(scene.GetResolutionRatio(), 1);
    Tick(0.02, 4);
    EXPECT_EQ(loader->loads, 1);
    EXPECT_EQ(CoverShader(), BCS);
    EXPECT_EQ(cover().GetFloat("_Brightness"), 0.5f);
    EXPECT_EQ(main->targetTexture, scene.GetSceneRenderTexture());
    EXPECT_EQ(cover().mainTexture(), scene.GetSceneRenderTexture());

    scene.DoChangeBefore();
    effects().EnableBCS(0, 1, 1);
    // Calls the effect off while its cover is loading, so the cover must not appear when the load
    // is done.
    effects().DisableImageEffect();
    Tick(0.02, 5);
    EXPECT_FALSE(IsCovered());
    scene.DoChangeBefore();
    effects().EnableBCS(0, 1, 1);
    scene.DoChangeBefore();
    Tick(0.02, 5);
    EXPECT_FALSE(IsCovered());    // the cover was still loading when the scene ended
    EXPECT_FALSE(main->targetTexture);
}

TEST_F(EffectMgrTest, AFadeFromBlackIsBlackUntilItsCoverIsLoaded) {
    loader->frames = 3;
    scene.ScreenEffectFadeIn(1);
    EXPECT_TRUE(main->targetTexture);    // the screen shows no scene
    effects().EnableRadialBlur(1, 1);
    EXPECT_FALSE(main->targetTexture);    // other effects wait with the scene in view
    Tick(0.02, 5);
    EXPECT_TRUE(IsCovered());
}

TEST_F(EffectMgrTest, FreezesThePicture) {
    main->cullingMask = 7;
    scene.SetCustomScreenEffect(true, false);
    // The camera keeps its mask until the next Tick, so the picture that will be frozen can still
    // be drawn; from then on the camera draws nothing.
    EXPECT_EQ(main->cullingMask, 7u);
    Tick();
    EXPECT_EQ(main->cullingMask, 0u);
    EXPECT_FALSE(main->targetTexture);    // the picture is frozen
    // A request during the freeze changes nothing yet; its shader and texture show once the
    // picture is released.
    effects().EnableBCS(0.5f, 1, 1);
    Tick();
    EXPECT_FALSE(main->targetTexture);
    scene.SetCustomScreenEffect(false, false);
    EXPECT_EQ(main->cullingMask, 7u);
    EXPECT_EQ(main->targetTexture, scene.GetSceneRenderTexture());
    EXPECT_EQ(CoverShader(), BCS);

    scene.ScreenEffectFadeIn(1);
    // The fade has run for 0.6 of its one second. Freezing or releasing must not set it back, as
    // the brightness would then start near 0 and fail the check.
    Tick(0.3, 2);
    for (bool isFrozen : {true, false}) {
        scene.SetCustomScreenEffect(isFrozen, false);
        EXPECT_GT(cover().GetFloat("_Brightness"), 0.2f);    // the fade doesn't start again
        Tick(0.1);
    }
    EXPECT_GT(cover().GetFloat("_Brightness"), 0.4f);
}

TEST_F(EffectMgrTest, DrawsASmallerPictureOnDenseScreens) {
    // The factors are 0.8 at density 0, 1 at 160 and 240, 0.75 at 320 and 0.6 at 480. At 320 that
    // makes 1080 * 0.75 = 810 and 2340 * 0.75 = 1755.
    struct {
        float density;
        int32_t width, height;
    } cases[] = {{0, 864, 1872}, {160, 1080, 2340}, {240, 1080, 2340}, {320, 810, 1755}, {480, 648, 1404}};
    for (auto& c : cases) {
        Device::screenDensity = c.density;
        int32_t width = 1080, height = 2340;
        ScreenEffect::GetRenderTextureSize(PerformManager::LOW, width, height);
        EXPECT_EQ(width, c.width) << c.density;
        EXPECT_EQ(height, c.height) << c.density;
    }
    Screen::SetResolution(800, 600);    // 480 pixels an inch
    Tick();
    // The last case has left the density at 480, so the width is 800 * 0.6 = 480; after the next
    // change of resolution it is 400 * 0.6 = 240.
    EXPECT_EQ(scene.GetSceneRenderTexture()->width(), 480);
    effects().EnableBCS(0, 1, 1);
    EXPECT_FLOAT_EQ(scene.GetResolutionRatio(), 0.6f);
    effects().DisableImageEffect();
    EXPECT_EQ(CoverShader(), PLAIN);    // the cover still shows the smaller picture
    Screen::SetResolution(400, 300);
    Tick();
    EXPECT_EQ(main->targetTexture->width(), 240);
    EXPECT_EQ(cover().mainTexture(), main->targetTexture);
}

TEST_F(EffectMgrTest, ClosesACircleOverTheView) {
    auto mode = [] { return Shader::globals.GetFloat("_SceneMaskMode"); };
    // The second round shows that the mask starts anew after a change of scene that keeps the
    // camera.
    for (int round = 0; round < 2; ++round) {
        scene.PlaySceneMaskEffect(1, 1, 1);
        SceneObject* quad = SceneObject::Find("Main Camera/scene_mask_quad");
        ASSERT_TRUE(quad);
        Material& mask = *quad->GetComponent<Renderer>()->sharedMaterial();
        EXPECT_EQ(mode(), 1);
        // The circle closes during the first second, stays closed for the next and fades out in
        // the third. At 0.25 the radius is 1 - 0.25 = 0.75, at 2.5 the alpha is 0.5, and at 3.5
        // all is over.
        Tick(0.25);
        EXPECT_FLOAT_EQ(mask.GetFloat("_Radius"), 0.75f);
        Tick(1);
        EXPECT_EQ(mask.GetFloat("_Radius"), 0);
        Tick(1.25);
        EXPECT_FLOAT_EQ(mask.GetFloat("_Alpha"), 0.5f);
        Tick(1);
        EXPECT_EQ(mode(), 0);
        EXPECT_FALSE(quad->activeSelf());
        scene.DoChangeBefore();    // the camera is kept
    }
}
