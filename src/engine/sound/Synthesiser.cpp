#include "engine/sound/Synthesiser.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <utility>

#include "base/Text.h"

namespace Orvane {

namespace {
    constexpr double RATE = Synthesiser::RATE, PI = std::numbers::pi;
    constexpr int STEPS[] = {9, 11, 0, 2, 4, 5, 7};                  // a to g, in half tones above c
    constexpr int WALLS[] = {1309, 1637, 1811, 1931, 2087, 2309};    // samples between a hall's walls; right: 23 more
    constexpr size_t MAX_NOTES = 100000;                             // of one part in one section

    enum Shape { SINE, TRIANGLE, SAW, SQUARE, NOISE, PLUCK };
    constexpr std::string_view SHAPES[] = {"sine", "triangle", "saw", "square", "noise", "pluck"};

    size_t Count(double seconds) {
        if (!(seconds <= 600)) throw std::runtime_error("it is longer than ten minutes");
        return size_t(std::max(seconds, 0.0) * RATE + 0.5);
    }

    // A number, or values spread evenly over some seconds, or [[second, value], ...]; the ends hold.
    class Curve {
    public:
        Curve(const Value& points, double otherwise, double seconds) {
            size_t last = std::max<size_t>(points.size(), 1) - 1;
            for (size_t i = 0; i <= last; ++i) {
                const Value& point = points.IsList() ? points[i] : points;
                if (point.IsList()) mPoints.push_back({point[0].ToDouble(), point[1].ToDouble()});
                else mPoints.push_back({last > 0 ? seconds * double(i) / double(last) : 0, point.ToDouble(otherwise)});
            }
        }
        double At(double time) {    // each time later than the last
            while (mNext < mPoints.size() && mPoints[mNext].time <= time) ++mNext;
            if (mNext == 0) return mPoints[0].value;
            auto& a = mPoints[mNext - 1];
            if (mNext == mPoints.size()) return a.value;
            auto& b = mPoints[mNext];
            return a.value + (b.value - a.value) * (time - a.time) / (b.time - a.time);
        }

    private:
        struct Point {
            double time, value;
        };
        std::vector<Point> mPoints;
        size_t mNext = 0;    // the first point that is later
    };

    double Square(double x) { return x * x; }

    double Random(uint32_t& state) {    // from -1 to 1
        state = state * 1664525 + 1013904223;
        return state / 2147483648.0 - 1;
    }

    double Saw(double phase, double step) {    // its jump is rounded, or it would whistle
        return 2 * phase - 1 + Square(std::max(1 - phase / step, 0.0)) - Square(std::max(1 - (1 - phase) / step, 0.0));
    }

    Shape ShapeOf(const Value& voice) {
        if (!voice.Has("wave")) return SINE;
        auto name = std::ranges::find(SHAPES, std::string_view(voice["wave"].text()));
        if (name == std::end(SHAPES)) throw std::runtime_error("there is no wave " + voice["wave"].ToText());
        return Shape(name - SHAPES);
    }

    // A string pulled at a fifth of its length: what runs round in it gets duller each time.
    std::vector<double> Pluck(double pitch, size_t count) {
        size_t size = size_t(RATE / pitch + 0.4), at = 0;
        double rest = RATE / pitch + 0.5 - double(size);    // the right pitch needs a part of a sample more
        double mean = 0, tuned = 0;
        std::vector<double> string(size), data(count);
        for (size_t i = 0; i < size; ++i) string[i] = double(i) < double(size) / 5 ? 1 : -0.25;
        for (size_t i = 0; i < count; ++i) {
            size_t next = at + 1 < size ? at + 1 : 0;
            double before = mean;
            data[i] = string[at];
            mean = (string[at] + string[next]) / 2;
            tuned = string[at] = before + (mean - tuned) * (1 - rest) / (1 + rest);
            at = next;
        }
        return data;
    }

