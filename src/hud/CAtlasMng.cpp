#include "hud/CAtlasMng.h"

#include <deque>

#include "base/Numbers.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/system/Time.h"
#include "hud/HUDTitleRender.h"
#include "hud/UISpriteGifManager.h"

namespace Orvane {

// Looking up by id.

int32_t CAtlasMng::GetAtlasIDBySpriteID(int32_t id) const {
    const UISpriteInfo* sprite = GetSpriteByID(id);
    return sprite ? sprite->m_nAtlasID : 0;
}

bool CAtlasMng::IsLoadAtlasBySpriteID(int32_t id) const {
    auto atlas = GetAtlasByID(GetAtlasIDBySpriteID(id));
    return atlas && atlas->mainTexture;
}

int32_t CAtlasMng::GetSpriteWidth(int32_t id) const {
    const UISpriteInfo* sprite = GetSpriteByID(id);
    return sprite ? Truncate<int32_t>(sprite->outer.width + 0.5f) : 0;
}

int32_t CAtlasMng::GetSpriteHeight(int32_t id) const {
    const UISpriteInfo* sprite = GetSpriteByID(id);
    return sprite ? Truncate<int32_t>(sprite->outer.height + 0.5f) : 0;
}

// Looking up by name.

UISpriteInfo* CAtlasMng::GetSprite(std::string_view name) const {
    auto found = m_AllSprite.find(name);
    return found == m_AllSprite.end() ? nullptr : found->second;
}

int32_t CAtlasMng::GetSpriteAtlasID(std::string_view name) const {
    const UISpriteInfo* sprite = GetSprite(name);
    return sprite ? sprite->m_nAtlasID : 0;
}

std::string CAtlasMng::GetAtlasNameBySpriteName(std::string_view name) const {
    const UISpriteInfo* sprite = GetSprite(name);
    return sprite ? sprite->m_szAtlasName : "";
}

std::shared_ptr<UITexAtlas> CAtlasMng::GetAltas(std::string_view atlasName) const {
    auto atlas = m_TexAtlas.Find(atlasName);
    return atlas ? *atlas : nullptr;
}

int32_t CAtlasMng::AtlasNameToID(std::string_view atlasName) const {
    auto atlas = GetAltas(atlasName);
    return atlas ? atlas->m_nAtlasID : 0;
}

std::shared_ptr<UITexAtlas> CAtlasMng::GetAltasBySpriteName(std::string_view name, UISpriteInfo*& sprite) {
    sprite = GetSprite(name);
    auto atlas = sprite ? GetAltas(sprite->m_szAtlasName) : nullptr;
    if (!atlas) sprite = nullptr;
    else if (!atlas->mainTexture) QueryAltasTex(atlas, {});
    return atlas;
}

std::vector<UISpriteInfo*> CAtlasMng::GetAllSprite() const {
    std::vector<UISpriteInfo*> all;
    all.reserve(m_AllSprite.size());
    for (int32_t i = 0; i < m_SpritePtr.size(); ++i)
        if (m_SpritePtr[i] && GetSprite(m_SpritePtr[i]->name) == m_SpritePtr[i]) all.push_back(m_SpritePtr[i]);
    return all;
}

// Records of sprites.

UISpriteInfo* CAtlasMng::AllocateSpriteData() {
    static auto& all = *new std::deque<UISpriteInfo>;
    if (spritePools.empty()) return &all.emplace_back();
    UISpriteInfo* sprite = spritePools.back();
    spritePools.pop_back();
    return sprite;
}

void CAtlasMng::ReleaseSpriteData(UISpriteInfo* sprite) {
    if (!sprite) return;
    sprite->EndLife();
    *sprite = UISpriteInfo();
    spritePools.push_back(sprite);
}

IntegerRectangle CAtlasMng::AllocateRectangle(int32_t x, int32_t y, int32_t width, int32_t height) {
    if (width < 0 || height < 0) LogHelper::Error("error");
    return {x, y, width, height};
}

void CAtlasMng::RegSprite(UISpriteInfo* sprite) {
    m_AllSprite[sprite->name] = sprite;
    m_SpritePtr.GrowSet(sprite->m_nNameID - 1, sprite);
}

void CAtlasMng::UnRegSprite(UISpriteInfo* sprite) {
    if (!sprite) return;
    if (GetSprite(sprite->name) == sprite) m_AllSprite.erase(sprite->name);    // another sprite may have the same name
    if (GetSpriteByID(sprite->m_nNameID) == sprite) m_SpritePtr.Set(sprite->m_nNameID - 1, nullptr);
}

// Removing atlases.

void CAtlasMng::Clear() {
    for (int32_t i = 0; i < m_AtlasPtr.size(); ++i) {
        auto atlas = m_AtlasPtr[i];
        if (!atlas || atlas->m_nType != 1) continue;
        m_AtlasPtr.Set(i, nullptr);
        RemoveAtlas(atlas);
    }
}

void CAtlasMng::RemoveAtlas(const std::shared_ptr<UITexAtlas>& atlas) {
    // From m_SpritePtr, since m_AllSprite lacks sprites whose name was given to another one.
    std::vector<UISpriteInfo*> sprites;
    for (int32_t i = 0; i < m_SpritePtr.size(); ++i)
        if (m_SpritePtr[i]) sprites.push_back(m_SpritePtr[i]);
    atlas->RemoveSprite(sprites);
    m_TexAtlas.Remove(atlas->m_szAtlasName);
}

void CAtlasMng::Update() {
    for (int32_t i = 0; i < m_AtlasPtr.size(); ++i) {
        auto atlas = m_AtlasPtr[i];
        if (!atlas || !atlas->m_bSizeDirty) continue;
        atlas->m_bSizeDirty = false;
        GlobalContext::hudTitleRender->OnAtlasSizeChange(atlas.get());
    }
    ReleaseLogic();
}

void CAtlasMng::OnSwitchScene() { m_fNextUpdateTime = Time::now() + 60; }

int32_t CAtlasMng::InsertSpriteGift(int32_t firstSpriteId, const std::string& spritePath, const std::string& dynamicArt,
                                    int32_t frameTime, int32_t dynamicCount) {
    return UISpriteGifManager::Instance()
        ->InsertSpriteGift(firstSpriteId, spritePath, dynamicArt, frameTime, dynamicCount)
        ->m_nID;
}

}
