#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"

namespace Orvane {

// What an AnimationClip moves, as poses at equal distances of about a thirtieth of a second. It never changes and may
// be read on any thread.
class ClipTracks {
public:
    static constexpr float RATE = 30;                     // poses a second
    static constexpr float LONGEST = 600;                 // seconds
    static constexpr std::string_view ROOT = "Bip001";    // the bone that the track "root" moves

    struct Track {
        std::string bone;
        size_t hash;    // of the name
    };
    struct Moment {     // between two poses
        size_t pose;    // the number of the earlier one
        float part;     // how far on the way to the next one, from 0 to below 1
    };

    // Throws what is wrong with the poses of a clip's source.
    static std::shared_ptr<const ClipTracks> Read(const Value& poses, float length, bool isLoop);

    const std::vector<Track>& tracks() const { return mTracks; }
    bool movesRoot() const { return !mPlaces.empty(); }
    Moment At(float time) const;
    Quaternion Turn(size_t track, const Moment& at) const;
    Vector3 Place(const Moment& at) const;    // where the root is, seen from where it rests

private:
    std::vector<Track> mTracks;
    std::vector<Quaternion> mTurns;    // pose after pose, each in the order of the tracks
    std::vector<Vector3> mPlaces;      // one a pose, or none
    size_t mPoses = 0;
    float mLength = 0;
};

inline Quaternion ClipTracks::Turn(size_t track, const Moment& at) const {
    const Quaternion& a = mTurns[at.pose * mTracks.size() + track];
    if (at.part == 0) return a;
    return a * (1 - at.part) + mTurns[(at.pose + 1) * mTracks.size() + track] * at.part;    // its length is about 1
}

inline Vector3 ClipTracks::Place(const Moment& at) const {
    return at.part == 0 ? mPlaces[at.pose] : Lerp(mPlaces[at.pose], mPlaces[at.pose + 1], at.part);
}

}
