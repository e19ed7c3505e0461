#include "platform/PerformManager.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/MgrEvent.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Frame.h"
#include "engine/system/Quality.h"
#include "engine/system/Time.h"
#include "scene/SceneManager.h"
#include "support/Client.h"
#include "support/Tables.h"

using namespace Orvane;

template <> inline constexpr int Orvane::ENUM_RANGE<MgrEvent> = 600;

namespace {
struct SceneEar : Living {
    std::string heard;
    SceneEar() {
        for (int id = 520; id <= 532; ++id) {
            GlobalContext::sceneManager->mEvent.Reg(id, Delegate<void(int64_t)>([this, id](int64_t value) {
                                                        heard += std::string(NameOf(MgrEvent(id))) + "(" +
                                                                 std::to_string(value) + ") ";
                                                    }));
        }
    }
    std::string Take() { return std::exchange(heard, {}); }
};

PerformManager& Start() {
    StartClient();
    GlobalContext::Init(GlobalContext::ContextType::Update);
    Frame::Run(0.01);
    return *GlobalContext::performManager;
}
// Slow frames until something is taken away; how many it took.
int SlowFrames(EventEar& ear, SceneEar& scene, std::string& told) {
    for (int frames = 1; frames < 1000; ++frames) {
        Frame::Run(0.1);
        told = scene.Take() + ear.TakeHeard();
        if (!told.empty()) return frames;
    }
    return 0;
}
}

TEST(PerformManager, TakesAwayStepByStepWhatIsSlow) {
    SetTable("config", R"({"maxPlayer": 12, "lowFps": 20, "maxShowEffect": 5})");
    auto& perform = Start();
    EventEar ear({VxEventType::OnErrorCode, VxEventType::OnTitleHideStateChange, VxEventType::OnQualityyChange});
    SceneEar scene;
    perform.SetSetting(Setting::QUALITY_TYPE, 2);
    perform.SetSetting(Setting::PLAYER_COUNTS, 20);
    perform.DoLoad();
    perform.UpdateSetting(PerformManager::PlayerCount, 20);    // scripts may do this at the start
    Frame::Run(0.1, 60);    // loads are slow: that reduces nothing in the first scene
    perform.DoChangeAfter();
    EXPECT_EQ(PerformManager::MAX_EFFECT, 5);
    scene.Take();
    Frame::Run(0.02, 60);
    perform.DoChangeAfter();    // the first scene that isn't slow
    EXPECT_EQ(ear.TakeHeard(), "OnQualityyChange(2) ");
    EXPECT_EQ(perform.mMaxPlayer, 12);

    struct {
        const char* told;
        int frames;
    } steps[] = {{"OnMaxPlayerChange(7) OnQualityyChange(1) ", 0},
                 {"OnMaxPlayerChange(2) OnQualityyChange(0) ", 61},
                 {"OnMaxPlayerChange(0) ", 61},
                 {"OnEffectChange(0) OnErrorCode(-99) ", 61},
                 {"OnShowPetChange(0) ", 1},
                 {"OnTitleHideStateChange(0) ", 1},
                 {"OnErrorCode(-99) ", 61}};
    for (auto& step : steps) {
        std::string told;
        int frames = SlowFrames(ear, scene, told);
        EXPECT_EQ(told, step.told);
        if (step.frames) EXPECT_EQ(frames, step.frames) << step.told;
    }
    EXPECT_TRUE(perform.IsLowFps());
    EXPECT_EQ(perform.GetSetting(Setting::PLAYER_COUNTS, 0), 8);

    perform.DoEnterGame();
    perform.DoChangeAfter();    // still slow: it stays so in the next scene
    EXPECT_TRUE(perform.mLowState);
    EXPECT_EQ(perform.GetQuality(), 0);
    EXPECT_EQ(scene.Take(), "OnMaxPlayerChange(0) ");
    Frame::Run(0.05, 60);
    perform.DoChangeAfter();
    EXPECT_TRUE(!perform.mLowState && perform.mIsShowEffect && perform.mIsShowPet && perform.mIsShowTittle);
    EXPECT_EQ(ear.TakeHeard(), "OnQualityyChange(2) ");
    EXPECT_EQ(Quality::level(), 2);
    Frame::Run(0.05, 200);    // 20 a second is enough
    Time::scale = 0;
    Frame::Run(0.1, 200);    // a pause isn't slow
    EXPECT_EQ(ear.TakeHeard() + scene.Take(), "");
}

