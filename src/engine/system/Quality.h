#pragma once
#include <cstdint>

namespace Orvane {

// How much effort goes into drawing. The drawing side reads it each frame.
class Quality {
public:
    enum class Anisotropic { Off, PerTexture, On };

    static int32_t level() { return sLevel; }
    static void SetLevel(int32_t level, bool withExpensive = false);    // 0 to 5; expensive: antialiasing, too
    static inline int32_t vSyncCount = 0;    // frames of the display for one of ours; 0: doesn't wait
    static inline Anisotropic anisotropic = Anisotropic::PerTexture;
    static inline int32_t antiAliasing = 0;            // samples: 0, 2, 4, 8
    static inline int32_t shaderMaxLod = INT32_MAX;    // shader variants above it are passed over

private:
    static inline int32_t sLevel = 2;
};

}
