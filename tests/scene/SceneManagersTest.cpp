#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <gtest/gtest.h>

#include <set>

#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/Shader.h"
#include "engine/objects/Input.h"
#include "engine/physics/Collider.h"
#include "engine/sound/AudioSource.h"
#include "engine/system/App.h"
#include "engine/system/VoiceSdk.h"
#include "flow/FlowManager.h"
#include "net/LoginManager.h"
#include "net/ProtoManager.h"
#include "platform/PerformManager.h"
#include "scene/AudioMgr.h"
#include "scene/LightMgr.h"
#include "scene/NewVoiceMgr.h"
#include "scene/SceneManager.h"
#include "scene/TouchMgr.h"
#include "support/Package.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
struct Stage {
    Package package;
    SceneManager* scene = nullptr;

    Stage() {
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::protoManager = ProtoManager::Instance();
        GlobalContext::loginManager = LoginManager::Instance();
        KeepAcrossScenes((GlobalContext::audioBgm = SceneObject::Create("AudioBgm")).get());
        GlobalContext::sceneManager = scene = SceneManager::Instance();
    }
    ~Stage() { Frame::Quit(); }
};
}

// A sound that was stopped or replaced while its clip was loading is never played.
TEST(AudioMgr, AStoppedSoundStaysSilentThoughItsClipArrives) {
    Stage stage;
    const char* sound = R"({"length": 1, "voices": [{"pitch": [140, 70], "volume": [0, 1, 0], "length": 1}]})";
    stage.package.Add("a", {{"Assets/Res/a.sound", sound}});
    stage.package.Add("b", {{"Assets/Res/b.sound", sound}});
    stage.package.Install();
    SetTable("sound", R"({"1":{"soundPath":"a.sound","isLoop":true},"2":{"soundPath":"b.sound","isLoop":true}})");
    AudioMgr audio(*stage.scene);
    audio.OnInit();
    auto playing = [] {
        for (int i = 0; i < 5; ++i) Frame::Run(0.01);
        SceneObject* channel = SceneObject::Find("AudioBgm/Audio_3");
        auto* source = channel ? channel->GetComponent<AudioSource>() : nullptr;
        return source && source->isPlaying();
    };
    stage.scene->SendEvent(MgrEvent::OnPlaySource, 3, 1);
    stage.scene->SendEvent(MgrEvent::OnStopSource, int64_t(3));
    EXPECT_FALSE(playing());
    stage.scene->SendEvent(MgrEvent::OnPlaySource, 3, 1);
    EXPECT_TRUE(playing());
    stage.scene->SendEvent(MgrEvent::OnStopSource, int64_t(3));
    EXPECT_FALSE(playing());
    audio.OnUninit();
}

TEST(AudioMgr, MusicWaitsForVoicesAndEndsWithItsScene) {
    Stage stage;
    const char* sound = R"({"length": 9, "voices": [{"pitch": [140, 70], "volume": [0, 1, 0], "length": 9}]})";
    stage.package.Add("a", {{"Assets/Res/a.sound", sound}});
    stage.package.Install();
    SetTable("sound", R"({"1":{"soundPath":"a.sound"}})");
    Frame::Run(0.01);
    AudioMgr& audio = *stage.scene->mAudioMgr;
    auto isPlaying = [&] {
        for (int i = 0; i < 5; ++i) Frame::Run(0.01), audio.OnLoop();
        return GlobalContext::audioBgm->GetComponent<AudioSource>()->isPlaying();
    };
    auto tell = [&](MgrEvent event, int64_t value) { stage.scene->SendEvent(event, value); };
    tell(MgrEvent::OnPlayLoginBgm, 1);
    EXPECT_TRUE(isPlaying());
    tell(MgrEvent::OnMusicPause, 1);
    EXPECT_FALSE(isPlaying());
    tell(MgrEvent::OnMusicChange, 0);
    tell(MgrEvent::OnMusicPause, 0);    // while music is switched off
    EXPECT_FALSE(isPlaying());
    tell(MgrEvent::OnMusicChange, 1);
    tell(MgrEvent::OnPlayLoginBgm, 1);
    EXPECT_TRUE(isPlaying());

    audio.OnBefore();
    tell(MgrEvent::OnPlayLoginBgm, 1);
    audio.OnBefore();    // while it loads
    EXPECT_FALSE(isPlaying());
}