TEST(PerformManager, SetsTheQuality) {
    auto& perform = Start();
    EventEar ear({VxEventType::OnQualityyChange});
    auto* map = SceneObject::Create("map");
    auto* mid = SceneObject::Create("mid", &map->transform);
    auto* high = SceneObject::Create("high", &map->transform);
    Frame::Run(0.02, 60);
    perform.DoLoad();
    EXPECT_EQ(Quality::shaderMaxLod, 300);
    perform.DoChangeAfter();
    struct {
        int32_t asked, quality, lod;
        const char* told;
        bool isMid, isHigh;
    } cases[] = {{2, 2, 500, "OnQualityyChange(2) ", true, true},
                 {2, 2, 500, "", true, true},
                 {1, 1, 300, "OnQualityyChange(1) ", true, false},
                 {7, 0, 100, "OnQualityyChange(0) ", false, false},
                 {-1, 0, 100, "", false, false}};
    for (auto& c : cases) {
        perform.SetQuality(c.asked);
        EXPECT_EQ(perform.GetQuality(), c.quality);
        EXPECT_EQ(Quality::level(), c.quality);
        EXPECT_EQ(Quality::shaderMaxLod, c.lod);
        EXPECT_EQ(ear.TakeHeard(), c.told) << c.asked;
        EXPECT_EQ(mid->activeSelf(), c.isMid) << c.asked;
        EXPECT_EQ(high->activeSelf(), c.isHigh) << c.asked;
    }
}

TEST(PerformManager, TellsTheSceneOfChangedSettings) {
    auto& perform = Start();
    SceneEar scene;
    GlobalConstant::MAX_PLAYER = 30;
    struct {
        PerformManager::SettingType type;
        int32_t value;
        const char* told;
    } cases[] = {{PerformManager::IsOpenVoice, 1, "OnMusicChange(1) "},
                 {PerformManager::IsOpenSound, 0, "OnAudioChange(0) "},
                 {PerformManager::PlayerCount, 50, "OnMaxPlayerChange(50) "},
                 {PerformManager::IsShowEffect, 1, "OnEffectChange(1) "},
                 {PerformManager::IsShowPet, 1, "OnShowPetChange(1) "},
                 {PerformManager::IsSkillLosck, 1, "OnSkillLock(1) "},
                 {PerformManager::IsShowMonster, 0, "OnIsShowMonster(0) "},
                 {PerformManager::IsShowTittle, 1, ""}};
    for (auto& c : cases) {
        perform.UpdateSetting(c.type, c.value);
        EXPECT_EQ(scene.Take(), c.told) << c.type;
    }
    EXPECT_EQ(perform.mMaxPlayer, 30);
    EXPECT_TRUE(perform.CanShowPlayerEffect() && perform.CanShowPet() && !perform.GetShowMonster());
}

TEST(PerformManager, ShowsTheFrameRate) {
    StartClient();
    auto& perform = *GlobalContext::performManager;
    EventEar ear({VxEventType::OnFpsUpdate});
    perform.SetShowFpsInfo(true);
    perform.EffectChange(true);
    Frame::Run(0.02, 11);
    std::string text = ear.TakeHeard();
    EXPECT_TRUE(text.starts_with("OnFpsUpdate(fps:30 effect:1 value:")) << text;
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 1);
    GlobalContext::Init(GlobalContext::ContextType::Update);
    Frame::Run(0.02, 11);
    text = ear.TakeHeard();
    EXPECT_EQ(std::count(text.begin(), text.end(), '\n'), 3) << text;
}
