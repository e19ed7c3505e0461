#pragma once
#include <cstdint>
#include <string>

#include "base/Vector.h"

namespace Orvane {

// A rectangle in whole pixels; x and y are its lower left corner.
struct IntegerRectangle {
    int32_t x = 0, y = 0, width = 0, height = 0;

    int32_t right() const { return x + width; }
    int32_t top() const { return y + height; }
    int32_t size() const { return width * height; }
    Rect rect() const { return {float(x), float(y), float(width), float(height)}; }
    std::string ToString() const;
    bool operator==(const IntegerRectangle&) const = default;
};

}
