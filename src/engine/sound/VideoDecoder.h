#pragma once
#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "base/Vector.h"

namespace Orvane {

// One picture of a video, and the sound from it to the next.
struct VideoFrame {
    double time = 0;    // seconds from the start
    int width = 0, height = 0;
    std::vector<Color32> pixels;    // the lowest row first
    std::vector<int16_t> sound;     // left and right in turn, SOUND_RATE times a second
};

// Reads a video file picture by picture. It may live on any one thread.
class VideoDecoder {
public:
    static constexpr int SOUND_RATE = 48000;

    // Opens a path or a URL. Throws what is wrong with it; gives up once `isStopped`.
    VideoDecoder(const std::string& url, const std::atomic<bool>& isStopped);
    // Reads a file that lies in memory.
    VideoDecoder(std::shared_ptr<const std::string> file, const std::atomic<bool>& isStopped);
    ~VideoDecoder();

    double length() const { return mLength; }
    double frameRate() const { return mFrameRate; }
    int audioTrackCount() const { return mAudioTracks; }

    bool Read(VideoFrame& frame);    // false at the end; damaged parts in between are passed over
    void Rewind();

private:
    struct Parts;
    void Open(const std::string& url, const char* protocols, const std::atomic<bool>& isStopped);
    bool Decode();
    void ReadSound();
    std::unique_ptr<Parts> mParts;
    double mLength = 0, mFrameRate = 25;
    int mAudioTracks = 0;
};

}
