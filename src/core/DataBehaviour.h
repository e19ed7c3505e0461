#pragma once
#include <cstdint>

#include "engine/Component.h"

namespace Orvane {

// Stands on the model of an entity, and holds that entity's id.
class DataBehaviour : public Component {
public:
    int64_t id = 0;
};

}
