/*
 * Checks when sounds play and end, and how loud they come out at each ear. AudioSourceTest sets
 * the clock back and looks only at the state of the sources, while AudioLoopTest adds an OpenAL
 * loopback device whose output Listen renders and measures. Listen runs a frame and then renders
 * the same span of sound, so game time and audio time advance together without waiting for real
 * time. The macro must come before alext.h, which otherwise declares no prototypes for the
 * loopback functions.
 */
#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <gtest/gtest.h>

#include <numbers>
#include <numeric>

#include "base/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/AudioStream.h"

using namespace Orvane;

namespace {
constexpr int RATE = 44100;
constexpr double STEP = 0.02;

// At 441 Hz one wave takes exactly 100 samples, so sample 25 hits the peak of 20000. That is 20000
// / 32768 = 0.61 of full scale, the loudest value expected further down.
AudioClip::Samples Tone(double seconds) {
    AudioClip::Samples samples(size_t(seconds * RATE));
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = int16_t(20000 * std::sin(2 * std::numbers::pi * 441 * double(i) / RATE));
    return samples;
}
// The length is given up front and the samples come from the function later, so both must use the
// same seconds * RATE.
Asset<AudioClip> MakeClip(double seconds) {
    return Make<AudioClip>(1, RATE, size_t(seconds * RATE), [seconds] { return Tone(seconds); });
}

// A mono WAV file.
std::shared_ptr<const std::string> Recording(const AudioClip::Samples& samples) {
    // Takes the lowest bytes of the value in memory order, which suits WAV on a little-endian
    // machine.
    auto number = [](uint32_t value, size_t size) { return std::string(reinterpret_cast<char*>(&value), size); };
    auto bytes = uint32_t(samples.size() * 2);
    // The size after RIFF leaves out the first 8 of the 44 header bytes, hence 36 + bytes.
    std::string file = "RIFF" + number(36 + bytes, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
                       number(RATE, 4) + number(RATE * 2, 4) + number(2, 2) + number(16, 2) + "data" + number(bytes, 4);
    file.append(reinterpret_cast<const char*>(samples.data()), bytes);
    return std::make_shared<const std::string>(file);
}

AudioSource& Add(const Asset<AudioClip>& clip, const Vector3& place = {}) {
    auto* source = SceneObject::Create("sound")->AddComponent<AudioSource>();
    source->transform().set_position(place);
    source->set_clip(clip);
    return *source;
}

struct AudioSourceTest : testing::Test {
    AudioSourceTest() { Clock::Set(0, 0); }
};

// Hears what would come out of the sound card.
struct AudioLoopTest : AudioSourceTest {
    // A loopback device mixes only when asked for samples, so the tests decide how much sound
    // passes.
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    ALCcontext* context = nullptr;
    struct Heard {
        double left = 0, right = 0;    // the loudest
        int silent = 0;                // the longest silence, in samples
    };

    AudioLoopTest() {
        // Channels, type and rate must match the buffer that Listen hands over. HRTF is off
        // because it would let a sound on the left reach the right ear as well, where the tests
        // expect 0.
        ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                           ALC_STEREO_SOFT,
                           ALC_FORMAT_TYPE_SOFT,
                           ALC_SHORT_SOFT,
                           ALC_FREQUENCY,
                           RATE,
                           ALC_HRTF_SOFT,
                           ALC_FALSE,
                           0};
        context = alcCreateContext(device, format);
        alcMakeContextCurrent(context);
        SceneObject::Create("ears")->AddComponent<AudioListener>();
    }
    ~AudioLoopTest() override {
        // The engine quits while the context is still current. After that the context must be
        // released before it is destroyed, and destroyed before its device closes.
        Frame::Quit();
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }
    Heard Listen(double seconds, double step = STEP) {
        Heard heard;
        int silent = 0;
        for (double t = 0; t < seconds; t += step) {
            Frame::Run(step);
            // A step of 0.02 gives 882 pairs of left and right, so 1764 values.
            std::vector<int16_t> out(size_t(RATE * step) * 2);
            alcRenderSamplesSOFT(device, out.data(), ALCsizei(out.size() / 2));
            for (size_t i = 0; i < out.size(); i += 2) {
                heard.left = std::max(heard.left, std::abs(out[i]) / 32768.0);
                heard.right = std::max(heard.right, std::abs(out[i + 1]) / 32768.0);
                // The count runs on across frames, so a gap between two buffers shows up too. A
                // full tone crosses zero for a single sample, as the next is already near 1256, so
                // playing sound gives runs of about 1.
                silent = std::abs(out[i]) + std::abs(out[i + 1]) < 50 ? silent + 1 : 0;
                heard.silent = std::max(heard.silent, silent);
            }
        }
        return heard;
    }
};
}

