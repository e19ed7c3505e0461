#include "engine/motion/AnimationClip.h"

#include <stdexcept>

#include "base/Enum.h"
#include "engine/bundles/Bundle.h"
#include "engine/motion/ClipTracks.h"
#include "engine/motion/Skeleton.h"
#include "engine/system/Log.h"

namespace Orvane {

std::function<std::shared_ptr<AnimationClip>()> AnimationClip::Read(const Value& source) {
    float length = source["length"].ToFloat();
    if (!(length > 0) || length > ClipTracks::LONGEST)
        throw std::runtime_error("its length can't be " + source["length"].ToText());
    auto wrap = ParseEnum<WrapMode>(source["wrap"].text());
    if (!wrap && source.Has("wrap")) throw std::runtime_error("there is no wrap " + source["wrap"].ToText());
    return [length, wrap, tracks = ClipTracks::Read(source["poses"], length, wrap == WrapMode::Loop)] {
        auto clip = Make<AnimationClip>();
        clip->length = length;
        clip->wrapMode = wrap.value_or(WrapMode::Once);
        clip->mTracks = tracks;
        return clip;
    };
}

std::vector<std::pair<std::string, Asset<AnimationClip>>> AnimationClip::FindAll(const Value& paths) {
    std::vector<std::pair<std::string, Asset<AnimationClip>>> clips;
    for (auto& [name, path] : paths.map()) {
        auto clip = Bundle::Find<AnimationClip>(path.text());
        if (!clip) Log::Warning("There is no animation clip " + path.ToText());
        else if (clip->name != name) {
            clip = Make<AnimationClip>(*clip);
            clip->name = name;
        }
        clips.emplace_back(name, clip);
    }
    return clips;
}

void AnimationClip::Sample(SceneObject& object, float time) const {
    if (!mTracks) return;
    auto& skeleton = Skeleton::Of(object);
    Skeleton::Links links;
    skeleton.Begin();
    skeleton.Add(*mTracks, links, time, 1);
    skeleton.Show();
}

}
