#include "engine/AnimatorController.h"

#include "engine/Bundle.h"

namespace Orvane {

void AnimatorController::set_source(const Value& paths) {
    for (auto& path : paths.list())
        if (auto clip = Bundle::Find<AnimationClip>(path.text())) clips.push_back(clip);
}

}
