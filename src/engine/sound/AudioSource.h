#pragma once
#include <memory>

#include "engine/objects/Component.h"
#include "engine/sound/AudioClip.h"

namespace Orvane {

// Plays a clip where its object is. Time alone decides when a sound is over, whether it is heard or not: without a
// sound device all is silent, and of too many sounds only the loudest are heard.
class AudioSource : public Component {
public:
    const Asset<AudioClip>& clip() const { return mClip; }
    void set_clip(Asset<AudioClip> clip);    // stops, if it is another one
    bool loop = false;
    bool playOnAwake = true;    // each time it becomes active
    float volume = 1;           // from 0 to 1
    float pitch = 1;            // how many times as fast, and so as high; 0 stands still
    float spatialBlend = 0;     // 0: the same everywhere, as music; 1: from the object's place, fading with distance
    float minDistance = 1;      // metres; nearer is no louder, twice as far is half as loud
    float maxDistance = 500;    // farther is no fainter

    void Play() { PlayDelayed(0); }     // from its time on; if it plays already, from the beginning
    void PlayDelayed(float seconds);    // isPlaying() is true meanwhile
    void Pause();                       // isPlaying() is false then; keeps its time
    void UnPause();                     // goes on after a Pause
    void Stop();                        // back to the beginning
    bool isPlaying() const { return mRun.state == PLAYING; }
    float time() const { return float(mRun.time); }    // seconds from the clip's beginning
    void set_time(float seconds);

    template <class F> static void Fields(F& field) {
        field("clip", &AudioSource::clip, &AudioSource::set_clip);
        field("loop", &AudioSource::loop);
        field("playOnAwake", &AudioSource::playOnAwake);
        field("volume", &AudioSource::volume);
        field("pitch", &AudioSource::pitch);
        field("spatialBlend", &AudioSource::spatialBlend);
        field("minDistance", &AudioSource::minDistance);
        field("maxDistance", &AudioSource::maxDistance);
    }

    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    friend class AudioMixer;
    void Advance(double now, bool isHeard);
    bool IsSounding(double now) const;

    enum State : uint8_t { STOPPED, PLAYING, PAUSED };
    struct Run {
        State state = STOPPED;
        bool hasBegun = false;    // it has had its samples since it was started
        double time = 0;
        // The mixer's time at which the clip was at `time`; during a delay, when it will begin. While paused: the
        // seconds that were left of the delay.
        double since = 0;
        size_t index = 0;                           // in the mixer's list of playing sources
        std::shared_ptr<class AudioVoice> voice;    // while it is heard
    };
    Asset<AudioClip> mClip;
    Uncopied<Run> mRun;
};

}
