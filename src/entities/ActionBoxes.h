#pragma once
#include <memory>
#include <vector>

#include "data/ActionConfig.h"

namespace Orvane {

// The check boxes and hit boxes of one motion or bullet. Their key frames carry the index.
struct ActionBoxes {
    explicit ActionBoxes(const FlxMap& row);

    std::vector<CheckBoxStruct> checks;
    std::vector<std::shared_ptr<const HitBoxStruct>> hits;
};

}
