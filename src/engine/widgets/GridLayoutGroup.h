#pragma once
#include "engine/widgets/Layout.h"
#include "engine/widgets/TextGenerator.h"

namespace Orvane {

enum class GridConstraint : uint8_t { Flexible, FixedColumnCount, FixedRowCount };
enum class GridAxis : uint8_t { Horizontal, Vertical };
enum class GridCorner : uint8_t { UpperLeft, UpperRight, LowerLeft, LowerRight };

// Places the active rectangles right below its own in rows and columns, all of one size.
class GridLayoutGroup final : public Layout {
public:
    Vector2 cellSize{100, 100}, spacing;
    Vector4 padding;    // left, bottom, right, top
    GridCorner startCorner = GridCorner::UpperLeft;
    GridAxis startAxis = GridAxis::Horizontal;    // along which it places first
    TextAnchor childAlignment = TextAnchor::UpperLeft;
    // Flexible: as many columns or rows as the rectangle has room for.
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;

    void LayOut() override;
    // Flexible: as wide as a square of all cells, and as high as the cells need at the present width.
    Vector2 GetPreferredSize() const;
    Vector2 GetMinSize() const;    // the same, but Flexible is as wide as one column

    template <class F> static void Fields(F& field) {
        field("cellSize", &GridLayoutGroup::cellSize);
        field("spacing", &GridLayoutGroup::spacing);
        field("padding", &GridLayoutGroup::padding);
        field("startCorner", &GridLayoutGroup::startCorner);
        field("startAxis", &GridLayoutGroup::startAxis);
        field("childAlignment", &GridLayoutGroup::childAlignment);
        field("constraint", &GridLayoutGroup::constraint);
        field("constraintCount", &GridLayoutGroup::constraintCount);
    }

private:
    int CountCells() const;
    int FittingCells(int axis) const;    // at least 1
    Vector2 SizeOf(int columns, int rows) const;
};

}
