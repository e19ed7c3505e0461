#pragma once
#include <string>

#include "base/Delegate.h"

namespace Orvane {

// Whoever keeps the files hears on the main thread of a bundle with an asset that can't be read.
struct BundleDamage {
    static inline Delegate<void(const std::string& path)>& onFound = *new Delegate<void(const std::string& path)>;
};

}
