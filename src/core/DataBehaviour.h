#pragma once
#include <cstdint>

#include "engine/Component.h"

namespace Orvane {

// Tells whose model an object is: the id of the entity.
class DataBehaviour : public Component {
public:
    int64_t id = 0;
};

}
