#pragma once
#include "engine/objects/Asset.h"

namespace Orvane {

// A video file of a bundle, for any number of players. It is decoded while it plays.
class VideoClip : public Resource {
public:
    VideoClip(std::shared_ptr<const std::string> file, double length) : mFile(std::move(file)), mLength(length) {}

    double length() const { return mLength; }    // seconds
    const std::shared_ptr<const std::string>& file() const { return mFile; }

private:
    void OnUnload() override { mFile = nullptr; }    // players that have begun keep the file
    std::shared_ptr<const std::string> mFile;
    double mLength;
};

}