TEST_F(AudioSourceTest, TimeAloneEndsASound) {
    auto clip = MakeClip(1);
    // A source that never plays keeps the -1 that ends starts with. Play on a playing source
    // begins at 0 again, while set_time before the first Play is kept.
    struct {
        const char* what;
        std::function<void(AudioSource&)> play;
        double end;    // 0: never
    } cases[] = {
        {"plain", [](AudioSource& s) { s.Play(); }, 1},
        {"delayed", [](AudioSource& s) { s.PlayDelayed(0.5f); }, 1.5},
        {"twice as fast", [](AudioSource& s) { s.Play(), s.pitch = 2; }, 0.5},
        {"from its middle", [](AudioSource& s) { s.set_time(0.5f), s.Play(); }, 0.5},
        {"begun anew", [](AudioSource& s) { s.Play(), s.set_time(0.5f), s.Play(); }, 1},
        {"looping", [](AudioSource& s) { s.Play(), s.loop = true; }, 0},
        {"paused and resumed", [](AudioSource& s) { s.PlayDelayed(0.5f), s.Pause(), s.UnPause(); }, 1.5},
        {"of another clip", [](AudioSource& s) { s.Play(), s.set_clip(MakeClip(9)); }, -1},
        {"asleep", [](AudioSource& s) { s.set_enabled(false), s.Play(); }, -1},
    };
    std::vector<AudioSource*> sources;
    for (auto& c : cases) c.play(*sources.emplace_back(&Add(clip)));
    std::vector<double> ends(sources.size(), -1);
    // The step of 0.125 is exact in binary, and the tolerance of 0.13 allows one step of error.
    for (double t = 0; t < 3; t += 0.125) {
        for (size_t i = 0; i < sources.size(); ++i)
            if (sources[i]->isPlaying()) ends[i] = t + 0.125;
        Frame::Run(0.125);
    }
    for (size_t i = 0; i < sources.size(); ++i)
        if (cases[i].end != 0) EXPECT_NEAR(ends[i], cases[i].end, 0.13) << cases[i].what;
        else EXPECT_TRUE(sources[i]->isPlaying()) << cases[i].what;
}

TEST_F(AudioSourceTest, PauseKeepsTheTimeAndStopDoesNot) {
    AudioSource& source = Add(MakeClip(2));
    source.Play();
    source.pitch = NAN;    // a script has divided by 0
    Frame::Run(0.5);
    source.pitch = 1;
    // 0.5 times 3 is the whole 1.5 found below, so the half second with a NaN pitch must neither
    // move the time nor spoil it for good.
    Frame::Run(0.5, 3);
    source.Pause();
    EXPECT_FALSE(source.isPlaying());
    Frame::Run(5);
    EXPECT_FLOAT_EQ(source.time(), 1.5);
    // After Pause, Play goes on from the kept time instead of beginning anew.
    source.Play();
    EXPECT_FLOAT_EQ(source.time(), 1.5);
    source.Stop();
    EXPECT_EQ(source.time(), 0);
    source.UnPause();
    EXPECT_FALSE(source.isPlaying());
}

TEST_F(AudioLoopTest, SoundsComeFromTheirPlace) {
    struct {
        const char* what;
        Vector3 place;
        float blend;
        double left, right;
    } cases[] = {
        {"everywhere", {-50, 0, 0}, 0, 0.36, 0.36}, {"left", {-1, 0, 0}, 1, 0.61, 0},
        {"right", {1, 0, 0}, 1, 0, 0.61},           {"in front", {0, 0, 1}, 1, 0.36, 0.36},
        {"twice as far", {2, 0, 0}, 1, 0, 0.3},     {"at its farthest", {0, 0, 999}, 1, 0.036, 0.036},
    };
    for (auto& c : cases) {
        AudioSource& source = Add(MakeClip(1), c.place);
        source.spatialBlend = c.blend;
        // The last case lies at 999 but counts as 10 away: 0.36 / 10 = 0.036.
        source.maxDistance = 10;
        source.Play();
        Heard heard = Listen(0.5);
        EXPECT_NEAR(heard.left, c.left, 0.03) << c.what;
        EXPECT_NEAR(heard.right, c.right, 0.03) << c.what;
        DestroyNow(&source.object());
        // Lets the destroyed sound die away before the next case is measured.
        Listen(0.1);
    }
}

// Each clip's samples are made only when it is first played, and arrive a frame later.
TEST_F(AudioLoopTest, ShortSoundsAreHeardAtFewFramesASecond) {
    for (float delay : {0.0f, 0.05f}) {
        // The sound is shorter than one frame of 0.15, and with the delay it starts and ends
        // within the first, yet it must be heard.
        Add(MakeClip(0.1)).PlayDelayed(delay);
        EXPECT_GT(Listen(1, 0.15).left, 0.3) << delay;
    }
}

