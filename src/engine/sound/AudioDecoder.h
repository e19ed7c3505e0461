#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace Orvane {

// Reads a sound file that lies in memory: WAV or Ogg, with one channel or two.
class AudioDecoder {
public:
    explicit AudioDecoder(std::shared_ptr<const std::string> file);    // throws a runtime_error that says what is wrong
    ~AudioDecoder();

    int channels() const;
    int rate() const;          // frames a second; a frame is a sample of each channel
    int64_t frames() const;    // above 0

    size_t Read(std::span<int16_t> samples);    // as many frames as fit and are left
    void Seek(int64_t frame);

private:
    struct File;
    std::unique_ptr<File> mFile;
};

}
