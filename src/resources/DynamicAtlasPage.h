#pragma once
#include <vector>

#include "engine/drawing/Texture2D.h"
#include "resources/IntegerRectangle.h"

namespace Orvane {

// A large texture into which others are copied, and the list of free rectangles in it, which may overlap.
class DynamicAtlasPage {
public:
    static constexpr int32_t SIDE = 1024;
    static constexpr int32_t PADDING = 4;    // free pixels to the right of each texture and above it

    explicit DynamicAtlasPage(int32_t index);
    void AddTexture(int32_t posX, int32_t posY, const Asset<Texture2D>& source);
    void RemoveTexture(const Rect& rect);    // clears these pixels
    // Index of a free rectangle of this size; -1: there is none.
    int32_t GetFreeAreaIndex(int32_t width, int32_t height) const;
    void TakeArea(const IntegerRectangle& target);    // removes this rectangle from the free ones
    void AddFreeArea(const IntegerRectangle& area) { m_FreeAreasList.push_back(area); }

    const Asset<Texture2D>& texture() const { return m_Texture; }
    const std::vector<IntegerRectangle>& freeAreasList() const { return m_FreeAreasList; }
    int32_t index() const { return m_Index; }

private:
    Asset<Texture2D> m_Texture;
    std::vector<IntegerRectangle> m_FreeAreasList;
    std::vector<IntegerRectangle> m_WaitAddNewAreaList;    // only used during TakeArea; kept for its memory
    int32_t m_Index;
};

}
