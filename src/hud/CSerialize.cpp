/*
 * Stores a rectangle as its four edges rather than its size and turns a damaged entry count into
 * 0.
 */
#include "hud/CSerialize.h"

namespace Orvane {

void CSerialize::Read(Rect& value) {
    float xMin = 0, yMin = 0, xMax = 0, yMax = 0;
    for (float* corner : {&xMin, &yMin, &xMax, &yMax}) Read(*corner);
    value = {xMin, yMin, xMax - xMin, yMax - yMin};
}

void CSerialize::Write(const Rect& value) {
    for (float corner : {value.x, value.y, value.xMax(), value.yMax()}) Write(corner);
}

int32_t CSerialize::ReadWriteCount(size_t size) {
    int32_t count = int32_t(size);
    ReadWriteValue(count);
    // The cast turns -1 into 4294967295, so negative counts give 0, too.
    return uint32_t(count) > MAX_COUNT ? 0 : count;
}

}
