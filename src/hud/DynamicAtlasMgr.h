#pragma once
#include <string>
#include <unordered_map>

#include "core/VxSingleton.h"
#include "engine/Sprite.h"

namespace Orvane {

// Atlases that are packed while the game runs: sprites of loose textures, by names.
class DynamicAtlasMgr : public VxSingleton<DynamicAtlasMgr> {
public:
    bool isExistsTexture(const std::string& name) const { return mTextures.contains(name); }
    void SetTexture(const Asset<Texture2D>& texture, const std::string& name);    // copies it; the first one counts
    Asset<Sprite> GetDynamicSprite(const std::string& name) const;

private:
    std::unordered_map<std::string, Asset<Texture2D>> mTextures;
};

}
