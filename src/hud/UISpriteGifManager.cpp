/*
 * Keeps emotes by id in m_SpriteGif, filled from the XML list or one at a time by scripts. Load
 * parses the list and hands it to SetSpriteCfgConfig, which replaces the map; InsertSpriteGift
 * adds emotes with ids above m_nMaxID. Load does nothing once the map has an emote, so one that a
 * script adds first keeps the list from being read.
 */
#include "hud/UISpriteGifManager.h"

#include <algorithm>

#include "engine/objects/TextAsset.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

Task<bool> UISpriteGifManager::Load() {
    constexpr const char* LIST = "ui/hudsetting/sprite_gif.xml";
    // A call during another call's load returns true at once, before the emotes are there. After a
    // success loading stays true, so the file isn't read again.
    if (loading || !m_SpriteGif.empty()) co_return true;
    loading = true;
    try {
        auto list = co_await ResourceHelper::LoadResourceAsync<TextAsset>(LIST);
        const std::string xml = list ? list->text() : "";
        ResourceHelper::Release(LIST);
        if (xml.empty()) throw std::runtime_error(std::string("there is no emote list ") + LIST);
        const UISpriteGifConfig config = UISpriteGifConfig::Parse(xml);
        SetSpriteCfgConfig(&config);
    } catch (...) {
        loading = false;    // the next call tries again
        throw;
    }
    co_return true;
}

void UISpriteGifManager::SetSpriteCfgConfig(const UISpriteGifConfig* cfg) {
    // m_nMaxID and m_SpriteNameId are kept, so ids given out later stay above those used before.
    // If the list has an id twice, the later entry wins.
    m_SpriteGif.clear();
    if (!cfg) return;
    for (const UIGifXMLList& list : cfg->gifList) {
        auto gif = std::make_shared<UISpriteGif>();
        gif->Set(list);
        m_nMaxID = m_nMaxID == 0 ? list.ID : std::max(m_nMaxID, list.ID);
        m_SpriteGif[list.ID] = std::move(gif);
    }
}

std::shared_ptr<UISpriteGif> UISpriteGifManager::GetSpriteGif(int32_t id) const {
    auto found = m_SpriteGif.find(id);
    return found == m_SpriteGif.end() ? nullptr : found->second;
}

std::shared_ptr<UISpriteGif> UISpriteGifManager::InsertSpriteGift(int32_t firstSpriteId, const std::string& spritePath,
                                                                  const std::string& dynamicArt, int32_t frameTime,
                                                                  int32_t dynamicCount) {
    auto known = m_SpriteNameId.find(dynamicArt);
    // The id may since have been dropped or given to another emote by SetSpriteCfgConfig, hence
    // the comparison of fileName.
    if (known != m_SpriteNameId.end())
        if (auto gif = GetSpriteGif(known->second); gif && gif->fileName == dynamicArt) return gif;

    auto gif = std::make_shared<UISpriteGif>();
    gif->m_nID = ++m_nMaxID;
    gif->m_sClip = gif->fileName = dynamicArt;
    gif->m_path = spritePath;
    gif->frameTime = frameTime;
    gif->fristSpriteId = firstSpriteId;
    gif->m_FrameInfo = std::make_shared<std::vector<UISpriteGifFrame>>(size_t(std::max(dynamicCount, 0)));
    // "smile" with a count of 2 gives smile_0 and smile_1. The empty clip makes each frame use
    // spritePath.
    for (size_t i = 0; i < gif->m_FrameInfo->size(); ++i)
        (*gif->m_FrameInfo)[i].Set("", {dynamicArt + "_" + std::to_string(i), spritePath});
    m_SpriteGif[gif->m_nID] = gif;
    m_SpriteNameId[dynamicArt] = gif->m_nID;
    return gif;
}

}
