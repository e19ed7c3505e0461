// CAtlasMng: the archive of atlases that comes with the resources.
#include <algorithm>

#include "engine/objects/TextAsset.h"
#include "engine/system/Log.h"
#include "engine/system/Waits.h"
#include "hud/CAtlasMng.h"
#include "hud/SerializeText.h"
#include "hud/UISpriteGifManager.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    constexpr const char* ARCHIVE = "ui/hud/assets_all.bytes";
    constexpr uint8_t VERSION = 4;
}

Task<bool> CAtlasMng::LoadAltasData() {
    auto emotes = UISpriteGifManager::Instance()->Load();
    while (loading) co_await NextFrame();
    if (!Inited) {
        loading = true;
        try {
            auto archive = co_await ResourceHelper::LoadResourceAsync<TextAsset>(ARCHIVE);
            ReadData(archive ? archive->bytes() : std::span<const uint8_t>());
            ResourceHelper::Release(ARCHIVE);
        } catch (...) {
            loading = false;
            throw;
        }
    }
    while (!emotes.IsDone()) co_await NextFrame();    // wait, so that emotes that scripts add get later ids
    co_return Inited;
}

void CAtlasMng::ReadData(std::span<const uint8_t> bytes) {
    if (!bytes.empty() && m_TexAtlas.empty()) {
        CSerialize ar(SerializeType::read, bytes, int32_t(bytes.size()));
        Serialize(ar);
        MakeSpriteAtlasID();
        AdjustAtlasRect();
        Inited = true;
    }
    loading = false;
}

namespace {
    void ExchangeRecord(CSerialize& ar, auto& record) { record.Serailize(ar); }
    void ExchangeRecord(SerializeText& ar, auto& record) { record.SerializeToTxt(ar); }
}

template <class Archive> void CAtlasMng::Exchange(Archive& ar) {
    uint8_t version = VERSION;
    int32_t saveCount = 0;
    ar.ReadWriteValue("Version", version);
    if (version >= 3) ar.ReadWriteValue("SaveCount", saveCount);
    ar.SetVersion(version);

    OrderedMap<std::string, UISpriteInfo*> sprites;
    if (!ar.IsLoading())
        for (UISpriteInfo* sprite : GetAllSprite()) sprites[sprite->name] = sprite;
    ar.SerializeDictionary("AllSprite", sprites, [&](Archive&, std::string& key, UISpriteInfo*& sprite) {
        if (!sprite) sprite = AllocateSpriteData();
        ar.ReadWriteValue("Sprite", key);
        ExchangeRecord(ar, *sprite);
    });
    ar.SerializeDictionary("AllAtlas", m_TexAtlas, [&](Archive&, std::string& key, std::shared_ptr<UITexAtlas>& atlas) {
        if (!atlas) atlas = Make<UITexAtlas>();
        ar.ReadWriteValue("Atlas", key);
        ExchangeRecord(ar, *atlas);
    });
    if (!ar.IsLoading()) return;
    m_AllSprite.clear();
    m_SpritePtr.Clear();
    for (auto& [name, sprite] : sprites) {
        sprite->name = name;
        m_AllSprite[name] = sprite;
        m_SpritePtr.push_back(sprite);    // in the order of the archive, until MakeSpriteAtlasID
    }
}

void CAtlasMng::Serialize(CSerialize& ar) {
    Exchange(ar);
    Log::Info(std::to_string(m_AllSprite.size()) + "---------Serialize");
}

void CAtlasMng::SerializeToTxt(SerializeText& ar) {
    Exchange(ar);
    Log::Info(std::to_string(m_AllSprite.size()) + "---------SerializeToTxt");
}

namespace {
    // Puts all records into the table by their ids. Ids that are taken or too large are replaced by free ones; then it
    // returns true.
    template <class T, class Record> bool Number(CMyArray<T>& table, const std::vector<T>& all, int32_t Record::*id) {
        std::vector<T> aside;
        table.Clear();
        table.reserve(int32_t(all.size()));
        for (const T& one : all) {
            const int32_t slot = (*one).*id - 1;
            if (slot < 0 || slot > int32_t(all.size()) || (table.IsValid(slot) && table[slot])) aside.push_back(one);
            else table.GrowSet(slot, one);
        }
        for (const T& one : aside) {
            const int32_t slot = table.FindNextNull(0);
            table.GrowSet(slot, one);
            (*one).*id = slot + 1;
        }
        return !aside.empty();
    }
}

bool CAtlasMng::MakeSpriteAtlasID() {
    std::vector<std::shared_ptr<UITexAtlas>> atlases;
    for (auto& [name, atlas] : m_TexAtlas) atlases.push_back(atlas);
    const bool hasNewAtlasIds = Number(m_AtlasPtr, atlases, &UITexAtlas::m_nAtlasID);

    std::vector<UISpriteInfo*> sprites;
    for (int32_t i = 0; i < m_SpritePtr.size(); ++i) {
        if (!m_SpritePtr[i]) continue;
        sprites.push_back(m_SpritePtr[i]);
        sprites.back()->m_nAtlasID = AtlasNameToID(sprites.back()->m_szAtlasName);
    }
    const bool hasNewSpriteIds = Number(m_SpritePtr, sprites, &UISpriteInfo::m_nNameID);
    return hasNewAtlasIds || hasNewSpriteIds;
}

void CAtlasMng::AdjustAtlasRect() {
    for (int32_t a = 0; a < m_AtlasPtr.size(); ++a) {
        auto& atlas = m_AtlasPtr[a];
        if (!atlas) continue;
        atlas->Clear();
        for (int32_t i = 0; i < m_SpritePtr.size(); ++i)
            if (m_SpritePtr[i] && m_SpritePtr[i]->m_nAtlasID == atlas->m_nAtlasID)
                atlas->AddExistSprite(m_SpritePtr[i]);
        atlas->MergeFreeArea();
        if (atlas->m_Coordinates == UITexAtlas::TexCoords) atlas->FreeAreas.clear();    // free areas are in pixels
        atlas->UpdateUVRatio();
    }
}

}
