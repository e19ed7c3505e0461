// CAtlasMng: finds or loads sprites by name.
#include <algorithm>

#include "core/LogHelper.h"
#include "hud/CAtlasMng.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    constexpr const char* HUD_SHEET = "UI/Hud/hud.png";
    constexpr const char* DAMAGE_FOLDER = "UI/HudDamage/";

    Task<Asset<Sprite>> LoadSprite(std::string path, std::string name) {
        return ResourceHelper::resLoader->LoadSubSpriteAsync(std::move(path), std::move(name), {});
    }

    // Whoever asks for a sprite without users is counted as its user. Further requests aren't counted.
    int32_t Use(UISpriteInfo& sprite) {
        if (!sprite.m_bStatic) sprite.m_nRef = std::max(sprite.m_nRef, 1);
        return sprite.m_nNameID;
    }
}

Task<int32_t> CAtlasMng::SpriteNameToID(std::string name, std::string texturePath) {
    return Instance()->NameToID(std::move(name), std::move(texturePath), true);
}

Task<int32_t> CAtlasMng::SpriteNameToGif(std::string textureName, std::string spriteName) {
    return Instance()->NameToGifID(std::move(spriteName), std::move(textureName));
}

Task<int32_t> CAtlasMng::NameToID(std::string name, std::string texturePath, bool isDYNAMIC) {
    if (name.empty()) co_return 0;
    if (!isDYNAMIC) texturePath = HUD_SHEET;
    Asset<Sprite> sprite;
    const bool isDamage = texturePath.empty();
    if (isDamage) {
        isDYNAMIC = false;
        sprite = co_await LoadSprite(std::string(DAMAGE_FOLDER) + "HudDamage.png", name);
        if (sprite) texturePath = DAMAGE_FOLDER + sprite->texture->name + ".png";
    }
    if (UISpriteInfo* known = GetSprite(name)) {
        const int32_t id = Use(*known);
        if (!isDamage && GetAltas(texturePath)) sprite = co_await LoadSprite(texturePath, name);
        RefreshSheet(texturePath, sprite);
        co_return id;
    }
    if (!isDamage) sprite = co_await LoadSprite(texturePath, name);
    if (!isDYNAMIC) co_return AddSpriteByPath(sprite, texturePath);

    if (!sprite) LogHelper::Warning("AtlasMng can not load sprite at path:" + texturePath + " by " + name);
    co_return sprite ? AddByName(sprite, name, {}) : 0;
}

Task<int32_t> CAtlasMng::NameToGifID(std::string name, std::string texturePath) {
    if (name.empty()) co_return 0;
    if (UISpriteInfo* known = GetSprite(name)) {
        const int32_t id = Use(*known);
        if (GetAltas(texturePath)) RefreshSheet(texturePath, co_await LoadSprite(texturePath, name));
        co_return id;
    }
    co_return AddSpriteByPath(co_await LoadSprite(texturePath, name), texturePath);
}

Task<int32_t> CAtlasMng::NameToIdByOne(std::string name, std::string texturePath) {
    if (name.empty() || texturePath.empty()) co_return 0;
    if (UISpriteInfo* known = GetSprite(name)) co_return Use(*known);
    auto texture = co_await ResourceHelper::LoadResourceAsync<Texture2D>(texturePath);
    if (!texture) LogHelper::Warning("AtlasMng can not load sprite at path:" + texturePath);
    co_return texture ? AddByName({}, name, texture) : 0;
}

// If the sheet's texture was loaded again, its atlas must show the new one.
void CAtlasMng::RefreshSheet(std::string_view texturePath, const Asset<Sprite>& sprite) {
    auto atlas = GetAltas(texturePath);
    if (atlas && atlas->m_bSheet && sprite) atlas->mainTexture = sprite->texture;
}

int32_t CAtlasMng::AddByName(const Asset<Sprite>& sprite, const std::string& name, const Asset<Texture>& texture) {
    if (UISpriteInfo* known = GetSprite(name)) return Use(*known);    // it was added while the texture was loading
    UISpriteInfo* added = AddSprite(sprite, name, texture);
    if (!added) return 0;
    ++added->m_nRef;
    return added->m_nNameID;
}

int32_t CAtlasMng::AddSpriteByPath(const Asset<Sprite>& sprite, const std::string& texturePath) {
    if (!sprite) return 0;
    auto atlas = GetAltas(texturePath);
    if (!atlas) {
        atlas = CopyAtlas(sprite->texture, texturePath);
        m_AtlasPtr.push_back(atlas);
        atlas->m_nAtlasID = m_AtlasPtr.size();
        m_TexAtlas.Set(texturePath, atlas);
    }
    UISpriteInfo* info = AllocateSpriteData();
    info->Copy(*sprite, *atlas, m_SpritePtr.FindNextNull(0) + 1);
    m_SpritePtr.GrowSet(info->m_nNameID - 1, info);
    m_AllSprite.try_emplace(info->name, info);
    return info->m_nNameID;
}

std::shared_ptr<UITexAtlas> CAtlasMng::CopyAtlas(const Asset<Texture>& texture, const std::string& textureName) {
    auto atlas = Make<UITexAtlas>();
    atlas->m_szAtlasName = textureName;
    atlas->mainTexture = texture;
    atlas->m_bSheet = true;
    atlas->m_bLoaded = bool(texture);
    atlas->SetTextureSizeByTexture(texture);
    atlas->UpdateUVRatio();
    return atlas;
}

}