TEST(AudioMgr, MusicPlaysOnWhileTheNextIsMade) {
    struct Device {
        ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
        ALCint format[7] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                            ALC_SHORT_SOFT,           ALC_FREQUENCY,   44100};
        ALCcontext* context = alcCreateContext(device, format);
        Device() { alcMakeContextCurrent(context); }
        ~Device() {
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(context);
            alcCloseDevice(device);
        }
    } device;
    Stage stage;
    for (std::string name : {"a", "b", "c", "d"})
        stage.package.Add(name, {{"Assets/Res/" + name + ".sound", R"({"length": 9, "voices": [{"pitch": 140}]})"}});
    stage.package.Install();
    SetTable("sound", R"({"1":{"soundPath":"a.sound"},"2":{"soundPath":"b.sound"},
                          "3":{"soundPath":"c.sound"},"4":{"soundPath":"d.sound"}})");
    Frame::Run(0.01);
    auto& music = *GlobalContext::audioBgm->GetComponent<AudioSource>();
    auto play = [&](int64_t sound) { stage.scene->SendEvent(MgrEvent::OnPlayLoginBgm, sound); };
    // Runs some frames; returns in how many of them music was heard, and which tunes.
    auto hear = [&](int frames) {
        std::pair<int, std::set<AudioClip*>> heard;
        for (int i = 0; i < frames; ++i) {
            Frame::Run(0.01);
            if (!music.isPlaying() || !music.clip()->Prepare()) continue;
            ++heard.first;
            heard.second.insert(music.clip().get());
        }
        return heard;
    };
    play(1);
    hear(9);
    play(2);
    hear(1);
    play(3);    // while the second is made, which is never heard
    auto [frames, tunes] = hear(9);
    EXPECT_EQ(frames, 9);
    EXPECT_EQ(tunes.size(), 2u);
    play(4);
    hear(1);
    stage.scene->mAudioMgr->StopMusic();
    EXPECT_EQ(hear(9).first, 0);
}

TEST(LightMgr, TheLightOfTheEntitiesTurnsWithTheCamera) {
    Stage stage;
    auto* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->AddComponent<Camera>();
    camera->transform.set_rotation(LookRotation({1, -1, 0}));
    auto light = [](std::initializer_list<std::string_view> layers) {
        auto* light = SceneObject::Create("light")->AddComponent<Light>();
        light->cullingMask = LayerMask(layers);
        return light;
    };
    Light *sun = light({"Default"}), *first = light({"Entity"}), *ground = light({"GroundNormal"}),
          *last = light({"Entity", "GroundNormal"});
    LightMgr lights(*stage.scene);
    lights.OnAfter();
    lights.OnLoop();
    EXPECT_EQ(last->transform().rotation(), camera->transform.rotation());
    for (Light* other : {sun, first, ground}) EXPECT_EQ(other->transform().rotation(), Quaternion());
    EXPECT_FALSE(ground->enabled());

    EXPECT_FALSE(Shader::IsKeywordEnabled("HERO_POINT_LIGHT"));
    lights.mHeroPointLight = sun;
    lights.OnLoop();
    EXPECT_TRUE(Shader::IsKeywordEnabled("HERO_POINT_LIGHT"));
    EXPECT_FLOAT_EQ(Shader::globals.GetFloat("_HeroLightRangeSq"), 100);
    DestroyNow(&sun->object());
    lights.OnLoop();
    EXPECT_FALSE(Shader::IsKeywordEnabled("HERO_POINT_LIGHT"));
}

