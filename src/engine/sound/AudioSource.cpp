#include "engine/sound/AudioSource.h"

#include <cmath>

#include "engine/sound/AudioMixer.h"
#include "engine/sound/AudioVoice.h"

namespace Orvane {

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;
AudioSource::AudioSource(const AudioSource& other)
    : Component(other),
      loop(other.loop),
      playOnAwake(other.playOnAwake),
      volume(other.volume),
      pitch(other.pitch),
      spatialBlend(other.spatialBlend),
      minDistance(other.minDistance),
      maxDistance(other.maxDistance),
      mClip(other.mClip) {}

void AudioSource::set_clip(Asset<AudioClip> clip) {
    if (clip == mClip) return;
    Stop();
    mClip = std::move(clip);
}

void AudioSource::PlayDelayed(float seconds) {
    if (!isActive() || !mClip) return;
    if (mState == PLAYING) Stop();
    mState = PLAYING;
    mHasBegun = false;
    mSince = AudioMixer::now() + std::max(seconds, 0.0f);
    AudioMixer::Add(*this);
}

void AudioSource::Pause() {
    if (mState != PLAYING) return;
    AudioMixer::Remove(*this);
    mState = PAUSED;
    mSince -= AudioMixer::now();
}

void AudioSource::UnPause() {
    if (mState == PAUSED) PlayDelayed(float(mSince));
}

void AudioSource::Stop() {
    if (mState == PLAYING) AudioMixer::Remove(*this);
    mState = STOPPED;
    mTime = 0;
}

void AudioSource::set_time(float seconds) {
    mTime = seconds > 0 && mClip ? std::min(seconds, mClip->length()) : 0;
    if (mState == PLAYING) AudioMixer::Silence(*this);
}

void AudioSource::OnEnable() {
    if (playOnAwake) Play();
}

bool AudioSource::IsSounding(double now) const { return now >= mSince && mClip->Prepare(); }

void AudioSource::Advance(double now, bool isHeard) {
    if (!mClip) return Stop();
    if (now < mSince) return;
    // It begins in the frame in which its samples are there: a short sound would else be over before it is heard.
    if (isHeard && !mHasBegun) {
        mHasBegun = mClip->Prepare();
        mSince = now;
        return;
    }
    if (pitch > 0 && std::isfinite(pitch)) mTime += (now - mSince) * pitch;
    mSince = now;
    if (mTime < mClip->length()) return;
    if (loop) mTime = std::fmod(mTime, mClip->length());
    else {
        AudioMixer::LetEnd(*this);
        mState = STOPPED;
        mTime = 0;
    }
}

}
