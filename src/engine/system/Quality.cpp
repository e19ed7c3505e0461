#include "engine/system/Quality.h"

#include <algorithm>

namespace Orvane {

void Quality::SetLevel(int32_t level, bool withExpensive) {
    sLevel = std::clamp(level, 0, 5);
    anisotropic = sLevel < 2 ? Anisotropic::Off : sLevel < 4 ? Anisotropic::PerTexture : Anisotropic::On;
    if (withExpensive) antiAliasing = sLevel < 4 ? 0 : sLevel < 5 ? 2 : 4;
}

}
