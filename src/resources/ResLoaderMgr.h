#pragma once
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

// Finds and loads assets by their paths.
class ResLoaderMgr : public VxSingleton<ResLoaderMgr> {
public:
};

}
