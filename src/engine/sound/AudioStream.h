#pragma once
#include <cstdint>
#include <memory>
#include <span>

namespace Orvane {

// Sound that is made while it plays: stereo, 16 bits, pushed bit by bit. Silent without a sound device.
class AudioStream {
public:
    explicit AudioStream(int rate);
    ~AudioStream();

    void Push(std::span<const int16_t> samples);    // left and right in turn
    void Pause();
    void Resume();
    void Clear();
    void set_volume(float volume);
    void set_pitch(float pitch);    // how many times as fast, and so as high

private:
    struct Source;
    std::unique_ptr<Source> mSource;    // null without a device
    int mRate;
};

}
