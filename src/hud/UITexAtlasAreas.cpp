// UITexAtlas: the free areas. Their order decides where the next sprite is placed.
#include <algorithm>

#include "base/Numbers.h"
#include "engine/drawing/Texture2D.h"
#include "hud/CAtlasMng.h"

namespace Orvane {

namespace {
    // Shared edges count as inside, so an area that is used up completely contains its sprite.
    bool Contains(const IntegerRectangle& area, const IntegerRectangle& used) {
        return used.x >= area.x && used.right() <= area.right() && used.y >= area.y && used.top() <= area.top();
    }
    // Areas that merely touch don't intersect: right() and top() are the first pixels outside.
    bool Intersect(const IntegerRectangle& area, const IntegerRectangle& used) {
        return used.right() > area.x && used.x < area.right() && used.top() > area.y && used.y < area.top();
    }
    bool IsEmpty(const IntegerRectangle& area) { return area.width == 0 || area.height == 0; }

    // Negative sizes are dropped as well as zero.
    void AddUnlessEmpty(std::vector<IntegerRectangle>& areas, const IntegerRectangle& area) {
        if (area.width > 0 && area.height > 0) areas.push_back(area);
    }
}

void UITexAtlas::Clear() {
    // Just forgets the sprites; their records are neither unregistered nor given back to
    // CAtlasMng.
    UsingRects.clear();
    // Takes the current size, so the size has to be set first. Until this has run, a new atlas has
    // no free area and InsertArea finds no room.
    FreeAreas.assign(1, {0, 0, m_nTexWidth, m_nTexHeight});
}

std::optional<IntegerRectangle> UITexAtlas::InsertArea(float width, float height) {
    // Fractions are cut off: 32.9 becomes 32, and 0.5 becomes 0, for which there is no area.
    return InsertArea(Truncate<int32_t>(width), Truncate<int32_t>(height));
}

std::optional<IntegerRectangle> UITexAtlas::InsertArea(int32_t width, int32_t height) {
    if (width < 1 || height < 1 || width > m_nTexWidth || height > m_nTexHeight) return std::nullopt;
    // Takes the first area that is large enough, not the one that fits best.
    auto found = std::ranges::find_if(
        FreeAreas, [&](const IntegerRectangle& area) { return area.width >= width && area.height >= height; });
    if (found == FreeAreas.end()) return std::nullopt;
    // The new sprite sits in the lower left corner. 30 x 20 taken from {0, 0, 100, 100} leaves
    // {30, 0, 70, 20} to the right and {0, 20, 100, 80} above. These don't overlap, so no pixel is
    // given out twice. The area is copied because erasing it invalidates `found`.
    const IntegerRectangle area = *found, used{area.x, area.y, width, height};
    FreeAreas.erase(found);
    AddUnlessEmpty(FreeAreas, {used.right(), used.y, area.right() - used.right(), used.height});
    AddUnlessEmpty(FreeAreas, {area.x, used.top(), area.width, area.top() - used.top()});
    return used;
}

void UITexAtlas::AddExistSprite(UISpriteInfo* sprite) {
    if (!sprite) return;
    // The sprite is listed even if its rectangle turns out to be empty or lies outside the free
    // areas.
    UsingRects.push_back(sprite);
    UpdateFreeArea(*sprite);
}

// Removes the sprite's rectangle from the free areas.
void UITexAtlas::UpdateFreeArea(UISpriteInfo& sprite) {
    static constexpr int32_t LIMIT = 2 * Texture2D::MAX_SIDE;    // a damaged archive may have any number here
    auto whole = [](float value) { return std::clamp(Truncate<int32_t>(value), -LIMIT, LIMIT); };
    const Rect& outer = sprite.outer;
    // Sprites count y from the upper edge, areas from the lower one. In an atlas 256 high, a
    // sprite from y 16 to 56 has its lower edge at 256 - 56 = 200.
    const IntegerRectangle used{whole(outer.x), m_nTexHeight - whole(outer.yMax()), whole(outer.width),
                                whole(outer.height)};
    if (used.width <= 0 || used.height <= 0) return;

    // If the sprite lies inside one free area, that one alone is split, as the free areas don't
    // overlap.
    auto around = std::ranges::find_if(FreeAreas, [&](const IntegerRectangle& area) { return Contains(area, used); });
    if (around != FreeAreas.end()) {
        const IntegerRectangle area = *around;
        FreeAreas.erase(around);
        sprite.useArea = used;
        // Right and left parts are as high as the sprite, those above and below as wide as the
        // area. {20, 30, 10, 40} in {0, 0, 100, 100} leaves {30, 30, 70, 40}, {0, 70, 100, 30},
        // {0, 30, 20, 40} and {0, 0, 100, 30}: 9600 pixels, the whole without the sprite's 400.
        AddUnlessEmpty(FreeAreas, {used.right(), used.y, area.right() - used.right(), used.height});
        AddUnlessEmpty(FreeAreas, {area.x, used.top(), area.width, area.top() - used.top()});
        AddUnlessEmpty(FreeAreas, {area.x, used.y, used.x - area.x, used.height});
        AddUnlessEmpty(FreeAreas, {area.x, area.y, area.width, used.y - area.y});
        return;
    }
    // The overlapped areas are collected first because EraseArea appends to FreeAreas, which must
    // not happen while erase_if goes through it.
    std::vector<IntegerRectangle> touched;
    std::erase_if(FreeAreas, [&](const IntegerRectangle& area) {
        if (!Intersect(area, used)) return false;
        touched.push_back(area);
        return true;
    });
    for (const IntegerRectangle& area : touched) EraseArea(area, used);
}

// Adds the parts that a used rectangle leaves of a free area that it overlaps without lying inside it. Empty parts are
// added, too: MergeFreeArea removes them.
void UITexAtlas::EraseArea(const IntegerRectangle& f, const IntegerRectangle& e) {
    const int32_t left = e.x, right = e.right(), bottom = e.y, top = e.top();
    // The area is covered completely, so nothing is left of it.
    if (left <= f.x && right > f.right() && bottom <= f.y && top > f.top()) return;

    // NONE has to stay the first value: the table's shorter lists are filled up with zeros, which
    // the loop at the end skips.
    enum Part {
        NONE,
        ABOVE,
        BELOW,
        RIGHT_LOW,
        RIGHT_MIDDLE,
        RIGHT_HIGH,
        RIGHT_FULL,
        LEFT_LOW,
        LEFT_MIDDLE,
        LEFT_HIGH,
        LEFT_FULL,
        OVER,    // above the used rectangle, and as wide
        UNDER
    };
    // Each part is computed, even those that make no sense for the case at hand and may have
    // negative sizes; the table picks the valid ones.
    const IntegerRectangle parts[] = {{},
                                      {f.x, top, f.width, f.top() - top},
                                      {f.x, f.y, f.width, bottom - f.y},
                                      {right, f.y, f.right() - right, top - f.y},
                                      {right, bottom, f.right() - right, top - bottom},
                                      {right, bottom, f.right() - right, f.top() - bottom},
                                      {right, f.y, f.right() - right, f.height},
                                      {f.x, f.y, left - f.x, top - f.y},
                                      {f.x, bottom, left - f.x, top - bottom},
                                      {f.x, bottom, left - f.x, f.top() - bottom},
                                      {f.x, f.y, left - f.x, f.height},
                                      {left, top, right - left, f.top() - top},
                                      {left, f.y, right - left, bottom - f.y}};
    // Rows: where the used rectangle lies across; columns: at the bottom, in the middle, at the top, or over the whole
    // height.
    static constexpr Part LEFT_OVER[4][4][3] = {
        {{ABOVE}, {ABOVE, BELOW}, {BELOW}, {}},    // over the whole width
        {{ABOVE, RIGHT_LOW}, {ABOVE, BELOW, RIGHT_MIDDLE}, {RIGHT_HIGH, BELOW}, {RIGHT_FULL}},    // at the left
        {{ABOVE, LEFT_LOW}, {ABOVE, BELOW, LEFT_MIDDLE}, {BELOW, LEFT_HIGH}, {LEFT_FULL}},        // at the right
        {{LEFT_FULL, OVER, RIGHT_FULL}, {}, {LEFT_FULL, UNDER, RIGHT_FULL}, {LEFT_FULL, RIGHT_FULL}}};
    // Example: of the free area {0, 0, 100, 100}, {60, -10, 60, 50} covers the lower right corner.
    // Left 60 and right 120 give across 2, bottom -10 and top 40 give up 0. So ABOVE adds {0, 40,
    // 100, 60} and LEFT_LOW adds {0, 0, 60, 40}.
    const int across = left <= f.x ? (right >= f.right() ? 0 : 1) : right >= f.right() ? 2 : 3;
    // Middle in both directions means that the used rectangle lies inside. UpdateFreeArea handles
    // that case itself, so its entry in the table is empty.
    const int up = top <= f.top() ? (bottom <= f.y ? 0 : 1) : bottom >= f.y ? 2 : 3;
    for (Part part : LEFT_OVER[across][up])
        if (part != NONE) FreeAreas.push_back(parts[part]);
}

// Removes the first free area that shares a whole side with `t`, and returns both as one.
std::optional<IntegerRectangle> UITexAtlas::JoinWithNeighbour(const IntegerRectangle& t) {
    for (size_t i = 0; i < FreeAreas.size(); ++i) {
        const IntegerRectangle r = FreeAreas[i];
        // The whole side has to match, otherwise both together would be no rectangle. {0, 0, 30,
        // 20} and {30, 0, 70, 20} agree in y and height and touch at x 30, which gives {0, 0, 100,
        // 20}.
        const bool isBeside = t.y == r.y && t.height == r.height, isInLine = t.x == r.x && t.width == r.width;
        if (!(isBeside && (t.right() == r.x || t.x == r.right())) && !(isInLine && (t.top() == r.y || t.y == r.top())))
            continue;
        FreeAreas.erase(FreeAreas.begin() + std::ptrdiff_t(i));
        return isBeside && (t.right() == r.x || t.x == r.right())
                   ? IntegerRectangle{std::min(t.x, r.x), t.y, t.width + r.width, t.height}
                   : IntegerRectangle{t.x, std::min(t.y, r.y), t.width, t.height + r.height};
    }
    return std::nullopt;
}

bool UITexAtlas::MergeArea(IntegerRectangle area) {
    bool isJoined = false;
    // A joined area may fit a further neighbour: {0, 0, 100, 20} goes on to join {0, 20, 100, 80},
    // which undoes the split made by InsertArea. Each join takes an area out of the list, so the
    // loop ends.
    while (auto joined = JoinWithNeighbour(area)) {
        area = *joined;
        isJoined = true;
    }
    // The result goes to the end of the list, so InsertArea tries it after the other areas.
    FreeAreas.push_back(area);
    return isJoined;
}

void UITexAtlas::MergeFreeArea() {
    for (size_t i = 0; i < FreeAreas.size(); ++i) {
        const IntegerRectangle area = FreeAreas[i];
        // The area is taken out first, or it would be compared with itself. MergeArea appends it
        // again, so the list doesn't grow; an index is used because both steps invalidate
        // iterators.
        FreeAreas.erase(FreeAreas.begin() + std::ptrdiff_t(i));
        MergeArea(area);
    }
    // Drops the empty parts that EraseArea leaves. Until then they do no harm to InsertArea, which
    // looks for at least 1 x 1.
    std::erase_if(FreeAreas, IsEmpty);
}

}
