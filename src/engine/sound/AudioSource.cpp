#include "engine/sound/AudioSource.h"

#include <cmath>

#include "engine/sound/AudioMixer.h"
#include "engine/sound/AudioVoice.h"

namespace Orvane {

void AudioSource::set_clip(Asset<AudioClip> clip) {
    if (clip == mClip) return;
    Stop();
    mClip = std::move(clip);
}

void AudioSource::PlayDelayed(float seconds) {
    if (!isActive() || !mClip) return;
    if (mRun.state == PLAYING) Stop();
    mRun.state = PLAYING;
    mRun.hasBegun = false;
    mRun.since = AudioMixer::now() + std::max(seconds, 0.0f);
    AudioMixer::Add(*this);
}

void AudioSource::Pause() {
    if (mRun.state != PLAYING) return;
    AudioMixer::Remove(*this);
    mRun.state = PAUSED;
    mRun.since -= AudioMixer::now();
}

void AudioSource::UnPause() {
    if (mRun.state == PAUSED) PlayDelayed(float(mRun.since));
}

void AudioSource::Stop() {
    if (mRun.state == PLAYING) AudioMixer::Remove(*this);
    mRun.state = STOPPED;
    mRun.time = 0;
}

void AudioSource::set_time(float seconds) {
    mRun.time = seconds > 0 && mClip ? std::min(seconds, mClip->length()) : 0;
    if (mRun.state == PLAYING) AudioMixer::Silence(*this);
}

void AudioSource::OnEnable() {
    if (playOnAwake) Play();
}

bool AudioSource::IsSounding(double now) const { return now >= mRun.since && mClip->Prepare(); }

void AudioSource::Advance(double now, bool isHeard) {
    if (!mClip) return Stop();
    if (now < mRun.since) return;
    // It begins in the frame in which its samples are there: a short sound would else be over before it is heard.
    if (isHeard && !mRun.hasBegun) {
        mRun.hasBegun = mClip->Prepare();
        mRun.since = now;
        return;
    }
    if (pitch > 0 && std::isfinite(pitch)) mRun.time += (now - mRun.since) * pitch;
    mRun.since = now;
    if (mRun.time < mClip->length()) return;
    if (loop) mRun.time = std::fmod(mRun.time, mClip->length());
    else {
        AudioMixer::LetEnd(*this);
        mRun.state = STOPPED;
        mRun.time = 0;
    }
}

}
