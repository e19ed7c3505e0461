#pragma once
#include <cstdint>

namespace Orvane {

// How a material of an entity is drawn. Scripts use the numbers in SetShaderTypeFilters.
enum class ShaderType : int32_t {
    Default = 0,
    Color = 1,
    Texture = 2,
    TextureForceTransparent = 3,
    Rim = 4,
    TransparentXray = 5,
    Xray = 6,
    UIPlayer = 7,
    VxPlayer = 8,
    VxPlayerUltimate = 9,
    VxCharacter = 10,
    VxCharacterTransparent = 11,
    VxCharacterCubemap = 12,
    VxCharacterCubemapXray = 13,
    VxMatcap = 14,
    Others = 15,
    UltimateTransparent = 16,
    PureTextureForceTransparent = 17
};

}
