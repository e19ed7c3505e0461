#pragma once
#include <memory>
#include <string>

#include "core/VxSingleton.h"
#include "engine/drawing/Sprite.h"

namespace Orvane {

class DynamicAtlas;

// Copies single textures into a few large ones while the game runs, and makes sprites of them by name. Used by scripts.
class DynamicAtlasMgr : public VxSingleton<DynamicAtlasMgr> {
public:
    DynamicAtlasMgr();
    ~DynamicAtlasMgr();
    void DoClean() override;                          // forgets all textures; sprites in use keep theirs
    bool isExistsTexture(const std::string& name);    // if it is known, this counts one more user
    void SetTexture(const Asset<Texture2D>& texture, const std::string& name);    // does nothing if the name is known
    Asset<Sprite> GetDynamicSprite(const std::string& name);    // counts one more user; null: unknown name
    void ReleaseTexture(const std::string& name);    // counts one user less; without users its place is free again

private:
    std::unique_ptr<DynamicAtlas> altas;    // null until it is first needed
};

}
