#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "hud/DynamicAtlasPage.h"

namespace Orvane {

// A texture that was packed.
struct SaveTextureData {
    int32_t texIndex = -1;    // of its page; -1: it was too large or of another format, and stays as it is
    int32_t referenceCount = 0;
    Rect rect;                   // in its page
    IntegerRectangle useArea;    // what was reserved for it
    Asset<Texture2D> own;        // without a page
};

// The pages, and what lies where.
class DynamicAtlas {
public:
    DynamicAtlas() { CreateNewPage(); }
    void SetTexture(const Asset<Texture2D>& texture, const std::string& name);
    void RemoveTexture(const std::string& name, bool clearRange);    // one user less
    SaveTextureData* GetSpriteData(const std::string& name);         // one more user; null when there is none
    const Asset<Texture2D>& GetTexture(int32_t pageIndex) const { return m_PageList.at(size_t(pageIndex))->texture(); }
    IntegerRectangle InsertArea(int32_t width, int32_t height, int32_t& pageIndex);
    const std::vector<std::unique_ptr<DynamicAtlasPage>>& pages() const { return m_PageList; }

private:
    DynamicAtlasPage& CreateNewPage();

    std::vector<std::unique_ptr<DynamicAtlasPage>> m_PageList;
    std::unordered_map<std::string, SaveTextureData> m_UsingTexture;
};

}
