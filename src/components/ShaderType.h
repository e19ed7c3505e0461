#pragma once
#include <cstdint>

namespace Orvane {

// How the materials of entities are drawn.
enum class ShaderType : int32_t {
    Default,
    Color,
    Texture,
    TextureForceTransparent,
    Rim,
    TransparentXray,
    Xray,
    UIPlayer,
    VxPlayer,
    VxPlayerUltimate,
    VxCharacter,
    VxCharacterTransparent,
    VxCharacterCubemap,
    VxCharacterCubemapXray,
    VxMatcap,
    Others,
    UltimateTransparent,
    PureTextureForceTransparent
};

}