TEST(TouchMgr, TellsTapsFromDrags) {
    Stage stage;
    Input::Attach();
    auto* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->AddComponent<Camera>();
    camera->transform.set_rotation(LookRotation({0, -1, 0.01f}));
    camera->transform.set_position({0, 10, 0});
    auto* ground = SceneObject::Create("ground");
    ground->set_layer(Layer("Ground"));
    ground->AddComponent<BoxCollider>()->set_size({100, 1, 100});
    TouchMgr touch(*stage.scene);
    int taps = 0;
    auto onGround = Delegate<void(ValueList)>([&](ValueList) { ++taps; });
    stage.scene->AddEvent(MgrEvent::OnTouchGround, onGround);
    auto click = [&](float slide, double seconds) {
        Input::MoveMouse({100, 100});
        Input::SetMouse(0, true);
        Frame::Run(0.01);
        touch.OnLoop();
        Input::MoveMouse({100 + slide, 100});
        Frame::Run(seconds);
        touch.OnLoop();
        Input::SetMouse(0, false);
        Frame::Run(0.01);
        touch.OnLoop();
        return std::exchange(taps, 0);
    };
    EXPECT_EQ(click(49, 0.1), 1);
    EXPECT_EQ(click(51, 0.1), 0);
    EXPECT_EQ(click(0, 1.1), 0);
    Input::MoveMouse({100, -1e6f});    // away from the ground: on a desktop the mouse doesn't follow a finger
    for (auto phase : {TouchPhase::Began, TouchPhase::Ended}) {
        Input::SetTouch(0, phase, {100, 100});
        Frame::Run(0.01);
        touch.OnLoop();
    }
    EXPECT_EQ(std::exchange(taps, 0), 1);
    touch.SetLock(true);
    EXPECT_EQ(click(0, 0.1), 0);
}

TEST(TouchMgr, DragsWithOneFingerAndZoomsWithTwo) {
    Stage stage;
    Input::Attach();
    TouchMgr touch(*stage.scene);
    float drag = 0, zoom = 0;
    auto onDrag = Delegate<void(float, float, float)>([&](float x, float, float) { drag += x; });
    auto onZoom = Delegate<void(ValueList)>([&](ValueList args) { zoom += args[0].ToFloat(); });
    stage.scene->AddEvent(MgrEvent::OnTouchDrag, onDrag);
    stage.scene->AddEvent(MgrEvent::OnTouchZoom, onZoom);
    auto pass = [&] { Frame::Run(0.01), touch.OnLoop(); };

    Input::MoveMouse({100, 100});
    Input::SetMouse(0, true);
    pass();
    Input::MoveMouse({130, 100});
    pass();
    EXPECT_FLOAT_EQ(drag, 30);
    Input::SetMouse(0, false);
    Frame::Run(0.01);    // while the scene changes, TouchMgr isn't called
    Input::MoveMouse({500, 100});
    pass();
    EXPECT_FLOAT_EQ(drag, 30) << "no button is held";
    Input::TurnWheel({0, 1});
    pass();
    EXPECT_GT(std::exchange(zoom, 0.0f), 0);

    App::platform = Platform::Android;
    Input::SetTouch(3, TouchPhase::Began, {100, 100});
    Input::SetTouch(5, TouchPhase::Began, {200, 100});
    pass();
    Input::SetTouch(5, TouchPhase::Moved, {230, 100});
    pass();
    EXPECT_FLOAT_EQ(std::exchange(zoom, 0.0f), 30);
    Input::SetTouch(3, TouchPhase::Ended, {100, 100});
    pass();
    Input::SetTouch(5, TouchPhase::Moved, {300, 100});
    pass();
    EXPECT_FLOAT_EQ(zoom, 0) << "one finger is left, and it has to press anew";
    EXPECT_FLOAT_EQ(drag, 30);
}

