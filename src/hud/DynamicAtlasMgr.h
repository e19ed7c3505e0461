#pragma once
#include <memory>
#include <string>

#include "core/VxSingleton.h"
#include "engine/Sprite.h"

namespace Orvane {

class DynamicAtlas;

// Puts loose textures together into few while the game runs, and makes sprites of them by name.
class DynamicAtlasMgr : public VxSingleton<DynamicAtlasMgr> {
public:
    DynamicAtlasMgr();
    ~DynamicAtlasMgr();
    bool isExistsTexture(const std::string& name);                                // true counts as one more user
    void SetTexture(const Asset<Texture2D>& texture, const std::string& name);    // nothing when the name is known
    Asset<Sprite> GetDynamicSprite(const std::string& name);    // one more user; null for an unknown name
    void ReleaseTexture(const std::string& name);               // one user less; after the last its place is free

private:
    std::unique_ptr<DynamicAtlas> altas;    // null until it is first needed
};

}
