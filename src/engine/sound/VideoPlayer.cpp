#include "engine/sound/VideoPlayer.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "base/Clock.h"
#include "base/Text.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/AudioStream.h"
#include "engine/sound/VideoDecoder.h"
#include "engine/system/Http.h"
#include "engine/system/Time.h"
#include "engine/widgets/Canvas.h"

namespace Orvane {

struct VideoPlayer::Reel {
    static constexpr size_t AHEAD = 5;    // pictures

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<VideoFrame> frames;
    std::vector<VideoFrame> spare;    // their memory is used again
    bool isOpen = false, isAtEnd = false, mustRewind = false;
    std::string error;
    double length = 0, frameRate = 0;
    int audioTracks = 0;
    std::atomic<bool> isStopped = false;

    // Without a file in memory it reads the URL. Nobody waits for the thread, which ends soon after the last owner has
    // gone: to look up the name of a server can take many seconds.
    static std::shared_ptr<Reel> Start(std::string url, std::shared_ptr<const std::string> file) {
        auto reel = std::make_shared<Reel>();
        std::thread([=] { reel->Run(url, file); }).detach();
        return {reel.get(), [reel](Reel*) { reel->Stop(); }};
    }
    void Stop() {
        std::lock_guard lock(mutex);
        isStopped = true;
        changed.notify_all();
    }

    void Rewind() {    // at the end
        std::lock_guard lock(mutex);
        mustRewind = true;
        isAtEnd = false;
        changed.notify_all();
    }

