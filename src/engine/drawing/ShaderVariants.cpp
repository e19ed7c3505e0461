#include "engine/drawing/ShaderVariants.h"

namespace Orvane {

void ShaderVariants::WarmUp() {
    for (auto& variant : variants) {
        if (!variant.shader) continue;
        uint64_t bits = 0;
        for (auto& keyword : variant.keywords)
            bits |= keyword == "SKINNED"   ? Shader::SKINNED
                    : keyword == "SHADOWS" ? Shader::SHADOWS
                                           : variant.shader->KeywordBit(keyword);
        variant.shader->Compile(bits);
    }
    mIsWarm = true;
}

}
