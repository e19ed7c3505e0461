#include "resources/DynamicAtlas.h"

#include "core/LogHelper.h"

namespace Orvane {

DynamicAtlasPage& DynamicAtlas::CreateNewPage() {
    return *m_PageList.emplace_back(std::make_unique<DynamicAtlasPage>(int32_t(m_PageList.size())));
}

void DynamicAtlas::SetTexture(const Asset<Texture2D>& texture, const std::string& name) {
    if (m_UsingTexture.contains(name)) return;
    const int32_t width = texture->width(), height = texture->height();
    SaveTextureData data;
    const bool isTooLarge = std::max(width, height) > DynamicAtlasPage::SIDE;
    if (isTooLarge) LogHelper::Error("To Large Texture for atlas");
    if (isTooLarge || texture->format() != PixelFormat::Rgba8) {
        data.own = texture;
    } else {
        data.useArea = InsertArea(width, height, data.texIndex);
        data.rect = data.useArea.rect();
        m_PageList[size_t(data.texIndex)]->AddTexture(data.useArea.x, data.useArea.y, texture);
    }
    m_UsingTexture.emplace(name, std::move(data));
}

SaveTextureData* DynamicAtlas::GetSpriteData(const std::string& name) {
    auto found = m_UsingTexture.find(name);
    if (found == m_UsingTexture.end()) return nullptr;
    if (found->second.texIndex < 0 && !found->second.own) {    // the texture's bundle has been unloaded
        m_UsingTexture.erase(found);
        return nullptr;
    }
    ++found->second.referenceCount;
    return &found->second;
}

IntegerRectangle DynamicAtlas::InsertArea(int32_t width, int32_t height, int32_t& pageIndex) {
    DynamicAtlasPage* page = nullptr;
    int32_t place = -1;
    for (size_t i = 0; i < m_PageList.size() && place < 0; ++i) {
        page = m_PageList[i].get();
        place = page->GetFreeAreaIndex(width, height);
    }
    if (place < 0) {
        LogHelper::Error("No Free Area----Create New Page");
        page = &CreateNewPage();
        place = 0;
    }
    const IntegerRectangle& area = page->freeAreasList()[size_t(place)];
    IntegerRectangle target{area.x, area.y, width, height};
    page->TakeArea(target);
    pageIndex = page->index();
    return target;
}

void DynamicAtlas::RemoveTexture(const std::string& name, bool clearRange) {
    auto found = m_UsingTexture.find(name);
    if (found == m_UsingTexture.end() || --found->second.referenceCount >= 1) return;
    const SaveTextureData& data = found->second;
    if (data.texIndex >= 0) {
        DynamicAtlasPage& page = *m_PageList[size_t(data.texIndex)];
        if (clearRange) {
            LogHelper::Info("Remove Texture:" + name);
            page.RemoveTexture(data.rect);
        }
        page.AddFreeArea(data.useArea);
    }
    m_UsingTexture.erase(found);
}

}