    // Leaves what is below (l), above (h) or around (b) a pitch.
    void Cut(std::vector<double>& data, char kind, Curve curve, double ring) {
        double a = 0, b = 0, pitch = -1, g = 0;
        for (size_t i = 0; i < data.size(); ++i) {
            if (double now = curve.At(double(i) / RATE); now != pitch)
                g = std::tan(PI * std::min((pitch = now) / RATE, 0.45));
            double band = (a + g * (data[i] - b)) / (1 + g * (g + 1 / ring)), low = b + g * band;
            a = 2 * band - a;
            b = 2 * low - b;
            data[i] = kind == 'l' ? low : kind == 'b' ? band / ring : data[i] - band / ring - low;
        }
    }
}

size_t Synthesiser::Note::first() const { return Count(start + voice["delay"].ToDouble()); }
size_t Synthesiser::Note::count() const { return Count(length + release()); }

Synthesiser::Synthesiser(const Value& sound) : mSound(sound), mLoops(sound["loop"].ToBool()) {
    std::vector<Value> sections;
    double beat = 60 / sound["tempo"].ToDouble(60), beats = 0, start = 0;
    for (auto& name : Split(sound["order"].text(), " ", true)) {
        if (!sound["sections"].Has(name)) throw std::runtime_error("there is no section " + name);
        sections.push_back(sound["sections"][name]);
        for (auto& [part, text] : sections.back().map())
            if (part != "beats" && !sound["instruments"].Has(part))
                throw std::runtime_error("there is no instrument " + part);
        beats += sections.back()["beats"].ToDouble();
    }
    double length = beats > 0 ? beats * beat : sound["length"].ToDouble();
    mFrames = Count(length);
    if (mFrames == 0) throw std::runtime_error("it has no length");
    auto hasPlace = [](const Value& voices) {
        return std::ranges::any_of(voices.list(), [](auto& voice) { return voice.Has("place"); });
    };
    if (hasPlace(sound["voices"])) mChannels = 2;
    for (auto& [name, voices] : sound["instruments"].map())
        if (hasPlace(voices)) mChannels = 2;
    for (auto& voice : sound["voices"].list()) Add(voice, 0, 1, length, 1);
    for (auto& section : sections) {
        for (auto& [name, voices] : sound["instruments"].map())
            Read(voices, section[name], start, beat, section["beats"].ToDouble());
        start += section["beats"].ToDouble() * beat;
    }
    if (mLoops) return;    // what rings past its end goes on at its start
    for (auto& note : mNotes) mFrames = std::max(mFrames, note.first() + note.count());
    double echo = sound["echo"][0].ToDouble(), share = sound["echo"][1].ToDouble(0.5);
    mFrames += Count(std::max(sound["hall"][0].ToDouble() / 2, echo * (std::log(0.001) / std::log(share))));
}

void Synthesiser::Add(const Value& voice, double start, double pitch, double seconds, double volume) {
    Note note{voice, start, pitch, voice["length"].ToDouble(seconds), volume};
    if (ShapeOf(voice) == PLUCK) {
        double heard = pitch * Curve(voice["pitch"], 1, note.length).At(0);
        if (!(heard >= 10 && heard <= RATE / 4))
            throw std::runtime_error("no string sounds at " + NumberText(heard) + " Hz");
    }
    mNotes.push_back(std::move(note));
}

// Notes like "d4:2 f4 a4+c5! -:1 x": with beats (else as before), a chord, struck hard, a rest, no pitch.
void Synthesiser::Read(const Value& voices, const Value& text, double start, double beat, double beats) {
    std::vector<std::string> words = Split(text.text(), " ", true);
    for (auto& line : text.list())
        for (auto& word : Split(line.text(), " ", true)) words.push_back(word);
    std::erase(words, "|");
    double length = 1, at = 0;
    // A part shorter than its section begins again.
    for (size_t i = 0; at < beats && !words.empty(); at += length, ++i) {
        if (i == MAX_NOTES) throw std::runtime_error("a part has too many notes");
        auto parts = Split(words[i % words.size()], ":");
        if (parts.size() > 1) length = ParseNumber<double>(parts[1]).value_or(0);
        if (length <= 0) throw std::runtime_error("\"" + words[i % words.size()] + "\" has no length");
        if (parts[0] == "-") continue;
        bool isHard = parts[0].ends_with('!');
        for (auto& name : Split(Trim(parts[0], "!"), "+")) {
            double pitch = 1;
            if (name != "x") {
                if (name.size() < 2 || name[0] < 'a' || name[0] > 'g')
                    throw std::runtime_error("\"" + name + "\" is no note");
                int half = STEPS[name[0] - 'a'] + (name[1] == '#') - (name[1] == 'b');
                pitch = 440 * std::pow(2, name.back() - '4' + (half - 9) / 12.0);
            }
            for (auto& voice : voices.list()) Add(voice, start + at * beat, pitch, length * beat, isHard ? 1 : 0.8);
        }
    }
}

namespace {
    std::vector<double> Wave(const Value& voice, double pitch, double seconds, size_t count, uint32_t& chance) {
        Shape shape = ShapeOf(voice);
        double speed = voice["vibrato"][0].ToDouble(), depth = voice["vibrato"][1].ToDouble();
        Curve curve(voice["pitch"], shape == NOISE ? RATE : 1, seconds);
        if (shape == PLUCK) return Pluck(pitch * curve.At(0), count);
        double phase = 0, old = 0, next = 0;
        std::vector<double> data(count);
        for (size_t i = 0; i < count; ++i) {
            double time = double(i) / RATE,
                   bend = depth != 0 ? std::pow(2, depth / 12 * std::sin(2 * PI * speed * time)) : 1;
            double step = std::clamp(pitch * curve.At(time) * bend / RATE, 1e-9, 1.0);
            switch (shape) {
                case TRIANGLE: data[i] = 4 * std::abs((phase < 0.25 ? phase + 0.75 : phase - 0.25) - 0.5) - 1; break;
                case SAW: data[i] = Saw(phase, step); break;
                case SQUARE: data[i] = Saw(phase < 0.5 ? phase + 0.5 : phase - 0.5, step) - Saw(phase, step); break;
                case NOISE: data[i] = old + (next - old) * phase; break;    // its pitch: chance values a second
                default: data[i] = std::sin(2 * PI * phase);
            }
            if ((phase += step) < 1) continue;
            phase -= 1;
            old = std::exchange(next, shape == NOISE ? Random(chance) : 0);
        }
        return data;
    }
}

void Synthesiser::Play(const Note& note, uint32_t& chance, std::vector<Doubles>& channels) const {
    const Value& voice = note.voice;
    double seconds = note.length, release = note.release(), angle = (voice["place"].ToDouble() + 1) * PI / 4;
    Doubles data = Wave(voice, note.pitch, seconds, note.count(), chance);
    for (const char* kind : {"low", "high", "band"})
        if (voice.Has(kind)) Cut(data, kind[0], Curve(voice[kind], 0, seconds), voice["ring"].ToDouble(0.7));
    Doubles loud(data.size());
    Curve curve(voice["volume"], 1, seconds);
    for (size_t i = 0; i < data.size(); ++i) {    // squared, so that half the volume sounds half as loud
        double ends = std::min({double(i) / RATE / 0.001, double(data.size() - i) / RATE / release, 1.0});
        loud[i] = Square(note.volume * curve.At(double(i) / RATE) * ends);
    }
    for (size_t side = 0; side < channels.size(); ++side) {
        Doubles& channel = channels[side];
        double share = channels.size() == 1 ? 1 : side ? std::sin(angle) : std::cos(angle);
        size_t at = note.first() % channel.size();
        for (size_t i = 0; i < data.size(); ++i, at = at + 1 < channel.size() ? at + 1 : 0)
            channel[at] += data[i] * share * loud[i];
    }
}

void Synthesiser::Finish(std::vector<Doubles>& channels) const {
    double echo = mSound["echo"][0].ToDouble(), share = mSound["echo"][1].ToDouble(0.5);
    double hall = mSound["hall"][0].ToDouble(), wet = mSound["hall"][1].ToDouble(),
           loud = Square(mSound["volume"].ToDouble(1));
    struct Echo {
        size_t delay;
        double back, volume;
    };
    for (size_t side = 0; side < channels.size(); ++side) {
        Doubles& data = channels[side];
        std::vector<Echo> echoes;
        if (echo > 0) echoes.push_back({std::max<size_t>(Count(echo), 1), share, share});
        if (hall > 0)
            for (int wall : WALLS)
                echoes.push_back({size_t(wall) + 23 * side, std::pow(0.001, wall / RATE / hall), wet});
        Doubles dry = data;
        for (auto& [delay, back, volume] : echoes) {    // each time round softer and duller
            Doubles ring(delay);
            double dull = 0;
            size_t at = 0;
            for (int lap = mLoops ? 0 : 1; lap < 2; ++lap) {    // a loop begins in the echoes of its end
                for (size_t i = 0; i < dry.size(); ++i, at = at + 1 < delay ? at + 1 : 0) {
                    double heard = ring[at];
                    dull += (heard - dull) * 0.6;
                    ring[at] = dry[i] + dull * back;
                    if (lap) data[i] += heard * volume;
                }
            }
        }
        for (double& value : data) {
            value = value * loud / std::pow(1 + Square(Square(value * loud)), 0.25);    // clips softly
            if (!std::isfinite(value)) throw std::runtime_error("its numbers give no sound");
        }
    }
}

std::vector<int16_t> Synthesiser::Samples() const {
    std::vector<Doubles> channels(size_t(mChannels), Doubles(mFrames, 0.0));
    auto chance = uint32_t(mSound["seed"].ToLong(1));
    for (auto& note : mNotes) Play(note, chance, channels);
    Finish(channels);
    std::vector<int16_t> samples;
    samples.reserve(mFrames * channels.size());
    for (size_t i = 0; i < mFrames; ++i)
        for (auto& data : channels) samples.push_back(int16_t(data[i] * 32767));
    return samples;
}

}
