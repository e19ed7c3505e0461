#pragma once
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "resources/DynamicAtlasPage.h"

namespace Orvane {

// A texture that was added to the atlas.
struct SaveTextureData {
    int32_t texIndex = -1;    // index of its page; -1: it is too large or has another format, and is used as it is
    int32_t referenceCount = 0;
    Rect rect;                   // rectangle in its page
    IntegerRectangle useArea;    // the same, which is free again when its last user has gone
    Asset<Texture2D> own;        // the texture itself, if it has no page
};

// The pages of DynamicAtlasMgr, and where each texture is.
class DynamicAtlas {
public:
    DynamicAtlas() { CreateNewPage(); }
    void SetTexture(const Asset<Texture2D>& texture, const std::string& name);
    void RemoveTexture(const std::string& name, bool clearRange);    // counts one user less
    SaveTextureData* GetSpriteData(const std::string& name);         // counts one more user; null: unknown name
    const Asset<Texture2D>& GetTexture(int32_t pageIndex) const { return m_PageList.at(size_t(pageIndex))->texture(); }
    IntegerRectangle InsertArea(int32_t width, int32_t height, int32_t& pageIndex);
    const std::vector<std::unique_ptr<DynamicAtlasPage>>& pages() const { return m_PageList; }

private:
    DynamicAtlasPage& CreateNewPage();

    std::vector<std::unique_ptr<DynamicAtlasPage>> m_PageList;
    std::unordered_map<std::string, SaveTextureData> m_UsingTexture;
};

}
