/*
 * Loads the sprites of a texture into a list and looks them up there by id or name.
 */
#include "hud/SpriteAsset.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

Task<> SpriteAsset::LoadSprites(std::string path) {
    for (auto& sprite : co_await ResourceHelper::LoadTextureSprites(std::move(path)))
        if (sprite) Add(sprite);
    // The first sprite's texture stands for the whole list. With no sprites it stays unset, but
    // onLoaded is still raised.
    if (!listSpriteInfor.empty()) texSource = listSpriteInfor[0].sprite->texture;
    onLoaded();
}

void SpriteAsset::Add(const Asset<Sprite>& sprite) {
    std::string_view number = sprite->name;
    // "icon_12" leaves "12"; a name without "_" is parsed whole. If no number results, the id is
    // -1.
    if (size_t line = number.find('_'); line != number.npos) number.remove_prefix(line + 1);
    listSpriteInfor.push_back(
        {ParseNumber<int32_t>(number).value_or(-1), sprite->name, sprite->pivot, sprite->rect, sprite});
}

// The result points into listSpriteInfor, so a later Add can invalidate it.
const SpriteInfor* SpriteAsset::Find(std::string_view name) const {
    if (listSpriteInfor.empty()) return nullptr;
    auto isNumber = [](std::string_view text) {
        return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
    };
    if (name.starts_with('#') && isNumber(name.substr(1)))
        if (auto id = ParseNumber<int32_t>(name.substr(1))) {
            for (auto& sprite : listSpriteInfor)
                if (sprite.ID == *id) return &sprite;
            // An unknown id ends here, without a search by name.
            return &listSpriteInfor[0];
        }
    for (auto& sprite : listSpriteInfor)
        if (sprite.name == name) return &sprite;
    return &listSpriteInfor[0];
}

}
