#pragma once
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "base/Value.h"
#include "engine/objects/Asset.h"

namespace Orvane {

class ClipTracks;
class SceneObject;

enum class WrapMode : uint8_t {
    Default,    // of a state: as its clip says; of a clip: Once
    Once,       // ends, and then its time is 0
    Loop,
    PingPong,       // forth and back
    ClampForever    // keeps its last pose while time runs on
};

// A recorded motion: how bones turn, and how their root moves from its place. Tracks go by the names of bones below the
// object that is moved; bones that it lacks are passed over.
class AnimationClip : public Resource {
public:
    float length = 0;    // seconds
    WrapMode wrapMode = WrapMode::Once;

    // {"length": 0.8, "wrap": "Loop", "poses": [[time, {"root": [x, y, z], "Bip001 Head": [x, y, z], ...}], ...]}:
    // "root" in metres, the others in degrees. Reads it on any thread, or throws what is wrong; the function that it
    // returns makes the clip, on the main thread.
    static std::function<std::shared_ptr<AnimationClip>()> Read(const Value& source);
    // Finds the clips that the source of an Animation or Animator names: {"stand": "Assets/.../stand.anim", ...}. For
    // another name than its own a clip is copied. Missing ones are logged and null.
    static std::vector<std::pair<std::string, Asset<AnimationClip>>> FindAll(const Value& paths);

    // Brings the object into the pose at `time`, from 0 to the length.
    void Sample(SceneObject& object, float time) const;

    const std::shared_ptr<const ClipTracks>& tracks() const { return mTracks; }    // null: it moves nothing

private:
    void OnUnload() override { mTracks.reset(); }
    std::shared_ptr<const ClipTracks> mTracks;
};

}
