/*
 * Copies a texture once for each new name and makes a fresh sprite from that copy on every
 * request.
 */
#include "hud/DynamicAtlasMgr.h"

namespace Orvane {

void DynamicAtlasMgr::SetTexture(const Asset<Texture2D>& texture, const std::string& name) {
    if (!isExistsTexture(name)) mTextures[name] = Make<Texture2D>(texture->ToPicture());
}

Asset<Sprite> DynamicAtlasMgr::GetDynamicSprite(const std::string& name) const {
    return Make<Sprite>(mTextures.at(name));
}

}