TEST_F(AudioLoopTest, ALoopThatIsSwitchedOffEndsWithItsRound) {
    struct {
        Asset<AudioClip> clip;
        float from;
        double off;    // seconds until it is switched off; its round ends at 0.29 or 0.31
    } cases[] = {{MakeClip(0.29), 0, 0.24},
                 {MakeClip(0.29), 0, 0.28},
                 {Make<AudioClip>(Recording(Tone(11))), 10.69f, 0.24},
                 {Make<AudioClip>(Recording(Tone(11))), 10.69f, 0.28}};
    for (auto& c : cases) {
        AudioSource& source = Add(c.clip);
        source.loop = true;
        source.set_time(c.from);
        source.Play();
        // Listen runs whole steps, so 0.23 becomes 12 steps, or 0.24. Taking off 0.01 keeps
        // rounding in the summed steps from adding another.
        EXPECT_GT(Listen(c.off - 0.01).left, 0.3);
        source.loop = false;
        Listen(0.2);
        EXPECT_FALSE(source.isPlaying());
        EXPECT_LT(Listen(0.2).left, 0.001) << &c - cases;
    }
}

TEST_F(AudioLoopTest, FarSoundsStayFaintWhileTheMainCameraIsOff) {
    DestroyNow(SceneObject::Find("ears"));
    auto* camera = SceneObject::Create("eye")->AddComponent<Camera>();
    camera->object().tag = "MainCamera";
    AudioSource& source = Add(MakeClip(1), {0, 0, 60});
    source.spatialBlend = 1;
    source.Play();
    EXPECT_LT(Listen(0.2).left, 0.01);
    camera->set_enabled(false);
    // 0.36 / 60 is 0.006, so the limit only passes a sound that is still weakened by its distance.
    EXPECT_LT(Listen(0.2).left, 0.01);
}

TEST_F(AudioLoopTest, StreamsKeepToTheirPitch) {
    AudioStream stream(RATE);
    stream.set_pitch(2);
    stream.Push(Tone(1));    // half a second, since it is stereo
    EXPECT_GT(Listen(0.2).left, 0.3);
    // At pitch 2 the half second lasts 0.25, which ends within this stretch.
    Listen(0.1);
    EXPECT_LT(Listen(0.2).left, 0.001);
}

TEST_F(AudioLoopTest, AllIsSilentWhileTheProgramSleepsAndGoesOnWhereItWas) {
    AudioSource &music = Add(Make<AudioClip>(Recording(Tone(11)))), &sound = Add(MakeClip(1)), &late = Add(MakeClip(1));
    music.Play();
    sound.Play();
    late.PlayDelayed(1);
    EXPECT_GT(Listen(0.5).left, 0.3);
    float time = sound.time();

    Frame::Pause(true);
    Listen(0.1);    // fades out
    EXPECT_LT(Listen(0.5).left, 0.001);
    Frame::Pause(false);
    Frame::Run(3600);    // the system let nothing run meanwhile
    // Had the 3600 seconds counted, all three would be over. The late one still has half of its
    // delay to go, so its time stays 0.
    EXPECT_TRUE(music.isPlaying() && sound.isPlaying() && late.isPlaying());
    EXPECT_NEAR(sound.time(), time, 0.05);
    EXPECT_EQ(late.time(), 0);
    EXPECT_GT(Listen(0.4).left, 0.3);
    EXPECT_NEAR(music.time(), 0.9, 0.05);
    Listen(0.3);
    EXPECT_FALSE(sound.isPlaying());
}

TEST_F(AudioLoopTest, TheLoudestOfTooManyAreHeard) {
    std::vector<AudioSource*> faint;
    auto clip = MakeClip(2);
    for (int i = 0; i < 300; ++i) {
        AudioSource& source = *faint.emplace_back(&Add(clip));
        source.volume = 0.0001f;
        source.Play();
    }
    // Even all 300 in step reach at most 300 * 0.0001 * 0.61 = 0.018.
    EXPECT_LT(Listen(0.2).left, 0.1);
    AudioSource& loud = Add(MakeClip(0.5));
    loud.Play();
    EXPECT_GT(Listen(0.2).left, 0.3);
    // Time goes on for sources that are too faint to be given a voice.
    for (AudioSource* source : faint) EXPECT_NEAR(source->time(), 0.4, 0.05);
}

TEST_F(AudioLoopTest, LongRecordingsPlayWithoutAGap) {
    AudioSource& source = Add(Make<AudioClip>(Recording(Tone(11))));
    EXPECT_NEAR(source.clip()->length(), 11, 0.01);
    source.loop = true;
    source.set_time(10.5f);
    source.Play();
    // Keeps the silence before the first samples arrive out of the measurement below.
    Listen(0.1);
    Heard heard = Listen(2);    // across its end
    EXPECT_GT(heard.left, 0.3);
    // 20 samples are less than half a millisecond. The tone has 11 * 441 whole waves, so its end
    // joins its start smoothly.
    EXPECT_LT(heard.silent, 20);
    source.Stop();
    Listen(0.1);
    EXPECT_LT(Listen(0.1).left, 0.001);
}
