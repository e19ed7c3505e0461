#pragma once
#include <memory>
#include <vector>

#include "data/ActionConfig.h"

namespace Orvane {

// The check boxes and hit boxes of one action or bullet, by the index that their key frames tell.
struct ActionBoxes {
    explicit ActionBoxes(const FlxMap& row);

    std::vector<CheckBoxStruct> checks;
    std::vector<std::shared_ptr<const HitBoxStruct>> hits;
};

}
