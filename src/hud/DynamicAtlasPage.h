#pragma once
#include <vector>

#include "engine/Texture2D.h"
#include "hud/IntegerRectangle.h"

namespace Orvane {

// One texture that others are copied into, and the free rectangles in it. They may overlap.
class DynamicAtlasPage {
public:
    static constexpr int32_t SIDE = 1024;
    static constexpr int32_t PADDING = 4;    // pixels that stay free to the right of each texture and above it

    explicit DynamicAtlasPage(int32_t index);
    void AddTexture(int32_t posX, int32_t posY, const Asset<Texture2D>& source);
    void RemoveTexture(const Rect& rect);                             // clears it
    int32_t GetFreeAreaIndex(int32_t width, int32_t height) const;    // -1: no room
    void TakeArea(const IntegerRectangle& target);                    // it isn't free any more
    void AddFreeArea(const IntegerRectangle& area) { m_FreeAreasList.push_back(area); }

    const Asset<Texture2D>& texture() const { return m_Texture; }
    const std::vector<IntegerRectangle>& freeAreasList() const { return m_FreeAreasList; }
    int32_t index() const { return m_Index; }

private:
    Asset<Texture2D> m_Texture;
    std::vector<IntegerRectangle> m_FreeAreasList;
    std::vector<IntegerRectangle> m_WaitAddNewAreaList, mBeside;    // used during one call
    int32_t m_Index;
};

}
