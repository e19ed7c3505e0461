#pragma once
#include <cstdint>
#include <vector>

#include "base/Value.h"

namespace Orvane {

// Turns a .sound source into samples, 44,100 a second: always the same ones. It may be made and used on any thread.
class Synthesiser {
public:
    static constexpr double RATE = 44100;

    explicit Synthesiser(const Value& sound);    // quick; throws a runtime_error for a note, part or wave that is none
    int channels() const { return mChannels; }
    size_t frames() const { return mFrames; }
    std::vector<int16_t> Samples() const;    // of two channels in turn: left, right; a tune takes a second or two

private:
    using Doubles = std::vector<double>;

    // A voice sounding once, or a note of it; all in seconds.
    struct Note {
        Value voice;
        double start, pitch, length, volume;
        double release() const { return voice["release"].ToDouble(0.01); }
        size_t first() const;
        size_t count() const;
    };
    void Read(const Value& voices, const Value& text, double start, double beat, double beats);
    void Add(const Value& voice, double start, double pitch, double seconds, double volume);
    void Play(const Note& note, uint32_t& chance, std::vector<Doubles>& channels) const;
    void Finish(std::vector<Doubles>& channels) const;

    Value mSound;
    bool mLoops;
    int mChannels = 1;
    size_t mFrames = 0;
    std::vector<Note> mNotes;
};

}
