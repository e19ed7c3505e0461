#include "engine/sound/AudioDecoder.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>
#include <vector>

namespace Orvane {

struct AudioDecoder::File {
    std::shared_ptr<const std::string> bytes;
    sf_count_t at = 0;
    SNDFILE* sound = nullptr;
    SF_INFO info{};
    std::vector<float> floats;

    ~File() {
        if (sound) sf_close(sound);
    }

    // libsndfile's way to the bytes.
    static sf_count_t Length(void* file) { return sf_count_t(static_cast<File*>(file)->bytes->size()); }
    static sf_count_t Tell(void* file) { return static_cast<File*>(file)->at; }
    static sf_count_t MoveTo(sf_count_t offset, int from, void* data) {
        auto& file = *static_cast<File*>(data);
        sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? file.at : Length(data);
        return file.at = std::clamp<sf_count_t>(start + offset, 0, Length(data));
    }
    static sf_count_t Read(void* to, sf_count_t count, void* data) {
        auto& file = *static_cast<File*>(data);
        count = std::clamp<sf_count_t>(count, 0, Length(data) - file.at);
        std::memcpy(to, file.bytes->data() + file.at, size_t(count));
        file.at += count;
        return count;
    }
};

AudioDecoder::AudioDecoder(std::shared_ptr<const std::string> file) : mFile(std::make_unique<File>()) {
    mFile->bytes = std::move(file);
    SF_VIRTUAL_IO way{File::Length, File::MoveTo, File::Read, nullptr, File::Tell};
    mFile->sound = sf_open_virtual(&way, SFM_READ, &mFile->info, mFile.get());
    if (!mFile->sound) throw std::runtime_error("it is no sound: " + std::string(sf_strerror(nullptr)));
    if (channels() < 1 || channels() > 2)
        throw std::runtime_error("it has " + std::to_string(channels()) + " channels, not one or two");
    if (rate() < 1000 || rate() > 384000)
        throw std::runtime_error("it can't have " + std::to_string(rate()) + " samples a second");
    if (frames() <= 0 || frames() == SF_COUNT_MAX) throw std::runtime_error("there is no sound in it");
}

AudioDecoder::~AudioDecoder() = default;

int AudioDecoder::channels() const { return mFile->info.channels; }
int AudioDecoder::rate() const { return mFile->info.samplerate; }
int64_t AudioDecoder::frames() const { return mFile->info.frames; }

size_t AudioDecoder::Read(std::span<int16_t> samples) {
    auto& floats = mFile->floats;    // as integers, files of floats would come unscaled
    floats.resize(samples.size());
    auto count = size_t(
        std::max<sf_count_t>(sf_readf_float(mFile->sound, floats.data(), sf_count_t(samples.size()) / channels()), 0));
    for (size_t i = 0; i < count * size_t(channels()); ++i)
        samples[i] = int16_t(std::lrint(std::clamp(floats[i], -1.0f, 1.0f) * 32767));
    return count;
}

void AudioDecoder::Seek(int64_t frame) { sf_seek(mFile->sound, std::clamp<int64_t>(frame, 0, frames()), SEEK_SET); }

}
