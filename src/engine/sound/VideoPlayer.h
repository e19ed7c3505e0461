#pragma once
#include <memory>

#include "engine/drawing/Texture2D.h"
#include "engine/objects/Behaviour.h"
#include "engine/sound/VideoClip.h"
#include "engine/system/Event.h"

namespace Orvane {

class CommandBuffer;

// Plays a video into a texture: a file, or a clip of a bundle. On the object of a camera it is also drawn over what the
// camera shows, as large as fits.
class VideoPlayer : public Behaviour {
public:
    const std::string& url() const { return mUrl; }
    void set_url(std::string url);    // a path or a URL, in place of the clip; starts at once when it plays on awake
    const Asset<VideoClip>& clip() const { return mClip; }
    void set_clip(Asset<VideoClip> clip);    // the same, in place of the URL
    bool playOnAwake = true;
    bool isLooping = false;
    float playbackSpeed = 1;

    void Prepare();    // reads it up to the first picture, in the background
    void Play();       // prepares it if need be
    void Pause();
    void Stop();    // the next Play begins anew
    bool isPrepared() const { return mIsPrepared; }
    bool isPlaying() const { return mIsPlaying; }

    Asset<Texture2D> texture() const { return mTexture; }    // null before the first picture
    double time() const { return mTime; }                    // seconds from the start
    double length() const { return mLength; }

    int audioTrackCount() const { return mAudioTracks; }
    bool canSetDirectAudioVolume() const { return true; }
    void SetDirectAudioVolume(int track, float volume);    // the first track is heard
    float GetDirectAudioVolume(int track) const;

    Event<VideoPlayer*> prepareCompleted;
    Event<VideoPlayer*> loopPointReached;    // called at the end, also when it loops
    Event<VideoPlayer*, std::string> errorReceived;

    VideoPlayer();
    VideoPlayer(const VideoPlayer& other);
    ~VideoPlayer();
    void OnEnable() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

    template <class F> static void Fields(F& field) {
        field("playOnAwake", &VideoPlayer::playOnAwake);
        field("isLooping", &VideoPlayer::isLooping);
        field("playbackSpeed", &VideoPlayer::playbackSpeed);
        field("url", &VideoPlayer::url, &VideoPlayer::set_webUrl);
        field("clip", &VideoPlayer::clip, &VideoPlayer::set_clip);
    }

private:
    struct Reel;    // pictures that a thread of its own has read ahead
    bool TakeNews();
    void Show(struct VideoFrame& frame);
    void Fail(const std::string& reason);

    bool hasSource() const { return mClip || !mUrl.empty(); }
    void Change(std::string url, Asset<VideoClip> clip);
    // For the sources of templates and scenes, which must not read the user's files.
    void set_webUrl(std::string url);

    std::string mUrl;
    Asset<VideoClip> mClip;
    std::shared_ptr<Reel> mReel;
    std::unique_ptr<class AudioStream> mSound;
    std::vector<float> mVolumes;
    Asset<Texture2D> mTexture;
    std::shared_ptr<CommandBuffer> mCover;
    double mTime = 0, mLength = 0, mFrameRate = 0, mShownUntil = 0;
    int mAudioTracks = 0;
    bool mIsPrepared = false, mIsPlaying = false, mIsOver = false;
};

}
