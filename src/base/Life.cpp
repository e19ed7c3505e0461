#include "base/Life.h"

#include "base/Text.h"

namespace Orvane {

void ThrowNull(const std::type_info& type) {
    throw std::runtime_error("the " + FullNameOf(type) + " is null or was destroyed");
}

}
