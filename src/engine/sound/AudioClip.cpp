#include "engine/sound/AudioClip.h"

#include <AL/al.h>

#include "engine/sound/AudioDecoder.h"
#include "engine/sound/AudioDevice.h"
#include "engine/system/Background.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    constexpr int64_t MAX_KEPT = 10;    // seconds; longer recordings would take too much memory as samples
}

AudioBuffer::AudioBuffer(int channels, int rate, const std::vector<int16_t>& samples) {
    AudioDevice::Call([&] {
        alGenBuffers(1, &mId);
        alBufferData(mId, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     ALsizei(samples.size() * sizeof(int16_t)), rate);
    });
}
AudioBuffer::~AudioBuffer() {
    AudioDevice::Call([&] { alDeleteBuffers(1, &mId); });
}

AudioClip::AudioClip(int channels, int rate, size_t frames, std::function<Samples()> make)
    : mChannels(channels), mRate(rate), mFrames(frames), mMake(std::move(make)) {}

AudioClip::AudioClip(std::shared_ptr<const std::string> file) {
    AudioDecoder decoder(file);
    mChannels = decoder.channels();
    mRate = decoder.rate();
    mFrames = size_t(decoder.frames());
    if (decoder.frames() > MAX_KEPT * mRate) {
        mRecording = std::move(file);
        mIsReady = true;
    } else
        mMake = [file = std::move(file), size = mFrames * size_t(mChannels)] {
            Samples samples(size);
            AudioDecoder(file).Read(samples);
            return samples;
        };
}

bool AudioClip::Prepare() {
    if (mMake) MakeBuffer();
    return mIsReady;
}

Task<> AudioClip::MakeBuffer() {
    try {
        // The buffer is made there, too: copying the samples of a minute takes longer than a frame.
        mBuffer = co_await Background([make = std::exchange(mMake, nullptr), channels = mChannels, rate = mRate] {
            return std::shared_ptr<const AudioBuffer>(std::make_shared<AudioBuffer>(channels, rate, make()));
        });
    } catch (const std::exception& error) { Log::Error(name + " can't be heard: " + error.what()); }
    mIsReady = true;
}

void AudioClip::OnUnload() {
    mMake = nullptr;
    mBuffer = nullptr;
    mRecording = nullptr;
}

}
