#include "engine/sound/AudioStream.h"

#include <AL/al.h>

#include <algorithm>
#include <vector>

#include "engine/sound/AudioDevice.h"

namespace Orvane {

struct AudioStream::Source {
    ALuint id = 0;
    std::vector<ALuint> free;
    bool isPaused = false;

    void TakeBack() {
        ALint done = 0;
        alGetSourcei(id, AL_BUFFERS_PROCESSED, &done);
        for (; done > 0; --done) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(id, 1, &buffer);
            free.push_back(buffer);
        }
    }
};

AudioStream::AudioStream(int rate) : mRate(rate) {
    if (!AudioDevice::IsOn()) return;
    mSource = std::make_unique<Source>();
    alGenSources(1, &mSource->id);
}

AudioStream::~AudioStream() {
    if (!mSource) return;
    Clear();
    alDeleteSources(1, &mSource->id);
    alDeleteBuffers(ALsizei(mSource->free.size()), mSource->free.data());
}

void AudioStream::Push(std::span<const int16_t> samples) {
    if (!mSource || samples.empty()) return;
    mSource->TakeBack();
    ALuint buffer = 0;
    if (mSource->free.empty()) alGenBuffers(1, &buffer);
    else {
        buffer = mSource->free.back();
        mSource->free.pop_back();
    }
    alBufferData(buffer, AL_FORMAT_STEREO16, samples.data(), ALsizei(samples.size_bytes()), mRate);
    alSourceQueueBuffers(mSource->id, 1, &buffer);
    if (!mSource->isPaused) Resume();
}

void AudioStream::Pause() {
    if (!mSource) return;
    mSource->isPaused = true;
    alSourcePause(mSource->id);
}

void AudioStream::Resume() {
    if (!mSource) return;
    mSource->isPaused = false;
    ALint state = 0;
    alGetSourcei(mSource->id, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) alSourcePlay(mSource->id);
}

void AudioStream::Clear() {
    if (!mSource) return;
    alSourceStop(mSource->id);
    mSource->TakeBack();
}

void AudioStream::set_volume(float volume) {
    if (mSource) alSourcef(mSource->id, AL_GAIN, volume);
}

void AudioStream::set_pitch(float pitch) {
    if (mSource) alSourcef(mSource->id, AL_PITCH, std::max(pitch, 0.0f));
}

}
