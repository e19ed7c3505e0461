#pragma once
#include <string>
#include <vector>

#include "engine/drawing/Shader.h"

namespace Orvane {

// Shaders with the sets of keywords that the game uses, so that they can be compiled before anybody sees them.
class ShaderVariants : public Resource {
public:
    struct Variant {
        Asset<Shader> shader;
        // SKINNED: on what follows bones; SHADOWS: while a light throws them on what is lit.
        std::vector<std::string> keywords;
        void Compile() const;    // now, unless it was compiled before
    };
    std::vector<Variant> variants;
};

}
