#pragma once
#include <cstdint>

namespace Orvane {

// The looks that VxMaterial::SetMaterialEffect can give a model, with their arguments. Scripts use the numbers. A
// colour is a Color object. With `replaceDefault` the look also becomes the default one.
struct MaterialPreset {
    enum : int32_t {
        DeathFade = 0,      // {float seconds}
        HitFlash = 1,       // {colour, float seconds}
        Transparent = 2,    // {bool half}
        Default = 3,
        Xray = 4,       // {colour, float power, float intensity, bool transparent, bool replaceDefault}
        UILight = 6,    // {float direction, float power, float intensity}
        Texture = 7,    // the plain texture
        Player = 8,
        PlayerUltimate = 9,    // {texture, colour, speed, colour, power, speed, colour, power, speed}
        Character = 10,
        CharacterTransparent = 11,
        CharacterCubemap = 12,
        CharacterCubemapXray = 13    // {colour, float power, float intensity, bool replaceDefault}
    };
};

}
