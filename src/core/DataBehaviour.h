#pragma once
#include <cstdint>

#include "engine/objects/Component.h"

namespace Orvane {

// On the model of an entity: holds that entity's id.
class DataBehaviour : public Component {
public:
    int64_t id = 0;
};

}
