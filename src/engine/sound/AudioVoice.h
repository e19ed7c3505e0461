#pragma once
#include <algorithm>
#include <memory>
#include <vector>

#include "base/Vector.h"
#include "engine/sound/AudioClip.h"

namespace Orvane {

class AudioDecoder;

// One of OpenAL's sources, of which there are few. It plays one clip after another.
class AudioVoice {
public:
    AudioVoice();
    ~AudioVoice();
    AudioVoice(const AudioVoice&) = delete;
    bool isValid() const { return mId != 0; }    // false: OpenAL had no source left

    struct Tone {
        float volume = 1;    // at the distance `near`
        float pitch = 1;
        Vector3 place;              // from the listener, in metres; zero: heard the same everywhere
        float radius = 0;           // metres: how large the source is; if the listener is within, both ears hear it
        float near = 1, far = 1;    // metres: the sound fades between these distances
        float fading = 0;           // 1: to half its volume at twice the distance; 0: not at all
        bool loops = false;
        float Heard() const {
            return volume * near / (near + fading * (std::clamp(glm::length(place), near, far) - near));
        }
    };
    void Start(const AudioClip& clip, double time, const Tone& tone);    // AudioClip::Prepare() has returned true
    void Update(const Tone& tone);                                       // once a frame
    void Stop();
    bool HasEnded() const;                           // the clip is over
    bool hasLooped() const { return mHasLooped; }    // what it plays may have begun anew already

private:
    void Feed();
    void Set(const Tone& tone);

    uint32_t mId = 0;
    Tone mTone;    // as OpenAL knows it
    bool mIsLooping = false, mHasLooped = false;
    std::shared_ptr<const AudioBuffer> mBuffer;
    std::unique_ptr<AudioDecoder> mDecoder;    // of a long recording
    std::vector<uint32_t> mFree;               // buffers for its next pieces
};

}
