#include "engine/sound/AudioMixer.h"

#include <AL/alc.h>

#include <algorithm>
#include <functional>

#include "engine/objects/Frame.h"
#include "engine/objects/Transform.h"
#include "engine/sound/AudioDevice.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/AudioVoice.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float KEEP = 1.25f;         // a sound loses its voice only to one that is this many times as loud
    constexpr double JUST_BEGUN = 0.1;    // seconds; such a sound is heard from its very beginning
    size_t maxVoices = 240;               // OpenAL has 256, and videos need some
    size_t madeVoices = 0;
    bool isAsleep = false;
    // The frame in which the program woke; the time asleep is in its length or in the next one's.
    int64_t wokeIn = -2;

    struct Heard {
        AudioVoice::Tone tone;
        float rank = 0;    // the fainter ones come last; 0: silent
    };
    auto& playing = *new std::vector<AudioSource*>;
    auto& heard = *new std::vector<Heard>;    // of each of these, in the same order
    auto& ranks = *new std::vector<std::pair<float, size_t>>;
    auto& freeVoices = *new std::vector<std::shared_ptr<AudioVoice>>;
    auto& ending = *new std::vector<std::shared_ptr<AudioVoice>>;

    struct Ears {
        Vector3 place;
        glm::mat3 toThem;
    };

    AudioVoice::Tone ToneOf(const AudioSource& source, const Ears* ears) {
        AudioVoice::Tone tone;
        tone.volume = std::clamp(source.volume, 0.0f, 1.0f);
        tone.pitch = std::max(source.pitch, 0.0f);
        tone.loops = source.loop;
        float blend = std::min(source.spatialBlend, 1.0f);
        if (!ears || !(blend > 0)) return tone;
        tone.place = ears->toThem * (source.transform().position() - ears->place);
        tone.near = std::max(source.minDistance, 0.001f);
        tone.far = std::max(source.maxDistance, tone.near);
        tone.fading = blend;
        if (blend < 1) tone.radius = glm::length(tone.place) * (1 - blend) / blend;
        return tone;
    }

    std::shared_ptr<AudioVoice> TakeVoice() {
        std::shared_ptr<AudioVoice> voice;
        if (!freeVoices.empty()) {
            voice = std::move(freeVoices.back());
            freeVoices.pop_back();
        } else if (madeVoices < maxVoices) {
            voice = std::make_shared<AudioVoice>();
            if (voice->isValid()) ++madeVoices;
            else {
                voice = nullptr;
                maxVoices = madeVoices;
            }
        }
        return voice;
    }
}

double AudioMixer::now() {
    static double time = 0, counted = 0;
    double passed = Time::realtime() - std::exchange(counted, Time::realtime());
    if (!isAsleep && Time::frame() > wokeIn + 1) time += passed;
    return time;
}

void AudioMixer::Pause(bool isPaused) {
    if (std::exchange(isAsleep, isPaused) == isPaused) return;
    if (!isPaused) wokeIn = Time::frame();
    else {
        for (AudioSource* source : playing) Silence(*source);
        for (auto& voice : ending) voice->Stop();
    }
}

void AudioMixer::Add(AudioSource& source) {
    static const bool hasJoined = (Frame::Add(Frame::DRAW, Step), true);
    (void)hasJoined;
    source.mRun.index = playing.size();
    playing.push_back(&source);
}

void AudioMixer::Remove(AudioSource& source) {
    Silence(source);
    playing[source.mRun.index] = playing.back();
    playing[source.mRun.index]->mRun.index = source.mRun.index;
    playing.pop_back();
}

void AudioMixer::Silence(AudioSource& source) {
    if (!source.mRun.voice) return;
    source.mRun.voice->Stop();
    freeVoices.push_back(std::move(source.mRun.voice));
}

void AudioMixer::LetEnd(AudioSource& source) {
    if (source.mRun.voice && !source.mRun.voice->hasLooped()) ending.push_back(std::move(source.mRun.voice));
    Remove(source);
}

void AudioMixer::Step() {
    double now = AudioMixer::now();
    const Transform* listener = AudioListener::Ears();    // asked in each frame: it remembers the main camera
    if (isAsleep || (playing.empty() && ending.empty())) return;
    bool isOn = AudioDevice::IsOn();
    for (size_t i = playing.size(); i-- > 0;) playing[i]->Advance(now, isOn);
    if (!isOn) return;

    std::erase_if(ending, [](auto& voice) {
        if (!voice->HasEnded()) return false;
        voice->Stop();
        freeVoices.push_back(std::move(voice));
        return true;
    });
    ALCcontext* context = alcGetCurrentContext();
    alcSuspendContext(context);    // all changes at once
    Listen(now, listener);
    alcProcessContext(context);
}

void AudioMixer::Listen(double now, const Transform* listener) {
    Ears ears;
    if (listener) ears = {listener->position(), glm::mat3_cast(glm::inverse(listener->rotation()))};
    heard.clear();
    for (AudioSource* source : playing) {
        const AudioVoice::Tone tone = ToneOf(*source, listener ? &ears : nullptr);
        heard.push_back({tone, source->IsSounding(now) ? tone.Heard() * (source->mRun.voice ? KEEP : 1) : 0});
    }
    std::pair<float, size_t> least{0, 0};
    if (playing.size() > maxVoices) {
        ranks.clear();
        for (size_t i = 0; i < heard.size(); ++i) ranks.push_back({heard[i].rank, i});
        auto last = ranks.begin() + std::ptrdiff_t(maxVoices) - 1;
        std::nth_element(ranks.begin(), last, ranks.end(), std::greater());
        least = *last;
    }
    auto isHeard = [&](size_t i) { return heard[i].rank > 0 && std::pair(heard[i].rank, i) >= least; };
    for (size_t i = 0; i < playing.size(); ++i)
        if (!isHeard(i)) Silence(*playing[i]);
    for (size_t i = 0; i < playing.size(); ++i) {
        if (!isHeard(i)) continue;
        AudioSource& source = *playing[i];
        if (source.mRun.voice) source.mRun.voice->Update(heard[i].tone);
        else if ((source.mRun.voice = TakeVoice()))
            source.mRun.voice->Start(*source.mClip, source.mRun.time < JUST_BEGUN ? 0 : source.mRun.time,
                                     heard[i].tone);
    }
}

}
