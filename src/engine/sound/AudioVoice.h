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
    bool isValid() const { return mId != 0; }    // false: there are no more of them

    struct Tone {
        float volume = 1;    // from near by
        float pitch = 1;
        Vector3 place;              // as the listener sees it; zero: everywhere
        float radius = 0;           // of what sounds there; one that encloses the listener is heard on both sides
        float near = 1, far = 1;    // metres: between them it fades,
        float fading = 0;           // at 1 to half its volume where it is twice as far, at 0 not at all
        bool loops = false;
        float Heard() const {
            return volume * near / (near + fading * (std::clamp(glm::length(place), near, far) - near));
        }
    };
    void Start(const AudioClip& clip, double time, const Tone& tone);    // a prepared one
    void Update(const Tone& tone);                                       // once a frame
    void Stop();
    bool HasEnded() const;                           // by itself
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
