/*
 * Measures what it costs to move many sounds, once with 240 bare OpenAL sources and once with 300
 * AudioSource components through whole frames. Both take their positions from PlaceOf and use a
 * loopback device, which hands its mix to the program instead of a sound card. The define must
 * come before alext.h, because it makes that header declare the extension functions, among them
 * the one that opens the loopback device.
 */
#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <benchmark/benchmark.h>

#include <cmath>

#include "base/Clock.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int COUNT = 300, HEARD = 240;

struct Loopback {
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    ALCcontext* context = nullptr;
    Loopback() {
        Clock::Set(0, 0);
        // There is no hardware to take a format from, so a loopback context has to be told
        // channels, sample type and rate. The 0 ends the list.
        ALCint format[] = {
            ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT, ALC_FREQUENCY, 44100, 0};
        context = alcCreateContext(device, format);
        alcMakeContextCurrent(context);
    }
    ~Loopback() {
        // A context must not be current when it is destroyed, and the device can be closed only
        // after its contexts are gone.
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }
};

// Swings between -10 and 10 in x, over 20 rows in z: source 25 stands in row 5.
Vector3 PlaceOf(int i, int frame) { return {std::sin(float(i + frame) * 0.1f) * 10, 0, float(i % 20)}; }
}

static void MoveOpenAlSources(benchmark::State& state) {
    Loopback loopback;
    std::vector<ALuint> sources(HEARD);
    alGenSources(HEARD, sources.data());
    int frame = 0;
    for (auto _ : state) {
        ++frame;
        // Holds the changes back until alcProcessContext, so they are applied together.
        alcSuspendContext(loopback.context);
        for (int i = 0; i < HEARD; ++i) {
            Vector3 place = PlaceOf(i, frame);
            // OpenAL looks along negative z, hence the sign.
            alSource3f(sources[size_t(i)], AL_POSITION, place.x, place.y, -place.z);
            alSourcef(sources[size_t(i)], AL_GAIN, 1 / (1 + glm::length(place)));
        }
        alcProcessContext(loopback.context);
    }
    alDeleteSources(HEARD, sources.data());
}
BENCHMARK(MoveOpenAlSources)->Unit(benchmark::kMicrosecond);

static void MoveAudioSources(benchmark::State& state) {
    static auto& loopback = *new Loopback;    // never destroyed, since the engine keeps its voices
    (void)loopback;
    SceneObject::Create("ears")->AddComponent<AudioListener>();
    Asset<AudioClip> clip = Make<AudioClip>(1, 44100, size_t(44100), [] { return AudioClip::Samples(44100); });
    std::vector<AudioSource*> sources;
    for (int i = 0; i < COUNT; ++i) {
        auto* source = sources.emplace_back(SceneObject::Create("sound")->AddComponent<AudioSource>());
        source->set_clip(clip);
        // The clip lasts a second at 44,100 samples; without the loop the sources would fall
        // silent during the run.
        source->loop = true;
        source->spatialBlend = 1;
        source->Play();
    }
    int frame = 0;
    auto run = [&] {
        ++frame;
        for (int i = 0; i < COUNT; ++i) sources[size_t(i)]->transform().set_position(PlaceOf(i, frame));
        Frame::Run(0.01);
    };
    for (int i = 0; i < 100; ++i) run();
    int64_t before = allocations;
    for (auto _ : state) run();
    state.counters["allocations"] = double(allocations - before);
    Frame::Quit();
}
BENCHMARK(MoveAudioSources)->Unit(benchmark::kMicrosecond);
