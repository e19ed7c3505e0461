#include "engine/drawing/ShaderVariants.h"

namespace Orvane {

void ShaderVariants::Variant::Compile() const {
    if (!shader) return;
    uint64_t bits = 0;
    for (auto& keyword : keywords)
        bits |= keyword == "SKINNED"   ? Shader::SKINNED
                : keyword == "SHADOWS" ? Shader::SHADOWS
                                       : shader->KeywordBit(keyword);
    shader->Compile(bits);
}

}
