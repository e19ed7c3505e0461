/*
 * Feeds JSON descriptions of sounds to the Synthesiser and checks the samples or the error that
 * comes back. Pitch is measured by counting how often the wave rises through zero, once for each
 * period, so the count over one second is the frequency in Hz. Unusable descriptions must already
 * fail in the constructor, before any samples are asked for.
 */
#include <gtest/gtest.h>

#include <numeric>

#include "base/File.h"
#include "base/Json.h"
#include "engine/sound/Synthesiser.h"

using namespace Orvane;

namespace {
std::vector<int16_t> Samples(const char* sound) { return Synthesiser(Json::Parse(sound)).Samples(); }

int Crossings(std::span<const int16_t> samples) {    // upwards
    int count = 0;
    for (size_t i = 1; i < samples.size(); ++i) count += samples[i - 1] < 0 && samples[i] >= 0;
    return count;
}
}

TEST(Synthesiser, WavesHaveTheirPitch) {
    // The pitch is raw JSON, so numbers and lists both fit. An even glide from 200 to 400 averages
    // 300, where one by equal ratios would give about 289. Half a second at each gives 100 + 200 =
    // 300.
    struct {
        const char *wave, *pitch;
        int crossings;
    } cases[] = {{"sine", "440", 440},
                 {"triangle", "440", 440},
                 {"saw", "440", 440},
                 {"square", "440", 440},
                 {"sine", "[200, 400]", 300},
                 {"sine", "[440]", 440},
                 {"sine", "[[0.5, 200], [0.5, 400]]", 300}};
    for (auto& c : cases) {
        std::string source = std::string(R"({"length": 1, "voices": [{"release": 0, "wave": ")") + c.wave +
                             R"(", "pitch": )" + c.pitch + "}]}";
        auto samples = Samples(source.c_str());
        EXPECT_NEAR(double(samples.size()), 44100, 2) << source;
        EXPECT_NEAR(Crossings(samples), c.crossings, 2) << source;
    }
}

TEST(Synthesiser, TunesPlayTheirNotes) {
    // At tempo 60 a beat lasts a second, and two rounds of 2 beats make 4 seconds of stereo. The
    // a5 comes after the section's second beat, so it is cut off: the third second is a4 again, at
    // 440 and not 880.
    auto samples = Samples(R"({"tempo": 60, "order": "A A", "instruments": {"flute": [{"place": -1, "release": 0.001}]},
        "sections": {"A": {"beats": 2, "flute": "a4 - | a5:0.5 x"}}})");
    // The second section ends after its second beat, and so does the part.
    ASSERT_NEAR(double(samples.size()) / 2, 4 * 44100, 100);
    std::vector<int16_t> left, right;
    for (size_t i = 0; i < samples.size(); i += 2) left.push_back(samples[i]), right.push_back(samples[i + 1]);
    // The length asserted above keeps these slices within the samples.
    auto second = [&](size_t i) { return Crossings(std::span(left).subspan(i * 44100, 44100)); };
    EXPECT_NEAR(second(0), 440, 2);
    EXPECT_LE(second(1), 1);
    EXPECT_NEAR(second(2), 440, 2);
    EXPECT_EQ(*std::ranges::max_element(right), 0);
}

TEST(Synthesiser, RefusesWhatIsNoSound) {
    // The last case would need a billion notes to fill its one beat, so it must be refused before
    // they are made.
    struct {
        const char *source, *reason;
    } cases[] = {
        {"{}", "it has no length"},
        {R"({"length": 1e9})", "it is longer than ten minutes"},
        {R"({"length": 1, "voices": [{"wave": "hum"}]})", "there is no wave hum"},
        {R"({"length": 1, "voices": [{"wave": "pluck", "pitch": 1}]})", "no string sounds at 1 Hz"},
        {R"({"order": "A"})", "there is no section A"},
        {R"({"order": "A", "instruments": {"a": []}, "sections": {"A": {"beats": 1, "a": "h9"}}})",
         "\"h9\" is no note"},
        {R"({"order": "A", "instruments": {"a": []}, "sections": {"A": {"beats": 1, "a": "c4:0"}}})",
         "\"c4:0\" has no length"},
        {R"({"order": "A", "instruments": {"a": []}, "sections": {"A": {"beats": 1, "a": "c4:1e-9"}}})",
         "a part has too many notes"},
    };
    for (auto& c : cases) try {
            Synthesiser sound(Json::Parse(c.source));
            ADD_FAILURE() << c.source;
        } catch (const std::runtime_error& error) { EXPECT_STREQ(error.what(), c.reason) << c.source; }
}
