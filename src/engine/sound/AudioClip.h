#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "base/Task.h"
#include "engine/objects/Asset.h"

namespace Orvane {

// The samples of a clip, in OpenAL's memory.
class AudioBuffer {
public:
    AudioBuffer(int channels, int rate, const std::vector<int16_t>& samples);
    ~AudioBuffer();
    AudioBuffer(const AudioBuffer&) = delete;
    uint32_t id() const { return mId; }

private:
    uint32_t mId = 0;
};

// A sound that any number of sources can play. Its samples are made when it is first heard, in the background. Long
// recordings are decoded while they play.
class AudioClip : public Resource {
public:
    using Samples = std::vector<int16_t>;    // of two channels in turn: left, right

    // What makes the samples runs on another thread. It may throw: then the clip is silent.
    AudioClip(int channels, int rate, size_t frames, std::function<Samples()> make);
    explicit AudioClip(std::shared_ptr<const std::string> file);    // throws when it is no WAV or Ogg

    float length() const { return float(double(mFrames) / mRate); }    // seconds

    // For AudioSource and its voices.
    bool Prepare();    // has the samples made; false: they are not ready yet
    const std::shared_ptr<const AudioBuffer>& buffer() const { return mBuffer; }    // null: silent, or a long recording
    const std::shared_ptr<const std::string>& recording() const { return mRecording; }    // a long one

private:
    Task<> MakeBuffer();
    void OnUnload() override;

    int mChannels, mRate;
    size_t mFrames;
    std::function<Samples()> mMake;    // empty once it has been asked
    std::shared_ptr<const AudioBuffer> mBuffer;
    std::shared_ptr<const std::string> mRecording;
    bool mIsReady = false;
};

}