// A recorded file is kept until it was sent. Playing a message pauses the music until the message ends.
TEST(NewVoiceMgr, SendsAndPlaysMessages) {
    Stage stage;
    SetTable("config", R"({"isOpenVoice": true, "voiceAppId": "7"})");
    VoiceRecorder sdk;
    NewVoiceMgr voice(*stage.scene);
    voice.OnInit();
    stage.scene->SendEvent(MgrEvent::OnHeroCreate, int64_t(5));
    ASSERT_TRUE(voice.IsOpen());
    std::string told;
    auto onMessage = Delegate<void(ValueList)>([&](ValueList args) { told = args[0].text() + args[2].text(); });
    stage.scene->AddEvent(MgrEvent::OnVoiceMessage, onMessage);
    EXPECT_TRUE(voice.StarRecording());
    EXPECT_FALSE(voice.StarRecording());
    voice.StopRecording();
    for (int i = 0; i < 4; ++i) voice.OnLoop();
    EXPECT_EQ(told, "message1hello");

    std::string music;
    auto onPause = Delegate<void(int64_t)>([&](int64_t isPaused) { music += isPaused ? "pause " : "play "; });
    stage.scene->AddEvent(MgrEvent::OnMusicPause, onPause);
    voice.DownLoadRecordedFile("another");
    voice.DownLoadRecordedFile("another");
    voice.OnLoop();
    EXPECT_EQ(music, "pause ");
    voice.OnLoop();
    EXPECT_EQ(music, "pause play ");
    voice.OnUninit();
}

TEST(NewVoiceMgr, OnlyRecordingsThatWereSentAreDeleted) {
    Stage stage;
    SetTable("config", R"({"isOpenVoice": true, "voiceAppId": "7"})");
    VoiceRecorder sdk;
    NewVoiceMgr voice(*stage.scene);
    voice.OnInit();
    stage.scene->SendEvent(MgrEvent::OnHeroCreate, int64_t(5));
    voice.DownLoadRecordedFile("another");
    for (int i = 0; i < 2; ++i) {
        voice.StarRecording();
        voice.StopRecording();
        voice.OnLoop();
    }
    std::string left;    // the first has been sent, the second is being sent
    for (auto& file : ListFiles(App::dataPath + "/../Voice", true)) left += FileNameOf(file) + " ";
    EXPECT_EQ(left, "record_0.silk record_2.silk ");
    voice.OnUninit();
}

TEST(NewVoiceMgr, AnswersMayComeLateOrNever) {
    Stage stage;
    SetTable("config", R"({"isOpenVoice": true, "voiceAppId": "7"})");
    VoiceRecorder sdk;
    NewVoiceMgr voice(*stage.scene);
    voice.OnInit();
    auto enter = [&] { stage.scene->SendEvent(MgrEvent::OnHeroCreate, int64_t(5)); };
    enter();
    std::string music;
    auto onPause = Delegate<void(int64_t)>([&](int64_t isPaused) { music += isPaused ? "pause " : "play "; });
    stage.scene->AddEvent(MgrEvent::OnMusicPause, onPause);
    auto after = [&](int frames) {
        while (frames-- > 0) voice.OnLoop();
        return std::exchange(music, {});
    };
    voice.PlayRecordedFile("a");
    voice.PlayRecordedFile("b");
    sdk.onPlay(0, "a");
    EXPECT_EQ(music, "pause play pause ") << "the end of the first is not that of the second";
    EXPECT_EQ(after(1), "pause play pause play ");

    sdk.code = 1;
    voice.DownLoadRecordedFile("message");
    EXPECT_EQ(after(2), "");
    sdk.code = 0;
    voice.DownLoadRecordedFile("message");
    EXPECT_EQ(after(2), "pause play ") << "who failed can be asked for again";

    voice.DownLoadRecordedFile("another");
    voice.StarRecording();
    voice.OnUninit();    // as a reconnect does
    EXPECT_EQ(sdk.calls.back(), "CancelRecording()");
    voice.OnInit();
    enter();
    EXPECT_EQ(after(2), "") << "nobody waits for it any more";
    EXPECT_TRUE(voice.StarRecording());
    voice.OnUninit();
}
