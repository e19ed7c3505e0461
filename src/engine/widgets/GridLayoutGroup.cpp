#include "engine/widgets/GridLayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    int RowsFor(int cells, int inOne) { return (cells + inOne - 1) / inOne; }
}

int GridLayoutGroup::CountCells() const {
    int count = 0;
    for (Transform* child : transform().children()) count += child->object().activeSelf() && RectTransform::Of(child);
    return count;
}

Vector2 GridLayoutGroup::SizeOf(int columns, int rows) const {
    Vector2 cells(columns, rows), gaps = glm::max(cells - Vector2(1), Vector2(0));
    return cells * cellSize + gaps * spacing + Vector2(padding.x + padding.z, padding.y + padding.w);
}

Vector2 GridLayoutGroup::GetPreferredSize() const {
    int cells = CountCells(), fixed = std::max(constraintCount, 1);
    if (constraint == GridConstraint::FixedColumnCount) return SizeOf(fixed, RowsFor(cells, fixed));
    if (constraint == GridConstraint::FixedRowCount) return SizeOf(RowsFor(cells, fixed), fixed);
    // As many columns as its width has room for tell the height; the width alone would be a square's.
    int square = std::max(int(std::ceil(std::sqrt(float(cells)))), 1);
    return {SizeOf(square, 1).x, SizeOf(1, RowsFor(cells, FittingCells(0))).y};
}

Vector2 GridLayoutGroup::GetMinSize() const {
    Vector2 preferred = GetPreferredSize();
    return constraint == GridConstraint::Flexible ? Vector2(SizeOf(1, 1).x, preferred.y) : preferred;
}

int GridLayoutGroup::FittingCells(int axis) const {
    float room = rect().size()[axis] - padding[axis] - padding[axis + 2] + spacing[axis],
          step = cellSize[axis] + spacing[axis];
    return step > 0 ? std::max(int(std::min(room / step + 0.001f, 100000.0f)), 1) : 100000;
}

void GridLayoutGroup::LayOut() {
    int cells = CountCells(), fixed = std::max(constraintCount, 1);
    if (cells == 0) return;
    bool isAcross = startAxis == GridAxis::Horizontal;
    int columns = FittingCells(0), rows = FittingCells(1);
    if (constraint == GridConstraint::FixedColumnCount) {
        columns = fixed;
        rows = RowsFor(cells, columns);
    } else if (constraint == GridConstraint::FixedRowCount) {
        rows = fixed;
        columns = RowsFor(cells, rows);
    }
    int inLine = std::min(isAcross ? columns : rows, cells), lines = RowsFor(cells, inLine);
    Vector2 used = SizeOf(isAcross ? inLine : lines, isAcross ? lines : inLine), free = rect().size() - used;
    // From the upper left corner to that of the cells.
    Vector2 start(padding.x + free.x * float(int(childAlignment) % 3) / 2,
                  padding.w + free.y * float(int(childAlignment) / 3) / 2);
    Vector2 block = used - Vector2(padding.x + padding.z, padding.y + padding.w);

    int i = 0;
    for (Transform* child : transform().children()) {
        RectTransform* cell = child->object().activeSelf() ? RectTransform::Of(child) : nullptr;
        if (!cell) continue;
        Vector2 at(isAcross ? i % inLine : i / inLine, isAcross ? i / inLine : i % inLine);
        at *= cellSize + spacing;
        if (startCorner == GridCorner::UpperRight || startCorner == GridCorner::LowerRight)
            at.x = block.x - cellSize.x - at.x;
        if (startCorner >= GridCorner::LowerLeft) at.y = block.y - cellSize.y - at.y;
        at += start;
        cell->set_anchorMin({0, 1});
        cell->set_anchorMax({0, 1});
        cell->set_sizeDelta(cellSize);
        cell->set_anchoredPosition(Vector2(at.x, -at.y) + Vector2(cell->pivot().x, cell->pivot().y - 1) * cellSize);
        ++i;
    }
}

}
