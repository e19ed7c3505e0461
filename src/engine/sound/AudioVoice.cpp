#include "engine/sound/AudioVoice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include "engine/sound/AudioDecoder.h"

namespace Orvane {

namespace {
    // A long recording is decoded ahead, up to this many pieces, and one or two of them in each frame. A frame that
    // takes longer than all of them interrupts the sound.
    constexpr size_t PIECES = 16, PIECES_A_FRAME = 2;
    constexpr int PIECES_A_SECOND = 10;
}

AudioVoice::AudioVoice() {
    alGetError();
    alGenSources(1, &mId);
    if (alGetError() != AL_NO_ERROR) mId = 0;
    else {
        alSourcei(mId, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(mId, AL_ROLLOFF_FACTOR, mTone.fading);
        alSourcef(mId, AL_MAX_DISTANCE, mTone.far);
    }
}

AudioVoice::~AudioVoice() {
    if (!mId) return;
    Stop();
    alDeleteSources(1, &mId);
    alDeleteBuffers(ALsizei(mFree.size()), mFree.data());
}

void AudioVoice::Start(const AudioClip& clip, double time, const Tone& tone) {
    Stop();
    if (clip.recording()) {
        mDecoder = std::make_unique<AudioDecoder>(clip.recording());
        mDecoder->Seek(int64_t(time * mDecoder->rate()));
        if (mFree.empty()) {
            mFree.resize(PIECES);
            alGenBuffers(PIECES, mFree.data());
        }
        return Update(tone);
    }
    mBuffer = clip.buffer();
    alSourcei(mId, AL_BUFFER, mBuffer ? ALint(mBuffer->id()) : 0);
    alSourcef(mId, AL_SEC_OFFSET, float(time));
    Set(tone);
    alSourcePlay(mId);
}

void AudioVoice::Update(const Tone& tone) {
    Set(tone);
    if (mDecoder) Feed();
}

void AudioVoice::Set(const Tone& tone) {
    if (tone.volume != mTone.volume) alSourcef(mId, AL_GAIN, tone.volume);
    if (tone.pitch != mTone.pitch) alSourcef(mId, AL_PITCH, tone.pitch);
    if (tone.place != mTone.place)    // OpenAL looks along -z
        alSource3f(mId, AL_POSITION, tone.place.x, tone.place.y, -tone.place.z);
    if (tone.near != mTone.near) alSourcef(mId, AL_REFERENCE_DISTANCE, tone.near);
    if (tone.far != mTone.far) alSourcef(mId, AL_MAX_DISTANCE, tone.far);
    if (tone.fading != mTone.fading) alSourcef(mId, AL_ROLLOFF_FACTOR, tone.fading);
    if (tone.radius != mTone.radius) alSourcef(mId, AL_SOURCE_RADIUS, tone.radius);
    mTone = tone;
    mHasLooped |= tone.loops;
    bool isLooping = tone.loops && !mDecoder;
    if (isLooping != mIsLooping) alSourcei(mId, AL_LOOPING, mIsLooping = isLooping);
}

void AudioVoice::Feed() {
    ALint done = 0, waiting = 0, state = 0;
    alGetSourcei(mId, AL_BUFFERS_PROCESSED, &done);
    for (; done > 0; --done) alSourceUnqueueBuffers(mId, 1, &mFree.emplace_back());

    static auto& samples = *new AudioClip::Samples;
    samples.resize(size_t(mDecoder->rate() / PIECES_A_SECOND * mDecoder->channels()));
    for (size_t i = 0; i < PIECES_A_FRAME && !mFree.empty(); ++i) {
        size_t frames = mDecoder->Read(samples);
        if (frames == 0 && mTone.loops) {
            mDecoder->Seek(0);
            frames = mDecoder->Read(samples);
        }
        if (frames == 0) break;
        alBufferData(mFree.back(), mDecoder->channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     ALsizei(frames * size_t(mDecoder->channels()) * sizeof(int16_t)), mDecoder->rate());
        alSourceQueueBuffers(mId, 1, &mFree.back());
        mFree.pop_back();
    }
    alGetSourcei(mId, AL_BUFFERS_QUEUED, &waiting);
    alGetSourcei(mId, AL_SOURCE_STATE, &state);
    if (waiting > 0 && state != AL_PLAYING) alSourcePlay(mId);
}

void AudioVoice::Stop() {
    alSourceStop(mId);
    ALint waiting = 0;
    alGetSourcei(mId, AL_BUFFERS_QUEUED, &waiting);
    for (; mDecoder && waiting > 0; --waiting) alSourceUnqueueBuffers(mId, 1, &mFree.emplace_back());
    alSourcei(mId, AL_BUFFER, 0);
    mDecoder = nullptr;
    mBuffer = nullptr;
    mHasLooped = false;
}

bool AudioVoice::HasEnded() const {
    ALint state = 0;
    alGetSourcei(mId, AL_SOURCE_STATE, &state);
    return state != AL_PLAYING;
}

}
