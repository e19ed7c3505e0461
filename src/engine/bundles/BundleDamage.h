#pragma once
#include <string>

#include "base/Delegate.h"

namespace Orvane {

// onFound is called on the main thread, with the path of a bundle in which an asset can't be read. Whoever downloads
// bundles sets it, to fetch the file again.
struct BundleDamage {
    static inline Delegate<void(const std::string& path)>& onFound = *new Delegate<void(const std::string& path)>;
};

}
