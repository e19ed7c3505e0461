#include "resources/DynamicAtlasPage.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/drawing/Graphics.h"

namespace Orvane {

namespace {
    // Appends what `divider` leaves of `area`, as rectangles that may overlap.
    void GenerateDividedAreas(const IntegerRectangle& divider, const IntegerRectangle& area,
                              std::vector<IntegerRectangle>& results) {
        auto add = [&](const IntegerRectangle& part) {
            if (part.width > 0 && part.height > 0) results.push_back(part);
        };
        add({divider.right(), area.y, area.right() - divider.right(), area.height});
        add({area.x, area.y, divider.x - area.x, area.height});
        add({area.x, divider.top(), area.width, area.top() - divider.top()});
        add({area.x, area.y, area.width, divider.y - area.y});
    }

    void RemoveBySwap(std::vector<IntegerRectangle>& areas, size_t i) {
        areas[i] = areas.back();
        areas.pop_back();
    }

    bool Contains(const IntegerRectangle& outer, const IntegerRectangle& inner) {
        return outer.x <= inner.x && outer.y <= inner.y && inner.right() <= outer.right() && inner.top() <= outer.top();
    }

    // Removes rectangles that lie inside others; of two equal ones the later.
    void FilterSubAreas(std::vector<IntegerRectangle>& areas) {
        for (size_t i = areas.size(); i-- > 0;) {
            bool isInside = false;
            for (size_t j = areas.size(); !isInside && j-- > 0;) isInside = i != j && Contains(areas[j], areas[i]);
            if (isInside) RemoveBySwap(areas, i);
        }
    }
}

DynamicAtlasPage::DynamicAtlasPage(int32_t index)
    : m_Texture(Make<Texture2D>(SIDE, SIDE)), m_FreeAreasList{{0, 0, SIDE, SIDE}}, m_Index(index) {
    m_Texture->wrap = Wrap::Clamp;
    m_Texture->name = Format("DynamicAtlas-{0}*{1}-{2}", SIDE, SIDE, index);
    m_Texture->Apply();
}

void DynamicAtlasPage::AddTexture(int32_t posX, int32_t posY, const Asset<Texture2D>& source) {
    Rect all{0, 0, float(source->width()), float(source->height())};
    Graphics::CopyTexture(source, all, m_Texture, posX, posY);
}

void DynamicAtlasPage::RemoveTexture(const Rect& rect) {
    std::vector<Color32> clear(size_t(rect.width) * size_t(rect.height), Color32(0, 0, 0, 0));
    m_Texture->SetPixels(int(rect.x), int(rect.y), int(rect.width), int(rect.height), clear);
    m_Texture->Apply();
}

// Chooses the leftmost rectangle that is large enough. One that fits exactly in width or height is taken before that.
int32_t DynamicAtlasPage::GetFreeAreaIndex(int32_t width, int32_t height) const {
    int32_t chosen = -1, bestX = SIDE + 1;
    for (size_t i = m_FreeAreasList.size(); i-- > 0;) {
        const IntegerRectangle& area = m_FreeAreasList[i];
        if (area.x >= bestX || area.width < width || area.height < height) continue;
        bool hasGutter = area.width >= width + PADDING && area.height >= height + PADDING;
        int32_t wantedWidth = width + (hasGutter ? PADDING : 0), wantedHeight = height + (hasGutter ? PADDING : 0);
        if (area.width == wantedWidth && area.width <= area.height && area.right() < SIDE) return int32_t(i);
        chosen = int32_t(i);
        bestX = area.x;
        if (area.height == wantedHeight && area.height <= area.width) return chosen;
    }
    return chosen;
}

void DynamicAtlasPage::TakeArea(const IntegerRectangle& target) {
    const IntegerRectangle divider{target.x, target.y, target.width + PADDING, target.height + PADDING};
    for (size_t i = m_FreeAreasList.size(); i-- > 0;) {
        const IntegerRectangle area = m_FreeAreasList[i];
        if (target.x >= area.right() || area.x > divider.right() || target.y >= area.top() || area.y > divider.top())
            continue;
        GenerateDividedAreas(divider, area, m_WaitAddNewAreaList);
        RemoveBySwap(m_FreeAreasList, i);
    }
    FilterSubAreas(m_WaitAddNewAreaList);
    m_FreeAreasList.insert(m_FreeAreasList.end(), m_WaitAddNewAreaList.rbegin(), m_WaitAddNewAreaList.rend());
    m_WaitAddNewAreaList.clear();
}

}