    void Run(const std::string& url, const std::shared_ptr<const std::string>& file) {
        try {
            auto decoder = file ? VideoDecoder(file, isStopped) : VideoDecoder(url, isStopped);
            bool isFirst = true;
            while (!isStopped) {
                VideoFrame frame;
                {
                    std::lock_guard lock(mutex);
                    if (!spare.empty()) {
                        frame = std::move(spare.back());
                        spare.pop_back();
                    }
                }
                bool hasMore = decoder.Read(frame);
                if (isFirst && !hasMore) throw std::runtime_error("there is no picture in it");
                std::unique_lock lock(mutex);
                if (std::exchange(isFirst, false)) {
                    length = decoder.length();
                    frameRate = decoder.frameRate();
                    audioTracks = decoder.audioTrackCount();
                    isOpen = true;
                }
                if (hasMore) frames.push_back(std::move(frame));
                else isAtEnd = true;
                changed.notify_all();
                changed.wait(lock, [&] { return isStopped || mustRewind || (!isAtEnd && frames.size() < AHEAD); });
                if (std::exchange(mustRewind, false)) {
                    decoder.Rewind();
                    isAtEnd = false;
                }
            }
        } catch (const std::exception& failure) {
            std::lock_guard lock(mutex);
            error = failure.what();
            isAtEnd = true;
            changed.notify_all();
        }
    }
};

VideoPlayer::VideoPlayer() = default;
VideoPlayer::VideoPlayer(const VideoPlayer& other)
    : Behaviour(other),
      playOnAwake(other.playOnAwake),
      isLooping(other.isLooping),
      playbackSpeed(other.playbackSpeed),
      mUrl(other.mUrl),
      mClip(other.mClip),
      mVolumes(other.mVolumes) {}
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::set_url(std::string url) {
    if (url != mUrl) Change(std::move(url), {});
}
void VideoPlayer::set_webUrl(std::string url) { set_url(Http::IsWeb(url) ? std::move(url) : ""); }
void VideoPlayer::set_clip(Asset<VideoClip> clip) {
    if (clip != mClip) Change("", std::move(clip));
}
void VideoPlayer::Change(std::string url, Asset<VideoClip> clip) {
    bool goesOn = mIsPlaying || playOnAwake;
    Stop();
    mUrl = std::move(url);
    mClip = std::move(clip);
    if (goesOn && isActive() && hasSource()) Play();
}

void VideoPlayer::OnEnable() {
    if (playOnAwake && hasSource()) Play();
}

void VideoPlayer::OnDisable() {
    Stop();
    if (Camera* camera = mCover ? object().GetComponent<Camera>() : nullptr)
        camera->RemoveCommandBuffer(CameraEvent::AfterEverything, mCover);
    mCover = nullptr;
}

void VideoPlayer::Prepare() {
    if (mReel || !hasSource()) return;
    mReel = Reel::Start(mUrl, mClip ? mClip->file() : nullptr);
    mSound = std::make_unique<AudioStream>(VideoDecoder::SOUND_RATE);
    mSound->set_volume(GetDirectAudioVolume(0));
}

void VideoPlayer::Play() {
    Prepare();
    if (std::exchange(mIsOver, false)) {
        mReel->Rewind();
        mTime = mShownUntil = 0;
    }
    mIsPlaying = mReel != nullptr;
    if (mSound) mSound->Resume();
}

void VideoPlayer::Pause() {
    mIsPlaying = false;
    if (mSound) mSound->Pause();
}

void VideoPlayer::Stop() {
    mIsPlaying = mIsPrepared = mIsOver = false;
    mReel = nullptr;
    mSound = nullptr;
    mTime = mShownUntil = 0;
    if (mCover) mCover->Clear();
}

void VideoPlayer::SetDirectAudioVolume(int track, float volume) {
    if (track < 0 || track > 63) return;
    if (mVolumes.size() <= size_t(track)) mVolumes.resize(size_t(track) + 1, 1);
    mVolumes[size_t(track)] = std::clamp(volume, 0.0f, 1.0f);
    if (track == 0 && mSound) mSound->set_volume(mVolumes[0]);
}

float VideoPlayer::GetDirectAudioVolume(int track) const {
    return size_t(track) < mVolumes.size() ? mVolumes[size_t(track)] : 1;
}

void VideoPlayer::Fail(const std::string& reason) {
    Log::Error(Format("Can not play the video {0}: {1}", mClip ? mClip->name : mUrl, reason));
    Stop();
    errorReceived(this, reason);
}

// Takes what the reading thread has read since. False: there is nothing to show yet, or no more.
bool VideoPlayer::TakeNews() {
    auto reel = mReel;
    std::unique_lock lock(reel->mutex);
    if (Clock::IsSet())
        reel->changed.wait(lock, [&] {
            return reel->isAtEnd || reel->frames.size() == Reel::AHEAD;
        });    // a test sees the same pictures in each run
    if (!reel->error.empty()) {
        std::string reason = reel->error;
        lock.unlock();
        Fail(reason);
        return false;
    }
    if (!reel->isOpen) return false;
    if (mIsPrepared) return true;
    mIsPrepared = true;
    mLength = reel->length;
    mFrameRate = reel->frameRate;
    mAudioTracks = reel->audioTracks;
    lock.unlock();
    prepareCompleted(this);
    return mReel == reel;
}

void VideoPlayer::OnUpdate() {
    if (!mReel || !TakeNews()) return;
    auto reel = mReel;
    const bool isMoving = mIsPlaying && mShownUntil > 0 && std::isfinite(playbackSpeed);
    double now = mTime + (isMoving ? double(Time::unscaledDelta()) * playbackSpeed : 0);
    bool isOver = false;
    mSound->set_pitch(playbackSpeed);
    {
        std::lock_guard lock(reel->mutex);
        // The sound runs ahead, so that it never breaks off between two pictures.
        for (VideoFrame& frame : reel->frames) {
            if (!mIsPlaying) break;
            mSound->Push(frame.sound);
            frame.sound.clear();
        }
        VideoFrame shown;
        bool isNew = false;
        while (!reel->frames.empty() && (reel->frames[0].time <= now || mShownUntil == 0)) {
            if (isNew) reel->spare.push_back(std::move(shown));
            shown = std::move(reel->frames[0]);
            reel->frames.pop_front();
            isNew = true;
            mShownUntil = shown.time + 1 / mFrameRate;
            if (!mIsPlaying) break;    // the first picture shows before it plays
        }
        if (isNew) {
            Show(shown);
            reel->spare.push_back(std::move(shown));
        }
        // When the reading thread is late, the video waits for it and leaves nothing out.
        if (reel->frames.empty() && !reel->isAtEnd) now = std::min(now, mShownUntil);
        isOver = mIsPlaying && reel->frames.empty() && reel->isAtEnd && now >= mShownUntil;
        mTime = now;
        reel->changed.notify_all();
    }
    if (!isOver) return;
    mIsPlaying = false;
    mIsOver = true;
    if (isLooping) Play();
    loopPointReached(this);
}

void VideoPlayer::Show(VideoFrame& frame) {
    if (!mTexture) mTexture = Make<Texture2D>(frame.width, frame.height);
    if (mTexture->width() != frame.width || mTexture->height() != frame.height)
        mTexture->Resize(frame.width, frame.height);
    mTexture->SetPixels(frame.pixels);
    mTexture->Apply();
}

void VideoPlayer::OnLateUpdate() {
    Camera* camera = mReel && mShownUntil > 0 ? object().GetComponent<Camera>() : nullptr;
    if (!camera) return;
    static const Asset<Material>& plain = *new Asset<Material>(Make<Material>(Shader::Find(Canvas::SHADER)));
    if (!mCover) {
        mCover = std::make_shared<CommandBuffer>();
        mCover->name = "VideoPlayer";
        camera->AddCommandBuffer(CameraEvent::AfterEverything, mCover);
    }
    float distance = camera->near * 1.1f + 0.01f;
    float height = camera->orthographic ? camera->orthographicSize * 2
                                        : 2 * distance * std::tan(camera->fieldOfView / DEGREES / 2);
    float aspect = float(mTexture->width()) / float(mTexture->height());
    height *= std::min(1.0f, camera->aspect() / aspect);
    PropertyBlock properties;
    properties.SetTexture("_MainTex", mTexture);
    mCover->Clear();
    mCover->DrawMesh(Mesh::Quad(), transform().localToWorld() * Trs({0, 0, distance}, {}, {height * aspect, height, 1}),
                     plain, 0, -1, &properties);
}

}
